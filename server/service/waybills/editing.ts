import { needsDischargeTime, OPERATION, waybillState } from '@common/waybill'
import type { Call } from '../core/call'
import { parse } from '../core/fields'
import { refuse } from '../core/reply'
import { orders } from '../purchase/records'
import { settleDelivery } from './delivery'
import { correctionForm } from './forms'
import { weighed, withTotals } from './lines'
import { track, WAYBILL_UNLOADED, waybills } from './records'

/** Takes the state, the two times and the weights. An unloaded weight of 0 closes an empty trip. */
export function editWaybill(call: Call) {
  const waybill = waybills.own(call, call.input.id)
  const { status, itemList, ...times } = parse(correctionForm, call.body)
  if (!status || !waybillState(status)) refuse('请选择状态')
  if (needsDischargeTime(status) && !times.dischargeTime) refuse('请注意卸车时间')

  const isUnloaded = WAYBILL_UNLOADED.includes(status)
  const undoesUnloading = WAYBILL_UNLOADED.includes(waybill.status) && !isUnloaded
  if (undoesUnloading && orders.get(call, waybill.purchaseOrderId).actualWeight) {
    refuse('采购单已按卸车重量入账，运单不能改为未卸货的状态')
  }

  const lines = waybill.itemList.map((line) => {
    const typed =
      itemList.find(({ id }) => id === line.id) ?? refuse('运单已有变动，请返回后重新修改')
    const loaded = weighed(line, 'actualWeight', typed.actualWeight, { needed: false })
    return weighed(loaded, 'dischargeWeight', typed.dischargeWeight, { needed: isUnloaded })
  })
  waybills.update(call, waybill, { status, ...times, ...withTotals(lines) })
  track(call, waybill, OPERATION.edited)
  settleDelivery(call, waybill)
}
