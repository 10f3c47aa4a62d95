/*
 * Corrects a waybill by hand. The input is checked first, then the new state against what the
 * order has already booked, then the weights line by line, and the record is updated after that.
 * The requirements and trucks follow if the state has changed, and the track gets its entry last.
 */
import {
  needsDischargeTime,
  OPERATION,
  TRIP_ENDED,
  WAYBILL_UNLOADED,
  waybillState,
} from '@common/waybill'
import type { Call } from '../core/call'
import { parse } from '../core/fields'
import { refuse } from '../core/reply'
import { besides } from '../core/saves'
import { purchaseOrders } from '../purchase/records'
import { requirements } from '../transport/records'
import { keepRequirements } from './corrections'
import { allowReplacement, checkNotCarriedTwice } from './delivery'
import { keepTrucks } from './dispatching'
import { correctionForm } from './forms'
import { weighed, withTotals } from './lines'
import { track, waybills } from './records'

/**
 * Takes the state, the two times and the weights. An irregular trip is over and has carried
 * nothing; so has one that unloaded 0.
 */
export function editWaybill(call: Call) {
  const waybill = waybills.own(call, call.input.id)
  const { status, itemList, ...times } = parse(correctionForm, call.body)
  if (!status || !waybillState(status)) refuse('请选择状态')
  if (needsDischargeTime(status) && !times.dischargeTime) refuse('请注意卸车时间')

  const isUnloaded = WAYBILL_UNLOADED.includes(status)
  const isOnTheRoadAgain = TRIP_ENDED.includes(waybill.status) && !TRIP_ENDED.includes(status)
  // A booked weight of 0 counts like none and doesn't hinder the change.
  if (isOnTheRoadAgain && purchaseOrders.get(call, waybill.purchaseOrderId).actualWeight) {
    const wayOut = WAYBILL_UNLOADED.includes(waybill.status)
      ? '。货物有误的，请改为“异常”，再在采购单中重新发货'
      : ''
    refuse(`采购单已按卸车重量入账，运单不能改为未卸货的状态${wayOut}`)
  }

  // Goes through the stored lines, not the typed ones: a stored line missing from the form is
  // refused, and a typed line with an unknown id has no effect.
  const lines = waybill.itemList.map((line) => {
    const typed =
      itemList.find(({ id }) => id === line.id) ?? refuse('运单已有变动，请返回后重新修改')
    const loaded = weighed(line, 'actualWeight', typed.actualWeight, { needed: false })
    // Works on `loaded`, so the checks of the unloaded weight get the corrected loaded weight and
    // not the former one. It may stay empty unless the new state is an unloaded one.
    return weighed(loaded, 'dischargeWeight', typed.dischargeWeight, { needed: isUnloaded })
  })
  const changes = { status, ...times, ...withTotals(lines) }
  // A form sent back without changes ends here and leaves no entry in the track.
  if (!call.store.isChangedBy(() => waybills.update(call, waybill, changes))) return
  if (status !== waybill.status) {
    call.touched.add(besides(waybill.id))
    // What was corrected while it was in a wrong state may have passed it by, and its requirement too.
    keepRequirements(call, purchaseOrders.get(call, waybill.purchaseOrderId))
    keepTrucks(call, requirements.get(call, waybill.requireId))
  }
  // Read again, since `keepTrucks` may have changed this waybill as well.
  const corrected = waybills.get(call, waybill.id)
  checkNotCarriedTwice(call, waybill, corrected)
  allowReplacement(call, waybill, corrected)
  track(call, waybill, OPERATION.edited)
}
