import { pick } from '@common/loose'
import { WITHOUT_PROJECTS } from '@common/purchase-order'
import { PURCHASE, type GoodsToBuy } from '@common/sales-order'
import type { Call } from '../core/call'
import { refuse } from '../core/reply'
import { addPurchaseOrder } from '../purchase/editing'
import { salesOrderLines, salesOrders } from './records'

function orderToBuyFor(call: Call, id: unknown) {
  const order = salesOrders.own(call, id)
  return order.orderFrom === PURCHASE.raised ? refuse('该订单已经采购，请勿重复采购!') : order
}

export function goodsToBuy(call: Call): GoodsToBuy {
  const order = orderToBuyFor(call, call.path.id)
  call.subjects.add(order.id)
  const [contract] = order.contracts
  return {
    contractId: contract?.id,
    contractCode: contract?.contractCode,
    orderFrom: WITHOUT_PROJECTS,
    // A purchase order without projects delivers all its goods to each of its addresses.
    receiveAddressList: order.receiveAddressList.slice(0, 1),
    itemList: salesOrderLines.of(call, order).map((line) => ({
      ...pick(line, ['id', 'goodsSkuId', 'statementPrice', 'remark']),
      ...pick(line, ['goodsCate', 'goodsMaterial', 'goodsSpec', 'goodsSteelmill']),
      preWeight: line.statementWeight,
    })),
  }
}

/** Makes the one purchase order of a sales order; from then on it is an ordinary one. */
export function buyForOrder(call: Call) {
  const order = orderToBuyFor(call, call.input.salesOrderId)
  call.basis.add(order.id)
  salesOrders.update(call, order, { orderFrom: PURCHASE.raised })
  return addPurchaseOrder(call)
}
