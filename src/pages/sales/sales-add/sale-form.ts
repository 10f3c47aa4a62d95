/*
 * Prepares the form of a sales order and keeps its prices up to date. The starting form merges an
 * empty buyer, the receiver from the purchase order and the customer from its sales contract.
 * After a change to a line, `priceLine` writes the unit price and the total into that line, and
 * `saleFormTotals` adds up the lines that have both weight and price.
 */
import type { CustomerPickRecord } from '@common/company'
import { CONTRACT_TYPE, type Contract } from '@common/contract'
import { pick } from '@common/loose'
import { salesFigures, salesTotals } from '@common/sales-line'
import { NO_BUYER, orderLineFigures, type Buyer, type ReceivingUnit } from '@common/sales-order'
import { getContract } from '@/api/contract'
import { dataOf } from '@/api/request'
import { getPurchaseOrderToSale } from '@/api/salesorder'
import type { ProLine } from '@/features/older/ProForm.vue'
import { money } from '@/utils/format'

export interface SaleForm extends Buyer, Partial<ReceivingUnit> {
  purchaseOrderId?: string
  contractId?: number
  itemList: ProLine[]
}

async function customerOn(contractId?: number | null): Promise<Partial<SaleForm>> {
  const contract: (Contract & Pick<Buyer, 'buyerContactId'>) | undefined = contractId
    ? (await getContract(contractId)).data
    : undefined
  // The other party of any other kind of contract is not a customer, so the buyer then stays
  // empty.
  if (!contract || contract.contractType !== CONTRACT_TYPE.sales) return {}
  return {
    contractId: contract.id,
    ...pick(contract, ['buyerId', 'buyerFullName', 'buyerBankId', 'buyerContactId']),
    ...pick(contract, ['buyerContactName', 'buyerContactTel']),
  }
}

/** From a purchase order and its sales contract; empty without one. */
export async function saleForm(purchaseOrderId?: string): Promise<SaleForm> {
  if (!purchaseOrderId) return { ...NO_BUYER, itemList: [] }
  const purchase = dataOf(await getPurchaseOrderToSale(purchaseOrderId))
  // Later spreads win, so the empty buyer has to come first.
  return {
    ...NO_BUYER,
    ...pick(purchase, ['receiveCompany', 'receiveName', 'receiveTel', 'receiveAddress']),
    ...(await customerOn(purchase.salesContractId)),
    purchaseOrderId,
    itemList: purchase.itemList,
  }
}

/**
 * Starting from the empty buyer means that choosing another customer leaves nothing of the
 * previous one.
 */
export const pickedBuyer = (customer: CustomerPickRecord): Buyer => ({
  ...NO_BUYER,
  buyerId: customer.customerId,
  buyerFullName: customer.customerName,
  buyerBankId: customer.customerBankId,
  buyerBankDeposit: customer.bankDeposit,
  buyerBankNum: customer.bankNum,
  buyerContactId: customer.customerContactsId,
  buyerContactName: customer.contactsName,
  buyerContactTel: customer.contactsTel,
})

const hasAmount = (line: ProLine) => !!line.statementWeight && !!line.statementPrice

/** Once its three parts are filled in, their sum takes the place of a price that was typed. */
export function priceLine(line: ProLine) {
  // A part typed as "0" counts as filled in, a numeric 0 does not.
  if (line.statementBasicprice && line.statementTrimprice && line.statementFreight) {
    line.statementPrice = line.unitPrice = money(orderLineFigures(line).statementPrice)
  }
  // The whole unit price goes in as the base price, without the other parts, since it already
  // includes them. Parts of 4000, 50 and 30 give a price of 4080, and 4080 is the base here.
  const terms = { statementWeight: line.statementWeight, statementBasicprice: line.statementPrice }
  line.statementTotalPrice = hasAmount(line) ? money(salesFigures(terms).statementTotalPrice) : null
}

export const saleFormTotals = ({ itemList }: SaleForm) => salesTotals(itemList.filter(hasAmount))
