import { PURCHASE_ORDER } from '@common/purchase-order'
import { SALES_ORDER } from '@common/sales-order'

// The older home page has its own words for the states of orders.

export const PURCHASES = {
  title: '未完成采购单',
  list: '/pages/purchase/purchase-list/purchase-list',
  detail: '/pages/purchase/purchase-detail/purchase-detail',
  labels: {
    [PURCHASE_ORDER.draft]: '待提交',
    [PURCHASE_ORDER.inApproval]: '审批中',
    [PURCHASE_ORDER.inModificationApproval]: '执行中',
    [PURCHASE_ORDER.rejected]: '已驳回',
    [PURCHASE_ORDER.awaitsContract]: '待上传合同',
    [PURCHASE_ORDER.awaitsPrepayment]: '待申请付款',
    [PURCHASE_ORDER.awaitsDelivery]: '待发货',
    [PURCHASE_ORDER.awaitsSale]: '待销售',
    [PURCHASE_ORDER.sold]: '已销售',
  },
} as const

/** No other page knows this state of a sales order. */
const UNCONFIRMED = 0

export const SALES = {
  title: '未完成销售单',
  list: '/pages/sales/sales-list/sales-list',
  detail: '/pages/sales/sales-detail/sales-detail',
  labels: {
    [UNCONFIRMED]: '待确认',
    [SALES_ORDER.draft]: '待提交',
    [SALES_ORDER.inApproval]: '审批中',
    [SALES_ORDER.rejected]: '已驳回',
    [SALES_ORDER.approved]: '执行中',
    [SALES_ORDER.inProgress]: '已完成',
  },
} as const
