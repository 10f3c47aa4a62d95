import type { Check } from './check'
import { roundWeight, type Figure } from './decimal'
import type { ProjectFields } from './delivery-project'
import type { GoodsNames } from './goods-line'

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

/** What a plan line tells of its delivery project. */
export const RECEIVER_FIELDS = [
  'projectName',
  'projectCompany',
  'projectAddress',
  'receivePerson',
  'receivePersonTel',
  'receiveAddress',
] as const

type Receiver = Pick<ProjectFields, (typeof RECEIVER_FIELDS)[number]>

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

/** The states of a price check, and of a plan. */
export const PLAN = { draft: 0, withdrawn: 1, running: 2, approved: 3, rejected: 4 }

/** The states in which either can be changed and deleted. */
export const PLAN_EDITABLE = [PLAN.draft, PLAN.withdrawn, PLAN.rejected]

export const planChecks = (plan: PlanDraft): Check[] => [
  [plan.name?.trim(), '请输入采购计划名称'],
  [plan.salesContractId, '请选择关联合同'],
  [plan.itemList.length, '请新增产品'],
  ...plan.itemList.flatMap((line): Check[] => [
    [line.projectId, '请选择项目'],
    [line.preWeight, '请输入下单重量'],
    [roundWeight(line.preWeight) > 0, '下单重量不能为0'],
  ]),
  // Only a new plan needs one.
  [plan.id || plan.filesListContent, '请上传附件'],
]

export const projectChecks = (project: ProjectFields): Check[] => [
  [project.projectName?.trim(), '项目名称不能为空'],
  [project.projectCompany?.trim(), '请输入项目单位'],
  [project.projectAddress?.trim(), '请输入项目地点'],
  [project.receivePerson?.trim(), '请输入收货人'],
  [project.receivePersonTel, '请输入收货人手机号'],
  [/^1[3-9]\d{9}$/.test(project.receivePersonTel), '手机号格式不正确'],
  [project.receiveAddress?.trim(), '请输入收货详细地址'],
  [project.province, '请选择收货地址省级'],
  [project.city, '请选择收货地址市级'],
  [project.district, '请选择收货地址区/县'],
]
