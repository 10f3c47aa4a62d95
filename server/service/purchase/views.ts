/*
 * Turns stored purchase orders into what the pages read: a short row, and a full view that
 * showPurchaseOrder picks by the caller's firm. The supplier's view is no separate build: it
 * passes a blanked copy of the order through the buyer's view and then replaces a few results.
 * Partners, firms and contracts are looked up anew on each reading.
 */
import { NO, YES } from '@common/flag'
import { pick } from '@common/loose'
import {
  isServed,
  projectNameOf,
  WITHOUT_PROJECTS,
  type Payee,
  type PayeeFields,
  type PurchaseOrder,
  type PurchaseOrderRow,
} from '@common/purchase-order'
import { firms } from '../account/people'
import { contracts } from '../contracts/records'
import type { Call, Context } from '../core/call'
import { addressOf } from '../partners/sending'
import { firmBehind, partnerById } from '../partners/views'
import { orderLines } from './lines'
import type { PurchaseOrderRecord } from './records'

/**
 * A source of 0 marks an order of the caller's own firm, 1 an order of another firm.
 */
export const purchaseOrderRow = (order: PurchaseOrderRecord, call: Call): PurchaseOrderRow => ({
  ...pick(order, ['id', 'status', 'sellerFullName', 'sysUserId', 'sysUserName', 'createTime']),
  ...pick(order, ['totalWeight', 'totalPrice', 'actualWeight', 'actualTotalPrice']),
  source: order.firmId === call.firmId ? 0 : 1,
})

/** What the pages show of a payee, as it was saved. */
export function payeeFields(order: PurchaseOrderRecord, payee: Payee): PayeeFields {
  // An order without this payee gives undefined names and numbers, while the ids still come from
  // the order itself. For 'seller' the keys become sellerId, sellerBankId and so on.
  const { name, account, contact } = order.payees[payee] ?? {}
  return {
    [`${payee}Id`]: order[`${payee}Id`],
    [`${payee}BankId`]: order[`${payee}BankId`],
    [`${payee}ContactId`]: order[`${payee}ContactId`],
    [`${payee}Name`]: name,
    [`${payee}BankName`]: account?.tenantBankName,
    [`${payee}BankDeposit`]: account?.tenantBankDeposit,
    [`${payee}BankNum`]: account?.tenantBankNum,
    [`${payee}ContactName`]: contact?.name,
    [`${payee}ContactTel`]: contact?.tel,
  }
}

/** The pages read a payee both nested and as flat fields. */
function payeeOf(context: Context, order: PurchaseOrderRecord, payee: Payee) {
  const saved = order.payees[payee]
  const { account, contact } = saved ?? {}
  const partnerId = order[`${payee}Id`]
  // The name and qualification number saved with the order win over the partner's present record,
  // so they must follow the spread; tel is the present one. Without a saved payee there is no
  // partner at all.
  const partner = saved && {
    ...partnerById(context, partnerId),
    entName: saved.name,
    qualificationNum: saved.qualificationNum,
    isSettleIn: firmBehind(context, addressOf(context, saved.qualificationNum, partnerId))
      ? YES
      : NO,
  }
  return { partner, account, contact, fields: payeeFields(order, payee) }
}

/** The order as its own firm sees it. */
export function purchaseOrderView(context: Context, order: PurchaseOrderRecord): PurchaseOrder {
  const seller = payeeOf(context, order, 'seller')
  const carrier = payeeOf(context, order, 'carrier')
  const provider = payeeOf(context, order, 'sundery')
  const buyer = firms.get(context, order.firmId)
  const projects = order.steelPurchasePlanProject
  const itemList = orderLines.of(context, order).map((line) => ({
    ...line,
    projectName: projectNameOf(line, projects),
  }))
  // Taken out so that the rest can be spread without them. That spread has to come first below, as
  // computed fields such as receiveAddressList replace stored ones of the same name.
  const { payees, isSaleClosed, contractProject, ...shown } = order
  return {
    ...shown,
    isApproved: !!order.isApproved,
    ...seller.fields,
    ...carrier.fields,
    ...provider.fields,
    source: NO,
    orderFrom: projects.length ? 0 : WITHOUT_PROJECTS,
    salesContractId: order.contractId,
    receiveCompanyId: buyer.id,
    receiveCompany: buyer.entName,
    itemList,
    // Deleting a line may have left an address without goods. The form offers it to the next one.
    receiveAddressList: order.receiveAddressList.map((block) => ({
      ...block,
      removed: isServed(block, itemList) ? NO : YES,
    })),
    supplier: seller.partner,
    sellerCode: seller.partner?.qualificationNum,
    sellerTel: seller.partner?.tel,
    sysTenantBank: seller.account,
    supplierContacts: seller.contact,
    sellerSpareName: seller.contact?.name,
    carrier: carrier.partner,
    sundery: provider.partner,
    deliveryList: [
      { name: buyer.entName, contacts: order.receiveName, tel: order.receiveTel },
      {
        name: order.sellerFullName,
        contacts: seller.contact?.name ?? '',
        tel: seller.contact?.tel ?? '',
      },
    ],
  }
}

const NO_CHARGES = { freight: 0, freightTotal: 0, sundryCharges: 0, sundryTotalCharges: 0 }

/**
 * The supplier's side of a pushed order: where the goods go, but not to which customer, nor the buyer's sales
 * contract, nor what others are paid.
 */
function suppliersView(context: Context, order: PurchaseOrderRecord): PurchaseOrder {
  // Blanking comes before the view is built, because the view derives fields from these: without
  // payees.carrier, both carrierName and carrier come out undefined. A new order field that tells
  // of the customer or of other payees has to be blanked here too.
  const view = purchaseOrderView(context, {
    ...order,
    contractId: null,
    contractCode: '',
    project: '',
    salesUserId: null,
    salesUserName: '',
    receiveAddressList: order.receiveAddressList.map((address) => ({
      ...address,
      receiveCompany: '',
      receiveName: '',
      receiveTel: '',
    })),
    payees: { seller: order.payees.seller },
    carrierId: null,
    carrierBankId: null,
    carrierContactId: null,
    sunderyId: null,
    sunderyBankId: null,
    sunderyContactId: null,
    carrierPrice: 0,
    carrierActualPrice: 0,
    sunderyPrice: 0,
    sunderyActualPrice: 0,
  })
  // The zeros must follow the line to replace its freight and sundry charges.
  const itemList = view.itemList.map((line) => ({
    ...line,
    ...NO_CHARGES,
    fsuunitPrice: line.unitPrice,
  }))
  // The buyer's purchase contract is the supplier's sales contract, once it too has been pushed.
  const contract = contracts.find(context, order.purchaseContractId)
  const salesContractId = contract?.otherFirmId ? contract.id : null
  // These follow the view, which has set source to NO and, from the blanked contractId,
  // salesContractId to null.
  return { ...view, salesContractId, purchaseContractId: null, source: YES, itemList }
}

/**
 * Any firm but the order's own gets the supplier's side, so whether the caller may read the order
 * has to be settled beforehand.
 */
export const showPurchaseOrder = (order: PurchaseOrderRecord, call: Call) =>
  (order.firmId === call.firmId ? purchaseOrderView : suppliersView)(call, order)
