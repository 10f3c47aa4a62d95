/*
 * Pairs app pages with the query to open them with, so that each finds a real record in the demo's
 * store. Ids come from two sources: lookups that read stored records directly, and steps that run
 * the demo service to get orders, a credit, a statement and the replies that add pages are filled
 * from. The steps run first and the lookups in the returned object after them, against the same
 * store, so those lookups also see what the steps wrote. The ids therefore hold only for the demo
 * that was passed in.
 */
import { APPROVAL, OFFICE_APPROVAL } from '@common/approval'
import { CONTRACT, CONTRACT_TYPE, PERIODS_PAGE } from '@common/contract'
import { CONVERSATION } from '@common/conversation'
import { PURCHASE_ORDER } from '@common/purchase-order'
import { SALES_ORDER } from '@common/sales-order'
import { MOVEMENT } from '@common/warehouse'
import { WAYBILL } from '@common/waybill'
import type { pages } from '@/pages'
import { PEOPLE } from '@server/service/account/seed'
import type { Demo } from '@server/service/core/demo'
import { DEMO_FILES } from '@server/service/core/demo-files'
import { ROLE } from '@server/service/partners/records'
import { demoCredit, demoPrepaidOrder } from '@server/service/payments/demo'
import { demoOrder } from '@server/service/purchase/demo'
import { ORDER_PATH } from '@server/service/purchase/records'
import { demoDelivered, demoSalesOrder } from '@server/service/sales-orders/demo'
import { SALES_ORDER_PATH } from '@server/service/sales-orders/records'
import { demoStatement } from '@server/service/statements/demo'
import { STATEMENT_PATH } from '@server/service/statements/records'

// eslint-disable-next-line @typescript-eslint/no-explicit-any -- stored records of every kind
type Stored = Record<string, any>

/**
 * The type-only import takes the page names without loading a single page component. Both maps
 * below are partial over these names: a key that is no page fails the type check, while a page
 * left out of them does not.
 */
export type PageName = keyof typeof pages
/**
 * Values are flat, so ids may stay numbers but a whole record has to be packed into text first, as
 * `asLine` does.
 */
type Query = Record<string, string | number>

/** The pages whose records are not the trader's. */
export const OPENED_BY: Partial<Record<PageName, string>> = {
  'purchaseplan/guanlian-detail': PEOPLE.supplierTrader,
  'purchaseplan/guanlian-edit': PEOPLE.supplierTrader,
  'msg/approvemsglist': PEOPLE.manager,
  'msg/approval-chat': PEOPLE.manager,
}

