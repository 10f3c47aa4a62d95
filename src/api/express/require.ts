/*
 * Covers transport requirements: listing, reading and changing them, dispatching a carrier and
 * truck, and finishing the dispatch. Where the id travels differs from call to call: in the body
 * for changes and dispatches, in the path for reading and finishing.
 */
import type { Id, ListQuery } from '@common/protocol'
import type { Dispatch, Requirement, RequirementDetail, RequirementForm } from '@common/requirement'
import { del, get, list, path, post, put } from '../request'

const BASE = '/express/express/consignor/require'

/**
 * Asks an address outside the base, yet yields the same row type as `listRequire`, so one compiles
 * in place of the other although the endpoints differ.
 */
export const newListRequire = (query: ListQuery) =>
  list<Requirement>('/express/express/fahuo/list', query)
export const getRequire = (id: Id) => get<RequirementDetail>(BASE + path`/${id}`)
export const updateRequire = (body: RequirementForm & { id: Id }) => put(BASE, body)
/**
 * The key is `requireId` here, while `updateRequire` expects `id`.
 */
export const dispatchCarrierAndTruck = (body: Dispatch & { requireId: Id }) =>
  post(`${BASE}/dispatchCarrierAndTruck`, body)
export const finishDispatch = (id: Id) => post(BASE + path`/finishDispatch/${id}`)

// Further calls on requirements, for services that offer them.
export const listRequire = (query: ListQuery) => list<Requirement>(`${BASE}/list`, query)
export const addRequire = (body: object) => post(BASE, body)
export const delRequire = (id: Id) => del(BASE + path`/${id}`)
export const changeStatus = (body: object) => post(`${BASE}/changeStatus`, body)
export const recommend = (id: Id) => post(BASE + path`/recommend/${id}`)
export const addOrderToCarrier = (body: object) => post(`${BASE}/addOrderToCarrier`, body)
export const addOrderWithCarrier = (body: object) => post(`${BASE}/addOrderWithCarrier`, body)
/**
 * Takes no argument, so a caller cannot limit it to certain requirements.
 */
export const repairExpressData = () => post(`${BASE}/updateGoodsNameAndWeight`)
export const dispatchDriverAndTruck = (body: object) => post(`${BASE}/dispatchDriverAndTruck`, body)
