import type { PlanDraft, PlanPush, PlanRow, PurchasePlan } from '@common/plan'
import type { Id, ListQuery } from '@common/protocol'
import { del, get, list, path, post, put } from './request'
import { withLists } from './with-lists'

const PLAN = '/steel/purchase/purchaseplan'

export const listPurchaseplan = (query: ListQuery) => list<PlanRow>(`${PLAN}/list`, query)
export const getPurchaseplan = (id: Id) =>
  withLists(get<PurchasePlan>(PLAN + path`/${id}`), {
    filesList: [],
    itemList: [],
    purchasePricingList: [],
  })
export const addPurchaseplan = (plan: PlanDraft) => post(PLAN, plan)
export const updatePurchaseplan = (plan: PlanDraft) => put(PLAN, plan)
export const delPurchaseplan = (id: Id) => del(PLAN + path`/${id}`)
export const delPlanItem = (id: Id) => del(path`/steel/purchase/purchaseplanitem/${id}`)
export const pushPlan = (push: PlanPush) => post(`${PLAN}/pushPlan`, push)
export const copyLineData = (id: Id) => post(PLAN + path`/copyRow/${id}`)
export const uploadPurchasePlan = (data: object) => post(`${PLAN}/uploadPurchasePlan`, data)
