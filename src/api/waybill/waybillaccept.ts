/*
 * Follows a waybill from the list through loading and unloading to its evaluation. Loading and
 * unloading are each decided by one of three calls: agree to the driver's report, report and pass
 * at once, or reject. Reading one waybill also evens out where its goods are found, so pages can
 * look in one place. The addresses have several similar roots, and some calls spell out their own,
 * so a new call has to be checked against the service rather than built from the nearest constant.
 */
import type { ApiResult, Id, ListQuery } from '@common/protocol'
import type {
  Evaluation,
  GivenEvaluation,
  Loading,
  Rejection,
  Unloading,
  Waybill,
  WaybillDetail,
} from '@common/waybill'
import { del, get, list, path, post, readByPost, request, type RequestOptions } from '../request'

const BASE = '/express/express/waybill/waybillaccept'
const VERIFY = '/express/express/waybillVerify'

export const listWaybillaccept = (query: ListQuery) =>
  list<Waybill>('/express/express/jxcWaybill/selectWaybillList', query)

/** Some services name the goods only in the waybill's `model`. */
export async function getWaybillaccept(id: Id) {
  const reply = await get<WaybillDetail>(BASE + path`/${id}`)
  // Goods that the waybill lists itself take precedence, and those of `model` step in when that
  // list is missing or empty. If `model` has none either, `itemList` ends up undefined, even where
  // it came as an empty list, so callers must allow for that.
  if (reply.data && !reply.data.itemList?.length) reply.data.itemList = reply.data.model?.itemList
  return reply
}

/**
 * This address has no `/waybill` part before `waybillaccept`, unlike `BASE`, so it is written out.
 */
export const updateWaybillAccept = (body: Waybill) =>
  post('/express/express/waybillaccept/updateWaybillAccept', body)

// "Agree" passes what the driver has reported; "ApplyAndPass" reports and passes in one step.
export const entruckAgree = (body: Loading) => post(`${VERIFY}/entruckAgree`, body)
export const entruckApplyAndPass = (body: Loading) => post(`${VERIFY}/entruckApplyAndPass`, body)
export const entruckReject = (body: Rejection) => post(`${VERIFY}/entruckReject`, body)
/**
 * Uses `request` directly so that a caller can hand on `shown` beside the data. The calls for
 * loading take a body alone.
 */
const unload = (operation: string) => (data: Unloading, shown?: RequestOptions['shown']) =>
  request<ApiResult>({ url: `${VERIFY}/${operation}`, method: 'post', data, shown })
export const unloadAgree = unload('unloadAgree')
export const unloadApplyAndPass = unload('unloadApplyAndPass')
/**
 * Loading and unloading are rejected with the same type of body, so the address alone tells which
 * of them is meant.
 */
export const unloadReject = (body: Rejection) => post(`${VERIFY}/unloadReject`, body)

export const addEvaluate = (body: Evaluation) => post('/express/express/evaluate', body)
export const getTenantEvaluate = (query: { sysUserId: Id }) =>
  get<GivenEvaluation[]>('/express/express/evaluate/getTenantEvaluate', query)

// Further calls on waybills, for services that offer them.
const UPKEEP = '/express/waybill/waybillaccept'
/**
 * Built on `BASE`, like the five calls after it. Those from `addWaybillaccept` on mostly use
 * `UPKEEP`, which has one `/express` less.
 */
export const getAcceptInfo = (id: Id) => get(BASE + path`/getInfo/${id}`)
export const getPdfInfo = (id: Id) => get(BASE + path`/getPdfInfo/${id}`)
export const applyEntruck = (body: object) => post(`${BASE}/applyEntruck`, body)
export const verifyWaybill = (body: object) => post(`${BASE}/verifyWaybill`, body)
/**
 * The names differ from the operations here: this one calls `applyUnload`, and `xiehuoSure` calls
 * `confirmUnload`.
 */
export const xiecheSure = (body: object) => post(`${BASE}/applyUnload`, body)
export const xiehuoSure = (body: object) => post(`${BASE}/confirmUnload`, body)
export const xiehuoError = xiehuoSure
export const addWaybillaccept = (body: object) => post(UPKEEP, body)
export const addWaybillacceptTrack = (body: object) => post(`${UPKEEP}/addWaybillacceptTrack`, body)
export const changPdfInfo = (id: Id) => get(UPKEEP + path`/changPdfInfo/${id}`)
/**
 * Read by post although the id is in the path, as is `getTruckTrackList`. The lookups around them
 * use `get`.
 */
export const getAcceptListBySales = (id: Id) =>
  readByPost(UPKEEP + path`/getAcceptListBySales/${id}`)
export const getTruckTrackList = (id: Id) => readByPost(UPKEEP + path`/getTruckTrackList/${id}`)
export const getWaybillacceptDriver = (id: Id) => get(UPKEEP + path`/getWaybillacceptDriver/${id}`)
export const listGoodsItem = (query: object) => get(`${UPKEEP}/listGoodsItem`, query)
export const waybillRelationSync = () => post(`${UPKEEP}/waybillRelationSync`)
export const waybillRoadPlan = () => post(`${UPKEEP}/waybillRoadPlan`)
export const zhuangcheSure = (body: object) => post(`${UPKEEP}/zhuangcheSure`, body)
export const zhuanghuoSure = (body: object) => post(`${UPKEEP}/zhuanghuoSure`, body)
export const zhuanghuoError = (id: Id) => post(UPKEEP + path`/zhuanghuoError/${id}`)
/**
 * Uses neither `BASE` nor `UPKEEP`, but the root that `updateWaybillAccept` also has.
 */
export const delWaybillaccept = (id: Id) => del(path`/express/express/waybillaccept/${id}`)
export const updateInfo = (body: object) => post('/express/express/order/updateInfo', body)
export const accitem = (body: object) =>
  post('/express/waybill/accitem/saveUpdateWaybillAccitem', body)
