import { pick } from '@common/loose'
import { sameProject } from '@common/purchase-order'
import { unloadingAddress } from '@common/requirement'
import type { Context } from '../core/call'
import { savedAlong } from '../core/saves'
import { orderLines } from '../purchase/lines'
import type { PurchaseOrderRecord } from '../purchase/records'
import { goodsOf, unloadingAt } from '../transport/publishing'
import { completed, requirements, requirementsOf } from '../transport/records'
import { isDelivered } from './delivery'
import { waybills } from './records'

// What is corrected on an order after its delivery was published goes on to its requirements, and from
// there to the trucks.

/** A requirement calls its goods what the order does; nobody types their names there. */
export function keepGoods(context: Context, order: { id: number }) {
  const lines = orderLines.of(context, order)
  for (const requirement of requirementsOf(context, order)) {
    const itemList = requirement.itemList.map((item) => {
      const line = lines.find(({ id }) => id === item.externalCode)
      return line ? { ...item, ...goodsOf(line) } : item
    })
    requirements.update(context, requirement, { itemList })
  }
}

const RECEIVER = ['publishReceiveCompany', 'consigneeName', 'consigneeTel'] as const

/**
 * Goods that are still to come go to the corrected address, unless another than the order's was typed on
 * their requirement. A receiver that was typed there stays too.
 */
export function keepAddress(context: Context, order: PurchaseOrderRecord, before = order) {
  const trips = waybills.all(context, { purchaseOrderId: order.id })
  for (const requirement of requirementsOf(context, order)) {
    const [former, present] = [before, order].map((it) => {
      const address = it.receiveAddressList.find((one) => sameProject(one, requirement))
      return address && unloadingAt(address)
    })
    if (!former || !present || isDelivered(requirement, trips)) continue
    if (unloadingAddress(former) !== unloadingAddress(requirement)) continue
    const typed = RECEIVER.filter((name) => requirement[name] !== former[name])
    const changed = completed({ ...requirement, ...present, ...pick(requirement, typed) })
    savedAlong(context, requirement.id, () => requirements.update(context, requirement, changed))
  }
}
