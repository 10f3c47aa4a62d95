/*
 * Describes as plain data which figures of IndexInfo stand under which label, and which page each
 * group leads to. The entries hold field names and no numbers, so a figure has to be looked up in
 * an IndexInfo by its field, and UNKNOWN is there for one that is missing.
 */
import type { IndexInfo } from '@common/home'
import type { Route } from '@/kit/page-table'

/** Stands for a figure that the service has not told yet: a 0 would look like the truth. */
export const UNKNOWN = '–'

/**
 * `keyof` lets a misspelt field fail to compile. The kind, and not the field's name, tells money
 * from a count: CGFKAmount is 'money', while HJDCGAmount has no kind.
 */
export type Counter = [label: string, field: keyof IndexInfo, kind?: 'money']

export interface Section {
  title: string
  icon: string
  route: Route
  /**
   * Absent where a group has no overall figure, as in the first two sections.
   */
  total?: Counter
  counters: Counter[]
}

/**
 * Shared by a headline and the section 采购核价, so a change moves both.
 */
const PLANS = '/pages/purchaseplan/purchaseplan-list'

/**
 * `as const` keeps each field and route as a literal type. Unlike SECTIONS, this list is not
 * checked here against IndexInfo or Route, so a wrong name shows up only where an entry is used.
 */
export const HEADLINES = [
  { label: '采购计划', field: 'HJCount', picture: 'caigoujihua', route: PLANS },
  {
    label: '待审批',
    field: 'DSPCount',
    picture: 'daishenpi',
    route: '/pages/examinewait/examinewait',
  },
  {
    label: '对账单',
    field: 'DZDCount',
    picture: 'duizhangdan',
    route: '/pages/salesbill/salesbill-list',
  },
] as const

export const SECTIONS: Section[] = [
  {
    title: '采购付款',
    icon: 'pay-apply',
    route: '/pages/collect-pay/pay-apply/pay-apply',
    counters: [
      ['待提交', 'CGFKCount'],
      ['待付款金额 (元)', 'CGFKAmount', 'money'],
    ],
  },
  {
    title: '结算单',
    icon: 'statement',
    route: '/pages/salesstatement/statement-list',
    counters: [
      ['待开票', 'JSDCount'],
      ['待收款金额 (元)', 'DSKAmount', 'money'],
      ['待收款', 'DSKCount'],
    ],
  },
  {
    title: '采购核价',
    icon: 'price-check',
    route: PLANS,
    total: ['采购核价订单总数', 'purchaseCGHJCount'],
    counters: [
      ['待提交', 'HJDTJCount'],
      ['待采购', 'HJDCGAmount'],
      ['审批中', 'HJSPZAmount'],
      ['驳回', 'HJBHAmount'],
    ],
  },
  {
    title: '销售订单',
    icon: 'sales-order',
    route: '/pages/sales/sales-list/sales-list',
    total: ['销售订单总数', 'salesTotalCount'],
    counters: [
      ['待提交', 'salesDTJCount'],
      ['待结算', 'salesDJSCount'],
      ['待确认', 'salesDQRCount'],
      ['待采购', 'salesDCGCount'],
    ],
  },
  {
    title: '采购订单',
    icon: 'purchase-order',
    route: '/pages/purchase/purchase-list/purchase-list',
    total: ['采购订单总数', 'purchaseTotalCount'],
    counters: [
      ['待提交', 'purchaseDTJCount'],
      ['待上传合同', 'purchaseDSCHTCount'],
      ['待发货', 'purchaseDFHCount'],
      ['待销售', 'purchaseDXSCount'],
      ['发票未收回', 'purchaseFPWSHCount'],
    ],
  },
]