/** What each page that needs a query is opened with: the trader's demo records, and fresh drafts. */
export async function pageQueries(demo: Demo): Promise<Partial<Record<PageName, Query>>> {
  // Most records are looked up from this person's side: the trader's firm is the default filter in
  // `newest`, and the trader's seats are the default in `talk`.
  const trader = demo.as(PEOPLE.trader)
  const { firmId, store, user } = trader.call

  // Reads the table anew on each call, so records written between two calls are found. `pluck`
  // yields the bare `body` text instead of row objects, and the descending id order is what makes
  // the first match of a later `find` the newest record.
  const all = (kind: string) =>
    store
      .sql('SELECT body FROM records WHERE kind = ? ORDER BY id DESC')
      .pluck()
      .all(kind)
      .map((body): Stored => JSON.parse(body as string))

  /** The newest record of a kind that has these fields; one of our firm's, unless they say otherwise. */
  function newest(kind: string, fields: Stored = {}) {
    // `fields` is spread last, so a `firmId` given there replaces the default, and one given as
    // undefined is then filtered out, which lifts the firm condition. With `{ firmId: undefined }`
    // alone nothing is left to compare, and the newest record of the kind matches whichever firm
    // it belongs to.
    const wanted = Object.entries({ firmId, ...fields }).filter(([, value]) => value !== undefined)
    // Compares with `===`, so a wanted value must have the stored type too: 1 does not match "1",
    // and objects or arrays never match.
    const found = all(kind).find((record) =>
      wanted.every(([name, value]) => record[name] === value),
    )
    // Stops here with the kind named, rather than letting a page open with an undefined id. The
    // message shows only the fields passed in: the default firm is not in it, and `JSON.stringify`
    // drops a `firmId` of undefined.
    if (!found) throw new Error(`The demo has no ${kind} with ${JSON.stringify(fields)}`)
    return found
  }
  const idOf = (kind: string, fields?: Stored): number => newest(kind, fields).id
  // For pages that read their record from `id`. Those that expect another name, such as `orderId`
  // or `contractId`, call `idOf` and name the key themselves.
  const byId = (kind: string, fields?: Stored) => ({ id: idOf(kind, fields) })
  // Finds what another firm made out to ours: the default firm condition is lifted, and ours must
  // be the other side instead.
  const ofOthers = { firmId: undefined, otherFirmId: firmId }
  const partner = (relationType: number) => idOf('partner', { relationType })
  // Goes by membership, not by firm: first the conversations in which the person has a seat, then
  // the newest of those with this type. Pages opened as the manager need the manager passed here,
  // in step with `OPENED_BY`. The demo must hold such a conversation, since callers read `id` from
  // the result straight away.
  const talk = (type: number, person = PEOPLE.trader) => {
    const seated = all('seat')
      .filter((seat) => seat.userId === demo.as(person).call.user.id)
      .map((seat) => seat.conversationId)
    return all('conversation').find((talk) => talk.type === type && seated.includes(talk.id))!
  }
  // The pages for a single line get the whole line as JSON text under `item`, not an id to load it
  // by.
  const asLine = (line: object) => ({ item: JSON.stringify(line) })

  // Used for contracts and also for orders, returns, offsets, bills, invoices and payment
  // applications, so it relies on those kinds storing the same draft status as a contract.
  const editable = { status: CONTRACT.draft }
  const { sales, purchase } = CONTRACT_TYPE
  // Looked up without a firm condition. It gives the check list its plan and the detail page both
  // ids in one text, plan first: plan 7 and check 12 become "7,12".
  const priceCheck = newest('purchasepricing', { firmId: undefined })
  const pricedLine = asLine(newest('pricingitem').priced)
  const group = talk(CONVERSATION.group)

  // These steps wait for one another because later ones build on earlier results: the credit needs
  // the prepaid order, and the three posts need the delivered order, the sales order and the
  // statement.
  const delivered = await demoDelivered(demo)
  // A second order, apart from the delivered one, because the shipment pages open an order that
  // still awaits delivery.
  const toDeliver = await demoOrder(demo, PURCHASE_ORDER.awaitsDelivery)
  const prepaid = await demoPrepaidOrder(demo)
  // Takes the prepaid order itself, and its result is used without waiting. The credit's
  // `supplierId` goes along with its id to the page that adds a payment.
  const credit = demoCredit(trader, prepaid)
  const sold = await demoSalesOrder(demo, SALES_ORDER.approved)
  // Serves the statement's own pages and the invoice draft below, and its total becomes the
  // `balancePrice` that the page for adding a receipt is opened with.
  const statement = await demoStatement(demo)
  // The call takes a list of order ids, here a list of one. Its reply is passed on under `data`.
  const toSell = await trader.post(`${ORDER_PATH}/verifyMultiplePurchaseorderTosale`, [
    delivered.id,
  ])
  // Here the reply itself is the page's query, so its fields reach the page for adding a bill
  // under the names the service gives them.
  const toBill = await trader.post(`${SALES_ORDER_PATH}/statementSalesorder/${sold.id}`)
  // One reply opens two pages, the invoice application from the statement and the one under
  // billing.
  const toInvoice = await trader.post(`${STATEMENT_PATH}/invoiceApply/${statement.id}`)

  return {
    'common/webview/index': { title: '协议', url: '/static/agreement.html' },
    'webview/webview': { title: '协议', openUrl: '/static/agreement.html' },
    'pdfshow/pdfshow': { pdf: DEMO_FILES.contract },
    'upgrade/upgrade': { url: 'https://example.com/kestrine.apk' },

    'supplier/supplier-detail/supplier-detail': { supplierId: partner(ROLE.supplier) },
    'customer/customer-detail/customer-detail': { customerId: partner(ROLE.customer) },
    'customer/customer-edit/customer-edit': { customerId: partner(ROLE.customer) },
    'carrier/carrier-detail/carrier-detail': { supplierId: partner(ROLE.carrier) },
    'server/server-detail/server-detail': { supplierId: partner(ROLE.provider) },
    'maillist/company-detail': { companyId: idOf('linkedUnit') },

    'examinewait/examinewait-add': { type: APPROVAL.contract, ...byId('contract', editable) },
    'invoice/detail': byId(`officeForm${OFFICE_APPROVAL.invoice}`),
    'payapproval/detail': byId(`officeForm${OFFICE_APPROVAL.payment}`),
    'expense/detail': byId(`officeForm${OFFICE_APPROVAL.expense}`),
    'seal/detail': byId(`officeForm${OFFICE_APPROVAL.seal}`),
    'workorder/detail': byId('workOrder'),

    'contract/contract-detail/contract-detail': byId('contract', { contractType: sales }),
    'contract/contract-detail/sales-detail': byId('contract', { contractType: sales }),
    'contract/contract-detail/purchase-detail': byId('contract', { contractType: purchase }),
    'contract/contract-detail/account_period': {
      type: PERIODS_PAGE.changing,
      ...byId('contract', { contractType: sales }),
    },
    'contract/contract-detail/agreement': byId('agreement'),
    'contract/contract-detail/agreementEdit': {
      contractId: idOf('contract', { status: CONTRACT.approved }),
      creatType: 1,
    },
    'contract/contract-add/contract-edit': byId('contract', { ...editable, contractType: sales }),
    'contract/addprocure/edit-contract': {
      contractId: idOf('contract', { ...editable, contractType: purchase }),
    },

    'purchaseplan/project-detail': byId('planProject'),
    'purchaseplan/purchaseplan-detail': byId('purchaseplan'),
    'purchaseplan/purchaseplan-edit': byId('purchaseplan'),
    'purchaseplan/hejia': byId('purchaseplan'),
    'purchaseplan/checkList/checkList': { id: priceCheck.planId },
    'purchaseplan/checkList/checkList-detail': { id: `${priceCheck.planId},${priceCheck.id}` },
    'purchaseplan/checkList/collection': pricedLine,
    'purchaseplan/purchase-addproduct': pricedLine,
    'purchaseplan/guanlian-detail': byId('planrelay', { firmId: undefined }),
    'purchaseplan/guanlian-edit': byId('planrelay', { firmId: undefined }),
    'purchase/shippingnotice/add': byId('purchaseplan'),
    'purchase/shippingnotice/detail': byId('shippingnotice'),
    'purchase/shippingnotice/webView': { pdf: JSON.stringify({ viewUrl: DEMO_FILES.contract }) },

    'purchase/purchase-detail/purchase-detail': { id: delivered.id },
    'purchase/purchase-edit/purchase-edit': { orderId: idOf('purchaseOrder', editable) },
    'purchase/edit-product/edit-product': asLine(delivered.itemList[0]),
    'purchaseplan/purchase-shipment': { purchaseId: toDeliver.id },
    'purchaseplan/return-goods': { id: delivered.id },
    'purchaseplan/purchase-offset': { id: delivered.id },
    'purchase/returns/returns': { id: delivered.id },
    'purchase/return-detaill/return-detaill': byId('purchaseReturn'),
    'purchase/return-detaill/refund-edit/refund-edit': byId('purchaseReturn', editable),
    'purchase/order-text/order-text': byId('offset'),
    'purchase/order/order-edit': byId('offset', editable),
    'purchaseinvoice/purchaseinvoice-detail/purchaseinvoice-detail': byId('purchaseInvoice'),
    'purchaseinvoice/purchaseinvoice-edit/purchaseinvoice-edit': byId('purchaseInvoice', editable),
    'purchase/purchase-reconciliation/reconciliation': byId('salesBill', ofOthers),

    'purchase/credit-detail/credit-detail': { id: credit.id },
    'purchase/credit-add/credit-add': { purchaseOrderId: prepaid.id },
    'collect-pay/pay-add/pay-add': { id: credit.id, supplierId: credit.supplierId },
    'collect-pay/pay-apply-detail/pay-apply-detail': byId('paymentApplication'),
    'collect-pay/collect-edit/payapply-edit': byId('paymentApplication', editable),
    'collect-pay/pay-detail/pay-detail': byId('payable'),
    'collect-pay/pay-able/pay-able': byId('payable'),
    'collect-pay/pay-record-detail/pay-record-detail': byId('payment'),
    'refund/refund-add': { id: newest('refund').creditId },
    'refund/refund-detail': byId('refund'),
    'refund/refund-edit': byId('refund', editable),

    'express/express-add/express-add': { purchaseId: toDeliver.id },
    'express/orderneeds-detail/orderneeds-detail': byId('requirement'),
    'express/orderneeds-edit/orderneeds-edit': byId('requirement'),
    'express/express-detail/express-detail': { orderId: idOf('waybill') },
    'express/express-detail/express-show': byId('waybill'),
    'express/express-detail/express-sure': byId('waybill', { status: WAYBILL.awaitsLoading }),
    'express/express-detail/express-xiehuo-sure': byId('waybill'),
    'express/express-edit/edit-express': byId('waybill'),
    'express/evaluate/evaluate-list': { id: user.id },
    'express/express-vehicle/express-vehicle': byId('truck'),
    'express/express-vehicle-edit/express-vehicle-edit': byId('truck'),
    'express/express-driver/express-driver': byId('driver'),
    'express/express-driver-edit/express-driver-edit': byId('driver'),
    'examinewait/remain-detail': byId('deliveryReceipt'),

    'purchaseplan/salesOrder': { data: toSell },
    'purchaseplan/editSalesOrder': { ...asLine(sold.itemList[0]), dIndex: 0 },
    'sales/sales-add/sales-add': { id: delivered.id },
    'sales/sales-detail/sales-detail': { id: sold.id },
    'sales/sales-edit/sales-edit': byId('salesOrder', editable),
    'sales/sales-contractRelated/sales-contractRelated': { orderId: sold.id },
    'salesbill/salesbill-add': toBill,
    'salesbill/salesbill-detail': byId('salesBill'),
    'salesbill/selesbill-edit': byId('salesBill', editable),
    'salesstatement/salesstatement-detail': { id: statement.id },
    'salesstatement/statement-edit': { id: statement.id },
    'salesstatement/salesbillitem': asLine(statement.itemList[0]),
    'salesstatement/invoiceapply': toInvoice,
    'billing/billing-add/billing-add': toInvoice,
    'billing/billing-detail/billing-detail': byId('invoiceApplication'),
    'billing/billing-edit/billing-edit': byId('invoiceApplication', editable),
    'capital/invoice/invoice-detail': byId('salesInvoice'),
    'collect-pay/collect-detail/collect-detail': { id: newest('receipt').receivableId },
    'collect-pay/collect-add/collect-add': {
      ...byId('receivable'),
      balancePrice: statement.totalPrice,
    },
    'collect-pay/collect-record-detail/collect-record-detail': byId('receipt'),

    'warehouseed/inindex/addInRecords': byId('warehouseOrder', { type: MOVEMENT.inbound }),
    'warehouseed/outindex/addOutRecords': byId('warehouseOrder', { type: MOVEMENT.outbound }),
    'warehouseed/stock/detail': byId('stock'),

    'msg/chat': { conversation_id: talk(CONVERSATION.pair).id },
    'msg/group-edit': { id: group.id },
    'msg/group-name': { id: group.id },
    'msg/notice-chat': { id: group.id },
    'msg/approvemsglist': { conversation_id: talk(CONVERSATION.approvals, PEOPLE.manager).id },
    'msg/approval-chat': { conversation_id: talk(CONVERSATION.approvals, PEOPLE.manager).id },
    'msg/warningmsg': { conversation_id: talk(CONVERSATION.warnings).id },
  }
}
