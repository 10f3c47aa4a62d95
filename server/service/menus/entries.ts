/** `icon` names a picture in public/static/menu/, `page` a route below /pages/. */
export type Entry = [name: string, icon: string, page: string]

/**
 * The icon `plan` gives `/static/menu/plan.svg`, so each icon name used in an entry needs an SVG
 * file of just that name.
 */
export const menuPicture = (icon: string) => `/static/menu/${icon}.svg`

/** The groups of the workbench. For many of these pages it is the only way in. */
export const WORKBENCH: Record<string, Entry[]> = {
  采购管理: [
    ['采购计划', 'plan', 'purchaseplan/purchaseplan-list'],
    ['采购开单', 'purchase-add', 'purchase/purchase-add/purchase-add'],
    ['采购订单', 'purchase-order', 'purchase/purchase-list/purchase-list'],
    ['发货通知单', 'shipping-notice', 'purchase/shippingnotice/index'],
    ['关联计划', 'relay', 'purchaseplan/guanlian-list'],
    ['项目管理', 'project', 'purchaseplan/project'],
  ],
  销售管理: [
    ['销售订单', 'sales-order', 'sales/sales-list/sales-list'],
    ['对账单', 'sales-bill', 'salesbill/salesbill-list'],
    ['结算单', 'statement', 'salesstatement/statement-list'],
    ['开票记录', 'billing', 'billing/billing-list/billing-list'],
  ],
  合同管理: [
    ['采购合同', 'purchase-contract', 'contract/contract-list/contract-purchase-list'],
    ['销售合同', 'sales-contract', 'contract/contract-list/contract-sales-list'],
    ['创建合同', 'contract-add', 'contract/contract-add/contract-add'],
    ['项目名称', 'project-name', 'projectConfiguration/index'],
  ],
  物流运输: [
    ['运输需求', 'requirement', 'express/orderneeds/orderneeds'],
    ['运单列表', 'waybill', 'express/express-list/express-list'],
    ['签收管理', 'receipt', 'examinewait/remain-list'],
    ['司机管理', 'driver', 'express/express-driver-list/express-driver-list'],
    ['车辆管理', 'vehicle', 'express/express-Vehicle-list/express-Vehicle-list'],
    ['我的评价', 'rating', 'express/evaluate/evaluate-list'],
  ],
  资金管理: [
    ['付款申请', 'pay-apply', 'collect-pay/pay-apply/pay-apply'],
    ['应付账款', 'payable', 'collect-pay/pay-list/pay-list'],
    ['付款记录', 'pay-record', 'collect-pay/pay-record/pay-record'],
    ['应收账款', 'receivable', 'collect-pay/collect-list/collect-list'],
    ['收款记录', 'collect-record', 'collect-pay/collect-record/collect-record'],
    ['销售发票', 'sales-invoice', 'capital/invoice/invoice-list'],
  ],
  结算与售后: [
    ['采购结算', 'reconciliation', 'purchase/purchase-reconciliation/reconciliation-list'],
    ['采购发票', 'purchase-invoice', 'purchaseinvoice/purchaseinvoice-list'],
    ['采购挂账', 'credit', 'purchase/credit-list/credit-list'],
    ['采购退补货', 'retrieve', 'purchase/purchaseretrieve/purchaseretrieve'],
    ['冲抵订单', 'offset', 'purchase/order/order'],
    ['采购退款', 'refund', 'refund/refund-list'],
  ],
  仓储管理: [
    ['入库', 'inbound', 'warehouseed/inindex/inindex'],
    ['出库', 'outbound', 'warehouseed/outindex/outindex'],
    ['库存管理', 'stock', 'warehouseed/stock/index'],
    ['仓库管理', 'warehouse', 'warehouseed/warehouse/index'],
  ],
  审批办公: [
    ['待办事项', 'todo', 'examinewait/examinewait'],
    ['发起申请', 'apply', 'examinewait/index'],
    ['我审批的', 'approved', 'exandapps/myApproval'],
    ['已提交', 'submitted', 'exandapps/submitted'],
    ['审批模板', 'template', 'approval/index'],
    ['工单管理', 'work-order', 'workorder/index'],
  ],
  往来单位: [
    ['客户列表', 'customer', 'maillist/customer-list'],
    ['供应商列表', 'supplier', 'maillist/supplier-list'],
    ['承运商', 'carrier', 'maillist/carrier-list'],
    ['服务商', 'provider', 'maillist/server-list'],
    ['关联单位', 'linked-unit', 'maillist/steelcompany-list'],
  ],
}

/** The groups of the page on which an office form is chosen. */
export const APPLICATIONS: Record<string, Entry[]> = {
  财务: [
    ['发票审批', 'billing', 'invoice/index'],
    ['付款审批', 'pay-apply', 'payapproval/index'],
    ['报销申请', 'expense', 'expense/index'],
  ],
  行政: [['用章申请', 'seal', 'seal/index']],
}

/**
 * Flattened once, when the module loads. It has to stand after `WORKBENCH`, which it reads, and
 * before the shortcuts, which call `named` while they are being built. The entries of
 * `APPLICATIONS` are not in it, so they can't be looked up by name.
 */
const everyEntry = Object.values(WORKBENCH).flat()
/**
 * Finds entries by their exact label and returns them in the order asked for, so icon and page are
 * written down only in `WORKBENCH`. Whoever renames an entry there must rename it in the shortcuts
 * too: the `!` hides a missing one from the type checker, and the undefined entry would only fail
 * when a menu is built from it. Were a label used in two groups, the first would win.
 */
const named = (...names: string[]) => names.map((name) => everyEntry.find(([it]) => it === name)!)

/** The pages of the home page's swiper: what a trader needs every day comes first. */
export const SHORTCUTS: Entry[][] = [
  named(
    '采购开单',
    '采购订单',
    '销售订单',
    '销售合同',
    '运单列表',
    '付款申请',
    '库存管理',
    '待办事项',
  ),
  named(
    '采购合同',
    '发货通知单',
    '运输需求',
    '结算单',
    '应收账款',
    '应付账款',
    '采购发票',
    '发起申请',
  ),
]

/**
 * Shown without a login, as its route is open. The first two entries are written out because the
 * workbench has none for them; the other six are looked up there. That makes eight on the page, as
 * many as on each page of `SHORTCUTS`. The outer array has a single page, yet it is needed since
 * both sets go through the same conversion to a map keyed by page number.
 */
export const VISITOR_SHORTCUTS: Entry[][] = [
  [
    ['登录', 'login', 'login/login'],
    ['注册账号', 'register', 'login/register'],
    ...named('销售订单', '销售合同', '采购订单', '运单列表', '付款申请', '待办事项'),
  ],
]
