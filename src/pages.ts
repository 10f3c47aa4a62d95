import type { BarButton, PageStyle, Tab } from '@/kit/page-table'

const FILTER: BarButton = { text: '筛选' }
const ADD: BarButton = { text: '+新增' }
const SAVE: BarButton = { text: '保存', strong: true }
const SETTINGS: BarButton = { text: '设置', icon: 'setting' }
const MY_REQUESTS: BarButton = { text: '我的申请', icon: 'records' }

/** The first tab is also the page that the app starts on. */
export const tabs: Tab[] = [
  { route: '/pages/index/new_index', label: '首页', icon: 'tab-home' },
  { route: '/pages/maillist/maillist', label: '通讯录', icon: 'tab-contacts' },
  { route: '/pages/works/works', label: '工作台', icon: 'tab-works' },
  { route: '/pages/msg/conversation', label: '消息', icon: 'tab-messages' },
  { route: '/pages/my/my', label: '我的', icon: 'tab-me' },
]

/**
 * Every page by its route below "/pages/", which is also its file below src/pages/. A bare text
 * is the title of a page with the standard bar. Messages and menus name these routes, so their
 * spelling stays as it is, and a folder's name may mislead: the sections follow the glossary of
 * ARCHITECTURE.md.
 */
// prettier-ignore
const table = {
  // The app itself: its home page and workbench, and what shows a web page, a film, a PDF or a new
  // version of the app.
  'index/new_index': { title: 'Kestrine', bar: 'own' },
  'works/works': { title: '工作台', bar: 'blue', button: SETTINGS },
  'works/wordset/wordset': '工作台管理',
  'common/webview/index': '浏览网页',
  'webview/webview': '',
  'video/video': { title: '', bar: 'clear-white' },
  'pdfshow/pdfshow': 'pdf预览',
  'upgrade/upgrade': { title: '', bar: 'own' },

  // The user: login, account, and the certification of a person (`person/`) and of a firm
  // (`enterprise/`).
  'login/login': { title: '账号登录', bar: 'own' },
  'login/register': '注册',
  'my/my': { title: '个人中心', bar: 'blue', button: SETTINGS },
  'my/settings/settings/settings': '账号设置',
  'my/settings/name/name': '修改姓名',
  'my/settings/password/password': '修改密码',
  'my/settings/selectImg/selectImg': '上传头像',
  'my/aboutus/aboutus': '关于我们',
  'my/help/help': '帮助与反馈',
  'my/jianyi/jianyi': '给点建议',
  'my/edition/edition': '版本更新',
  'my/company/company-list/company-list': '企业列表',
  'my/share/share': '分享',
  'person/person': '个人认证',
  'person/iosface': '实名认证',
  'enterprise/enterprise': '企业认证',
  'enterprise/faren-self': '法定代表人本人认证',
  'enterprise/daili': '企业代理人认证',
  'fileDownload/fileDownload': '下载授权书',

  // Partners and linked units, with their lists in `maillist/`. A `server` is a service provider.
  'maillist/maillist': '通讯录',
  'maillist/supplier-list': { title: '供应商', button: ADD },
  'supplier/supplier-add/supplier-add': '新增/编辑供应商',
  'supplier/supplier-detail/supplier-detail': '供应商详情',
  'maillist/customer-list': { title: '客户', button: ADD },
  'customer/customer-add/customer-add': '新增/编辑客户',
  'customer/customer-detail/customer-detail': '客户详细',
  'maillist/carrier-list': { title: '承运商', button: ADD },
  'carrier/carrier-add/carrier-add': '新增/编辑承运商',
  'carrier/carrier-detail/carrier-detail': '承运商详情',
  'maillist/server-list': { title: '服务商', button: ADD },
  'server/server-add/server-add': '新增/编辑服务商',
  'server/server-detail/server-detail': '服务商详情',
  'maillist/steelcompany-list': { title: '关联单位', button: ADD },
  'maillist/company-detail': '关联单位详情',
  'steelcompany/company-add': '新增单位',

  // Agreeing: contracts and supplementary agreements. `account_period` holds the payment terms,
  // `projectConfiguration/` the project names to choose from, and `sales-contract` lets an order or
  // a plan choose its contract.
  'contract/contract-add/contract-add': '创建合同',
  'contract/addprocure/procure-contract': '新增采购合同',
  'contract/contract-add/contract-edit': '修改合同',
  'contract/addprocure/edit-contract': '修改合同',
  'contract/contract-list/contract-purchase-list': { title: '采购合同列表', button: ADD },
  'contract/contract-list/contract-sales-list': '销售合同',
  'contract/contract-detail/agreement': '补充协议详情',
  'contract/contract-detail/agreementEdit': '补充协议',
  'contract/contract-detail/account_period': '账期',
  'contract/contract-detail/purchase-detail': '合同详情',
  'contract/contract-detail/sales-detail': '合同详情',
  'projectConfiguration/index': '项目名称配置',
  'purchaseplan/sales-contract': '关联销售合同',

  // Planning: delivery projects, purchase plans, price checks (`hejia`, `checkList/`, and their
  // lines in `purchase-addproduct`), relays to suppliers (`guanlian`) and shipping notices.
  'purchaseplan/project': { title: '项目管理', button: ADD },
  'purchaseplan/project-add': '编辑项目',
  'purchaseplan/project-detail': '项目详情',
  'purchaseplan/purchaseplan-list': { title: '采购计划', bar: 'own' },
  'purchaseplan/purchaseplan-add': '新增采购计划',
  'purchaseplan/purchaseplan-edit': '修改采购计划',
  'purchaseplan/purchaseplan-detail': { title: '采购计划详情', bar: 'clear' },
  'purchaseplan/hejia': '编辑核价单',
  'purchaseplan/purchase-addproduct': { title: '编辑产品', button: SAVE },
  'purchaseplan/checkList/checkList': { title: '采购计划核价单', bar: 'own' },
  'purchaseplan/checkList/checkList-detail': '核价单详情',
  'purchaseplan/checkList/collection': '回款周期',
  'purchaseplan/guanlian-list': '关联计划列表',
  'purchaseplan/guanlian-detail': '关联计划详情',
  'purchaseplan/guanlian-edit': '关联计划报价',
  'purchase/shippingnotice/index': { title: '发货通知单', bar: 'blue', button: FILTER },
  'purchase/shippingnotice/detail': '详情',
  'purchase/shippingnotice/add': '发货通知单',
  'purchase/shippingnotice/webView': '通知单',

  // Buying: purchase orders, returns with replenishment (`purchaseretrieve`, `return-detaill/`),
  // offsets (`order/`, `order-text/`), the suppliers' bills (`purchase-reconciliation/`) and
  // purchase invoices. `sales-contractRelated` buys the goods of a sales order.
  'purchase/purchase-add/purchase-add': '采购开单',
  'purchase/purchase-list/purchase-list': { title: '采购订单列表', button: FILTER },
  'purchase/purchase-detail/purchase-detail': '采购订单详情',
  'purchase/purchase-edit/purchase-edit': '修改采购单',
  'purchase/edit-product/edit-product': { title: '编辑产品', button: SAVE },
  'sales/sales-contractRelated/sales-contractRelated': '销售->采购',
  'purchase/purchaseretrieve/purchaseretrieve': { title: '采购退补货', bar: 'blue', button: FILTER },
  'purchase/return-detaill/return-detaill': '采购退补货详情',
  'purchase/return-detaill/refund-edit/refund-edit': '修改退补货订单',
  'purchase/order/order': { title: '冲抵订单', bar: 'blue', button: FILTER },
  'purchase/order-text/order-text': { title: '冲抵订单详情', bar: 'grey' },
  'purchase/purchase-reconciliation/reconciliation-list': { title: '采购结算', button: FILTER },
  'purchase/purchase-reconciliation/reconciliation': '采购结算详情',
  'purchaseinvoice/purchaseinvoice-detail/purchaseinvoice-detail': '采购发票详情',
  'purchaseinvoice/purchaseinvoice-edit/purchaseinvoice-edit': '修改采购发票',
  'purchaseinvoice/purchaseinvoice-list': { title: '采购发票列表', bar: 'blue', button: FILTER },

  // Paying: credits, payment applications (`pay-add` makes one, `collect-edit/` changes it),
  // payables, payments (`pay-able` and `pay-record`) and refunds. `refund-add` also pays a
  // customer back.
  'purchase/credit-list/credit-list': { title: '采购挂账', bar: 'blue', button: FILTER },
  'purchase/credit-detail/credit-detail': '挂账详细',
  'collect-pay/pay-apply/pay-apply': { title: '付款申请列表', bar: 'blue', button: FILTER },
  'collect-pay/pay-apply-detail/pay-apply-detail': '付款申请详细',
  'collect-pay/collect-edit/payapply-edit': '修改付款申请',
  'collect-pay/pay-add/pay-add': '付款',
  'collect-pay/pay-list/pay-list': { title: '应付账款列表', bar: 'blue', button: FILTER },
  'collect-pay/pay-detail/pay-detail': '应付账款详细',
  'collect-pay/pay-able/pay-able': '付款',
  'collect-pay/pay-record/pay-record': { title: '付款记录', bar: 'blue', button: { text: '' } },
  'collect-pay/pay-record-detail/pay-record-detail': '付款详情',
  'refund/refund-add': '申请退款',
  'refund/refund-list': { title: '采购退款列表', bar: 'blue', button: FILTER },
  'refund/refund-detail': '采购退款详情',
  'refund/refund-edit': '修改采购退款',

  // Carrying: transport requirements (`orderneeds`), waybills, ratings, drivers and trucks.
  // Delivery receipts are the `remain` pages of `examinewait/`. `purchase-shipment` publishes the
  // requirement of a purchase order.
  'purchaseplan/purchase-shipment': '物流需求',
  'express/orderneeds/orderneeds': { title: '运输需求', bar: 'blue', button: FILTER },
  'express/orderneeds-detail/orderneeds-detail': '运输需求详情',
  'express/orderneeds-edit/orderneeds-edit': '修改运输需求',
  'express/express-list/express-list': { title: '运单列表', bar: 'blue', button: FILTER },
  'express/express-detail/express-detail': { title: '运单详情', bar: 'blue', bounce: false, button: { text: '分享' } },
  'express/express-detail/express-sure': '装货确认',
  'express/express-detail/express-xiehuo-sure': '卸货确认',
  'express/express-edit/edit-express': '修改运单',
  'express/zhuanghuobohui/zhuanghuobohui': '装货驳回',
  'express/xiehuobohui/xiehuobohui': '卸货驳回',
  'examinewait/remain-list': { title: '签收管理', bar: 'blue', button: { text: '筛选', icon: 'search' } },
  'examinewait/remain-detail': '签收详情',
  'express/evaluate/evaluate': '评价',
  'express/evaluate/evaluate-list': '我的评价',
  'express/express-driver/express-driver': { title: '司机详情', button: { text: '修改' } },
  'express/express-driver-add/express-driver-add': '新增司机',
  'express/express-driver-list/express-driver-list': { title: '司机管理', button: ADD },
  'express/express-driver-edit/express-driver-edit': '司机信息修改',
  'express/express-Vehicle-list/express-Vehicle-list': { title: '车辆管理', button: ADD },
  'express/express-vehicle-add/express-vehicle-add': '新增车辆',
  'express/express-vehicle/express-vehicle': { title: '车辆详情', button: { text: '修改' } },
  'express/express-vehicle-edit/express-vehicle-edit': '车辆信息修改',

  // Selling: sales orders, bills (`salesbill/`), statements, invoice applications (`billing/`) and
  // invoices (`capital/`). `purchaseplan/salesOrder` sells purchase orders, and `editSalesOrder`
  // edits a line of a sales order.
  'purchaseplan/salesOrder': '销售单',
  'purchaseplan/editSalesOrder': { title: '编辑产品', button: SAVE },
  'sales/sales-list/sales-list': { title: '销售列表', bar: 'blue', button: FILTER },
  'sales/sales-detail/sales-detail': '销售详细',
  'sales/sales-edit/sales-edit': '修改销售单',
  'salesbill/salesbill-list': { title: '对账单', bar: 'blue', button: FILTER },
  'salesbill/salesbill-detail': '对账单详情',
  'salesbill/selesbill-edit': '修改对账单',
  'salesbill/salesbill-add': '对账单',
  'salesstatement/statement-list': { title: '结算单', bar: 'blue', button: FILTER },
  'salesstatement/salesstatement-detail': '结算单详情',
  'salesstatement/statement-edit': '修改结算单',
  'salesstatement/invoiceapply': '申请开票',
  'salesstatement/salesbillitem': { title: '编辑产品', button: SAVE },
  'billing/billing-add/billing-add': '销售开票',
  'billing/billing-edit/billing-edit': '修改销售开票',
  'billing/billing-list/billing-list': { title: '销售开票记录', bar: 'blue', button: FILTER },
  'billing/billing-detail/billing-detail': '销售开票详细',
  'capital/invoice/invoice-list': { title: '销售发票列表', bar: 'blue', button: FILTER },
  'capital/invoice/invoice-detail': '发票详情',

  // Collecting: receivables, and receipts (`collect-record`).
  'collect-pay/collect-add/collect-add': '收款',
  'collect-pay/collect-list/collect-list': { title: '应收账款列表', bar: 'blue', button: FILTER },
  'collect-pay/collect-detail/collect-detail': '应收账款明细',
  'collect-pay/collect-record/collect-record': { title: '收款记录', bar: 'blue', button: { text: '' } },
  'collect-pay/collect-record-detail/collect-record-detail': '收款记录详情',

  // Storing, all in `warehouseed/`: warehouses, inbound orders, outbound orders and stock.
  'warehouseed/warehouse/index': { title: '仓库管理', bar: 'blue', button: FILTER },
  'warehouseed/warehouse/add': { title: '新增仓库信息', bar: 'blue' },
  'warehouseed/inindex/inindex': { title: '入库', bar: 'blue', button: FILTER },
  'warehouseed/inindex/addInRecords': { title: '添加入库信息', bar: 'blue' },
  'warehouseed/outindex/outindex': { title: '出库', bar: 'blue', button: FILTER },
  'warehouseed/outindex/addOutRecords': { title: '添加出库信息', bar: 'blue' },
  'warehouseed/outindex/addproduct': { title: '添加产品', bar: 'blue' },
  'warehouseed/stock/index': { title: '库存管理', bar: 'blue', button: FILTER },
  'warehouseed/stock/detail': { title: '库存明细', bar: 'blue' },

  // Beside the deals: approvals with their templates, the office forms (so `invoice/` and
  // `payapproval/` are no part of a deal), work orders and conversations.
  'examinewait/examinewait': '待办事项',
  'examinewait/examinewait-add': '审批',
  'exandapps/myApproval': '我审批的',
  'exandapps/submitted': '已提交',
  'exandapps/template': '模板',
  'approval/index': { title: '审批模板', button: { text: '新增' } },
  'approval/add': '新增模板',
  'examinewait/index': '发起申请',
  'invoice/index': { title: '发票审批', button: MY_REQUESTS },
  'invoice/list': '发票',
  'invoice/detail': '发票详情',
  'payapproval/index': { title: '付款审批', button: MY_REQUESTS },
  'payapproval/list': '付款',
  'payapproval/detail': '付款详情',
  'expense/index': { title: '报销申请', button: MY_REQUESTS },
  'expense/list': '报销列表',
  'expense/detail': '报销详情',
  'seal/index': { title: '用章申请', button: MY_REQUESTS },
  'seal/list': '用章列表',
  'seal/detail': '用章详情',
  'workorder/index': { title: '工单管理', button: { text: '新建' } },
  'workorder/detail': '工单详情',
  'workorder/add': '创建工单',
  'msg/chat': { title: '', button: { text: '聊天信息', icon: 'ellipsis' } },
  'msg/notice-chat': '群公告',
  'msg/conversation': { title: '会话', button: { text: '建群' } },
  'msg/group-add': '发起群聊',
  'msg/group-edit': '聊天信息',
  'msg/group-name': '',
  'msg/approvemsglist': '审批消息列表',
  'msg/warningmsg': '消息列表',

  // No page above, and no menu, message or guard of ours, opens these, though many look alive. Some
  // only show samples, as `cangku/` and `warehouse/` do. They stay, since a firm's own service may
  // still name them. Parts that only they use stand in `src/features/older/`.
  'index/index': { title: '启动页', bar: 'none' },
  'index/startup': { title: '启动页', bar: 'none' },
  'index/guide': { title: '引导页', bar: 'none' },
  'tongji/tongji': '钢材行情',
  'my/settings/phone/phone': '修改手机号',
  'my/kefu/kefu': '客服',
  'my/company/company-add/company-add': '新增企业',
  'my/company/company-detail/company-detail': '企业详细',
  'login/phone-login': { title: '手机登录', bar: 'own' },
  'news-detail/news-detail': '详情',
  'person/phone': '手机号认证',
  'person/card': '银行卡认证',
  'person/face': '实名认证',
  'enterprise/success': { title: '企业认证', bar: 'own' },
  'supplier/supplier-list/supplier-list': { title: '供应商列表', button: ADD },
  'supplier/supplier-edit/supplier-edit': '修改供应商信息',
  'customer/customer-list/customer-list': { title: '客户列表', button: ADD },
  'customer/customer-edit/customer-edit': '修改客户信息',
  'goods/goodscate/goodscate': { title: '商品品名', button: ADD },
  'goods/goodssteelmill/goodssteelmill': { title: '商品产地', button: ADD },
  'goods/goodsmaterial/goodsmaterial': { title: '商品材质', button: ADD },
  'goods/goodsspec/goodsspec': { title: '商品规格', button: ADD },
  'goods/goodssku/goodssku': { title: '商品SKU', button: ADD },
  'steelcompany/company-list': { title: '关联单位', button: ADD },
  'purchaseplan/product-add': '添加产品',
  'purchaseplan/product-add-name': '添加产品',
  'purchaseplan/purchase-offset': '冲抵',
  'purchaseplan/return-goods': '退货&补货',
  'purchaseplan/account_period': '核价单回款周期',
  'sales/success/success': { title: '销售提交成功', bar: 'own' },
  'sales/sales-add/sales-add': '销售开单',
  'contract/contract-add/add': { title: '添加产品', button: { text: '提交', strong: true } },
  'contract/contract-detail/contract-detail': '合同详情',
  'contract/success/success': { title: '合同提交成功', bar: 'own' },
  'express/express-add/express-add': '发货找车',
  'express/express-offer-list/express-offer-list': '报价列表',
  'express/logistics-track/logistics-track': '物流轨迹',
  'express/express-detail/express-show': '运单详情',
  'collect-pay/capital-flow/capital-flow': '资金流水',
  'purchase/salese-purchase/salese-purchase': '销售单采购',
  'purchase/success/success': { title: '采购提交成功', bar: 'own' },
  'purchase/purchase-detail/contract-upload': '上传合同',
  'purchase/order/order-edit': { title: '修改冲抵订单', bar: 'grey' },
  'purchase/order-add/order-add': '冲抵',
  'purchase/yes-bill/yes-bill': '对账单',
  'purchase/credit-add/credit-add': '采购挂账',
  'purchase/returns/returns': '退货&补货',
  'msg/msg': '消息',
  'msg/approval-chat': '审批消息',
  'friends/friends': '同事',
  'maillist/maillist-pick': '通讯录',
  'maillist/contactslist': '联系人',
  'maillist/customer-picker': '客户',
  'maillist/supplier-picker': '供应商',
  'maillist/steelcompany-picker': '关联单位',
  'maillist/steelcontacts-picker': '联系人',
  'maillist/steelcontacts-list': '联系人',
  'warehouse/product-class/product-class': '产品分类',
  'warehouse/product-list/product-list': '产品列表',
  'warehouse/product-add/product-add': { title: '品名', button: ADD },
  'cangku/stock/stock': '库存管理',
  'cangku/chuku/chuku': '出库',
  'cangku/ruku/ruku': '入库',
  'cangku/stock/stock-detail': '库存详情',
} satisfies Record<string, string | PageStyle>

export const pages: Record<string, string | PageStyle> = table

declare module '@/kit/page-table' {
  interface AppPages {
    table: typeof table
  }
}
