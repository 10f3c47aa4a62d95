import type { Figure } from '@common/decimal'
import type { GoodsNames } from './goodsitem'
import type { ProjectFields } from './project'
import { del, get, list, path, post, put, type Id, type ListQuery } from './request'

/** A plan line as its form holds it. */
export interface PlanLineDraft extends GoodsNames {
  id: number | null
  goodsSkuId: number | null
  goodsSteelmill: string
  preWeight: Figure
  /** The sales contract's price, or that of the stock. */
  unitPrice?: Figure
  /** 1 where the line is supplied from stock. */
  warehouse?: number
  /** The delivery project. */
  projectId?: number | null
  projectName?: string | null
  remark: string | null
}

type Receiver = Pick<
  ProjectFields,
  'projectName' | 'projectCompany' | 'receivePerson' | 'receivePersonTel' | 'receiveAddress'
>

/** A stored plan line, with the receiver of its delivery project. */
export interface PlanLine extends Omit<PlanLineDraft, 'projectName'>, Receiver {
  id: number
  preWeight: number
  unitPrice: number | null
  warehouse: number
  projectId: number
}

export interface PlanDraft {
  id?: number
  name: string
  salesContractId: number | null
  /** Copies of the contract's name and customer. */
  contractName?: string
  buyerFullName?: string
  /** The project's name: the contract's own, or one of those configured on it. */
  project: string
  filesListContent: string
  itemList: PlanLineDraft[]
}

/** A plan in the list. */
export interface PlanRow extends Omit<PlanDraft, 'itemList'> {
  id: number
  /** Of the dictionary `purchase_plan_status`, which price checks share. */
  status: number
  salesContractId: number
  totalWeight: number
  sysUserId: number
  sysUserName: string
  createBy: string
  createTime: string
}

/** A price check, as its plan lists it. */
export interface PurchasePricing {
  id: number
  planId: number
  status: number
  /** 1 for a supplier's quote; while `isUpdate` is 1 too, it has to be completed. */
  isOffer: number
  isUpdate: number
  supplierNum: number
  /** Tonnes that were ordered, and that were taken into use. */
  purchaseWeight: number
  okWeight: number
  createBy: string
  createTime: string
}

export interface PurchasePlan extends PlanRow {
  filesList: string[]
  itemList: PlanLine[]
  purchasePricingList: PurchasePricing[]
}

/** A plan on its way to a supplier, for a quote; the contact may be left out. */
export interface PlanPush {
  planId: number
  supplierId: number | null
  supplierName: string | null
  userId: number | null
  realName: string | null
}

const PLAN = '/steel/purchase/purchaseplan'

export const listPurchaseplan = (query: ListQuery) => list<PlanRow>(`${PLAN}/list`, query)
export const getPurchaseplan = (id: Id) => get<PurchasePlan>(PLAN + path`/${id}`)
export const addPurchaseplan = (plan: PlanDraft) => post(PLAN, plan)
export const updatePurchaseplan = (plan: PlanDraft) => put(PLAN, plan)
export const delPurchaseplan = (id: Id) => del(PLAN + path`/${id}`)
export const delPlanItem = (id: Id) => del(path`/steel/purchase/purchaseplanitem/${id}`)
export const pushPlan = (push: PlanPush) => post(`${PLAN}/pushPlan`, push)
export const copyLineData = (id: Id) => post(PLAN + path`/copyRow/${id}`)
export const uploadPurchasePlan = (data: object) => post(`${PLAN}/uploadPurchasePlan`, data)
