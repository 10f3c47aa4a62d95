import type { ProjectFields } from '@/api/project'
import type { PlanDraft } from '@/api/purchaseplan'
import type { Check } from './check'
import { roundWeight } from './decimal'

/** The states of a price check, and of a plan. */
export const PLAN_STATUS = { draft: 0, withdrawn: 1, running: 2, approved: 3, rejected: 4 }

/** The states in which either can be changed and deleted. */
export const EDITABLE = [PLAN_STATUS.draft, PLAN_STATUS.withdrawn, PLAN_STATUS.rejected]

export const planChecks = (plan: PlanDraft): Check[] => [
  [plan.name.trim(), '请输入采购计划名称'],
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
  [project.projectName.trim(), '项目名称不能为空'],
  [project.projectCompany.trim(), '请输入项目单位'],
  [project.projectAddress.trim(), '请输入项目地点'],
  [project.receivePerson.trim(), '请输入收货人'],
  [project.receivePersonTel, '请输入收货人手机号'],
  [/^1[3-9]\d{9}$/.test(project.receivePersonTel), '手机号格式不正确'],
  [project.receiveAddress.trim(), '请输入收货详细地址'],
  [project.province, '请选择收货地址省级'],
  [project.city, '请选择收货地址市级'],
  [project.district, '请选择收货地址区/县'],
]
