import type { Check } from './check'
import type { Figure } from './decimal'
import type { PlanLine } from './plan'
import type { Id } from './protocol'

/** What a notice tells of a plan line, beside its weight and origins. */
export const NOTICE_LINE_FIELDS = [
  'id',
  'goodsCate',
  'goodsMaterial',
  'goodsSpec',
  'projectAddress',
  'receiveAddress',
  'receivePerson',
  'receivePersonTel',
  'remark',
] as const

export interface NoticeLine extends Pick<PlanLine, (typeof NOTICE_LINE_FIELDS)[number]> {
  preWeight: Figure
  /** The names of the origins that the supplier may ship. */
  goodsSteelmills?: string[] | null
}

/** "from" is the own company, which receives the goods; "to" is the supplier. */
export interface NoticeFields {
  planId: Id
  title: string
  subtitle: string
  fromEntId: number
  fromEntName: string
  fromUserId: number
  fromUserName: string
  fromLeaderId: number
  fromLeaderName: string
  toEntId: number
  toEntName: string
  toUserName: string
  toLeaderName: string
  contractId: number
  contractCode: string
  noticeTime: string
  remark: string
  /** The lines, as JSON text. */
  itemContent: string
}

/** Tells a supplier what to ship for a purchase plan, under one of its contracts. */
export interface ShippingNotice extends NoticeFields {
  id: number
  status: number
  totalWeight: number
  /** The address of its document, once there is one. */
  viewUrl: string | null
}

/** The dictionary "steel_shippingnotice_status". */
export const SHIPPING_NOTICE = { draft: 1, inApproval: 2, approved: 3, rejected: 4 } as const

/** The states in which a notice can be submitted, and deleted. */
export const SHIPPING_NOTICE_OPEN: number[] = [SHIPPING_NOTICE.draft, SHIPPING_NOTICE.rejected]

export const noticeSubtitle = (supplier?: string) =>
  supplier ? `钢材发货通知单（${supplier}）` : '钢材发货通知单'

/** None where the text is missing or is no list. */
export function noticeLines(itemContent?: string | null): NoticeLine[] {
  try {
    const lines = JSON.parse(itemContent ?? '')
    return Array.isArray(lines) ? lines : []
  } catch {
    return []
  }
}

export const noticeChecks = (
  notice: { [Name in keyof NoticeFields]?: unknown },
  lines: Pick<NoticeLine, 'preWeight' | 'goodsSteelmills'>[],
): Check[] => [
  [notice.toEntId, '请选择供货单位'],
  [notice.contractId, '请选择合同编号'],
  ...lines.flatMap(({ preWeight, goodsSteelmills }): Check[] => [
    [preWeight != null && preWeight !== '', '请输入计划数量'],
    [Number(preWeight) >= 0, '计划数量不能小于0'],
    [goodsSteelmills?.length, '请选择品牌/产地'],
  ]),
  [notice.toUserName, '请输入供货单位经办人'],
  [notice.toLeaderName, '请输入供货单位负责人'],
  [notice.fromUserId, '请选择收货单位经办人'],
  [notice.fromLeaderId, '请选择收货单位负责人'],
]
