import type { Check } from './check'
import { roundWeight, toNumber } from './decimal'
import { lineFigures, type LineTerms } from './goods-line'
import { findById } from './loose'

export const ORDER_APPROVAL = 2

/** `orderFrom` of an order whose lines are not tied to plan projects. */
export const WITHOUT_PROJECTS = 1

/** The states of a purchase order. */
export const ORDER_STATUS = {
  draft: 1,
  inApproval: 2,
  inModificationApproval: 3,
  rejected: 4,
  awaitsContract: 5,
  awaitsPrepayment: 6,
  awaitsDelivery: 7,
  awaitsSale: 8,
  sold: 9,
  partlySold: 11,
  returned: 12,
  reopened: 13,
} as const

const { draft, rejected, reopened, awaitsContract, awaitsPrepayment } = ORDER_STATUS
const { awaitsDelivery, awaitsSale, partlySold, sold } = ORDER_STATUS

export const EDITABLE: number[] = [draft, rejected, reopened]
/** Approved, and may be reopened by a modification approval. */
export const MODIFIABLE: number[] = [awaitsContract, awaitsDelivery, awaitsSale]
export const SALEABLE: number[] = [awaitsSale, partlySold]
export const UNDER_CONTRACT: number[] = [awaitsPrepayment, awaitsDelivery, ...SALEABLE, sold]

/** `offsetStatus` and `retrieveStatus` of an order whose waybills can be settled. */
export const READY_TO_SETTLE = 2

export const PAYMENT = { prepaid: 1, afterDelivery: 2 } as const

interface OfProject {
  projectId?: number | null
}

/** Goods lines and receiving addresses meet by their project; those without one belong together. */
export const sameProject = (one: OfProject, other: OfProject) =>
  (one.projectId ?? null) === (other.projectId ?? null)

export const isServed = (address: OfProject, lines: readonly OfProject[]) =>
  lines.some((line) => sameProject(line, address))

export const projectNameOf = (
  { projectId }: OfProject,
  projects: readonly { id: number; projectName: string }[],
) => findById(projects, projectId)?.projectName

// The form and the service run the same checks.

type AddressTexts = Record<`receive${'Company' | 'Name' | 'Tel' | 'Province' | 'Address'}`, string>

export const addressChecks = (address: Partial<AddressTexts>): Check[] => [
  [address.receiveCompany?.trim(), '请输入收货单位'],
  [address.receiveName?.trim(), '请输入收货经办人'],
  [address.receiveTel?.trim(), '请输入收货人手机号'],
  [address.receiveProvince, '请选择省市区'],
  [address.receiveAddress?.trim(), '请选择收货地址'],
]

export const lineChecks = (
  line: LineTerms & OfProject & { goodsSteelmill: string },
  needsProject: boolean,
): Check[] => [
  [!needsProject || line.projectId, '请选择产品项目'],
  [line.goodsSteelmill, '请选择产地'],
  [roundWeight(toNumber(line.preWeight)) > 0, '采购重量不能为0'],
  [toNumber(line.unitPrice) > 0, '采购单价不能为0'],
  [toNumber(line.freight) >= 0 && toNumber(line.sundryCharges) >= 0, '运费和杂费不能小于0'],
  [lineFigures(line).totalPrice >= 0, '调整后的小计不能小于0'],
]
