/*
 * Turns the ids of ticked purchase orders into the draft of one sales order. `selectionOf` goes
 * first: it reads the orders, collects what forbids their sale, gathers the unloaded lines on
 * offer and settles on one customer, refusing at the first of these steps that fails.
 * `salesOrderDraftOf` then only reshapes that selection, with one entry for a waybill and its
 * offered lines beneath. The selection is not kept between calls, so a later step has to send the
 * ids again.
 */
import { sumOf } from '@common/decimal'
import { pick } from '@common/loose'
import { OPEN_ANEW, OUTDATED } from '@common/protocol'
import {
  NO_BUYER,
  type Buyer,
  type OfferedLine,
  type ReceivingUnit,
  type SalesOrderDraft,
} from '@common/sales-order'
import { contracts } from '../contracts/records'
import type { Call } from '../core/call'
import { field, parse } from '../core/fields'
import { refuse } from '../core/reply'
import { receivingAddress } from '../purchase/forms'
import { purchaseOrders, type PurchaseOrderRecord } from '../purchase/records'
import { weightOnOffer } from '../waybills/lines'
import { buyerOnContract, customerOf } from './customers'
import { offersToSell, saleObstacle, type Offer } from './offer'

/** Purchase orders that can be sold together, with their goods and their customer. */
export interface Selection {
  purchases: PurchaseOrderRecord[]
  offers: Offer[]
  buyer: Buyer
}

export const contractOf = (call: Call, order: PurchaseOrderRecord) =>
  contracts.find(call, order.contractId)

/** The customers named by the contracts of purchase orders; some orders have none. */
export const customersOf = (call: Call, purchases: PurchaseOrderRecord[]) =>
  purchases
    .flatMap((order) => contractOf(call, order) ?? [])
    .map((contract) => {
      const customer = customerOf(call, contract)
      // The tax number on the customer's record goes before the one on the contract, so two
      // contracts of one customer agree even if their own codes differ.
      return { contract, customer, taxNumber: customer?.qualificationNum ?? contract.buyerCode }
    })

/**
 * Orders without a contract take no part in the comparison: one with a contract and one without
 * are sold together to the contract's customer. Where no contract is found, or the first one's
 * customer has no record, the draft starts with `NO_BUYER`.
 */
function buyerOf(call: Call, purchases: PurchaseOrderRecord[]): Buyer {
  const named = customersOf(call, purchases)
  if (new Set(named.map(({ taxNumber }) => taxNumber)).size > 1) {
    refuse('所选采购单属于不同的客户，请分开销售')
  }
  const [first] = named
  return first?.customer ? buyerOnContract(first.customer, first.contract) : NO_BUYER
}

/** A draft reserves nothing and is stored nowhere: each step checks the ids again. */
export function selectionOf(call: Call, given: unknown): Selection {
  // An id given twice would otherwise put the same lines on offer twice.
  const ids = [...new Set(parse(field.list(field.id), given))]
  if (!ids.length) refuse('请选择需要销售的采购单')
  const purchases = ids.map((id) => purchaseOrders.own(call, id))
  // The list from which they were ticked reads anew then, and unticks them.
  const obstacles = purchases.flatMap((order) => {
    const obstacle = saleObstacle(call, order)
    return obstacle ? `采购单${order.id}${obstacle}` : []
  })
  // This must come before the offers are read: an order that is sold out would otherwise be
  // refused for having no unloaded goods, which hides the real reason.
  if (obstacles.length) refuse(`${obstacles.join('；')}，${OPEN_ANEW}`, OUTDATED)
  const offers = purchases.flatMap((order) => {
    const offered = offersToSell(call, order)
    return offered.length ? offered : refuse(`采购单${order.id}没有已卸货的产品可以销售`)
  })
  return { purchases, offers, buyer: buyerOf(call, purchases) }
}

/**
 * Without the project, one address used for two projects gives the same text in `receiversOf` and
 * is listed once.
 */
const receivingUnit = receivingAddress.omit({ projectId: true })

/** Each receiver once. */
export function receiversOf(purchases: PurchaseOrderRecord[]): ReceivingUnit[] {
  const units = purchases.flatMap((order) => order.receiveAddressList)
  const texts = units.map((unit) => JSON.stringify(parse(receivingUnit, unit)))
  return [...new Set(texts)].map((text) => JSON.parse(text))
}

/** The prices are null and not 0: the form takes a 0 that nobody typed for a missing entry. */
export const offeredLine = ({ line }: Offer): OfferedLine => ({
  ...pick(line, ['id', 'goodsCate', 'goodsMaterial', 'goodsSpec', 'goodsSteelmill']),
  dischargeWeight: weightOnOffer(line),
  statementBasicprice: null,
  statementTrimprice: null,
  statementFreight: null,
})

export function salesOrderDraftOf({ purchases, offers, buyer }: Selection): SalesOrderDraft {
  // Offers of one waybill share the same object, and both this set and the filter below compare by
  // identity. With a copy for each line, a truck with two lines would appear as two entries.
  const trips = new Set(offers.map(({ waybill }) => waybill))
  return {
    purchaseOrderIds: purchases.map(({ id }) => id),
    addressList: receiversOf(purchases),
    buyerInfo: {
      companyId: buyer.buyerId,
      entName: buyer.buyerFullName,
      qualificationNum: buyer.buyerCode,
      entBankId: buyer.buyerBankId,
      entBankName: buyer.buyerBankName,
      entBankDeposit: buyer.buyerBankDeposit,
      entBankNum: buyer.buyerBankNum,
      userId: buyer.buyerContactId,
      userName: buyer.buyerContactName,
      userTel: buyer.buyerContactTel,
      entProvince: buyer.buyerProvince,
      entCity: buyer.buyerCity,
      entDistrict: buyer.buyerDistrict,
      entAddress: buyer.buyerAddress,
    },
    waybillAcceptAll: [...trips].map((waybill) => {
      const itemList = offers.filter((offer) => offer.waybill === waybill).map(offeredLine)
      const dischargeWeight = sumOf(itemList, (line) => line.dischargeWeight)
      return {
        ...pick(waybill, ['id', 'truckNum', 'dischargeTime', 'deliverAddress', 'receiveAddress']),
        dischargeWeight,
        itemList,
      }
    }),
  }
}
