import { pick } from '@common/loose'
import { GOODS_FIELDS, NO_OUTBOUND_WEIGHT, OVERDRAWN, drawnFrom } from '@common/warehouse'
import type { Call } from '../core/call'
import { refuse } from '../core/reply'
import { readRows, totalOf } from './forms'
import { nameOf } from './inbound'
import { inboundRows, orders, outboundRows, warehouses, type Order } from './records'
import { recount } from './stock'

/** Gives back all that an order holds, so that it counts as stock again. */
function giveBack(call: Call, order: Order) {
  const former = outboundRows.all(call, { orderId: order.id })
  outboundRows.removeAll(call, { orderId: order.id })
  recount(
    call,
    former.map((row) => inboundRows.get(call, row.orderNoId)),
  )
}

/** Stores the rows of an outbound order in place of its former ones, and answers them. */
export function storeOutbound(call: Call, order: Order, typed: ReturnType<typeof readRows>) {
  giveBack(call, order)
  const drawings = typed.map((row) => ({
    ...row,
    orderNoId: row.orderNoId ?? refuse('请从库存中选择产品'),
  }))
  const sources = drawings.map((row) => inboundRows.own(call, row.orderNoId))

  const rows = drawings.map(({ id, goodsSkuId, ...row }, at) => {
    const source = sources[at]
    const { warehouseId } = orders.get(call, source.orderId)
    if (!row.changeWeight) refuse(NO_OUTBOUND_WEIGHT)
    if (warehouseId !== order.warehouseId) {
      refuse(`${nameOf(source)}存放在${warehouses.get(call, warehouseId).name}，请选择该仓库`)
    }
    if (drawnFrom(drawings, source.id) > source.stockWeight) {
      refuse(`${OVERDRAWN}：${nameOf(source)}仅剩${source.stockWeight}吨`)
    }
    const goods = pick(source, GOODS_FIELDS)
    return outboundRows.create(call, {
      ...goods,
      ...row,
      orderId: order.id,
      totalPrice: totalOf(row),
    })
  })

  recount(call, sources)
  return rows
}
