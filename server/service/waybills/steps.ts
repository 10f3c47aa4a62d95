import { myFixed, toNumber } from '@common/decimal'
import { splitFiles } from '@common/files'
import { CORRECTED } from '@common/protocol'
import { OPERATION, truckWeightName } from '@common/waybill'
import type { Call } from '../core/call'
import { field, parse } from '../core/fields'
import { refuse } from '../core/reply'
import { besides, checkSeen } from '../core/saves'
import { requirements } from '../transport/records'
import { loadingForm, unloadingForm } from './forms'
import { lineFor, weighed, withTotals } from './lines'
import { track, waybillFlow, waybills, type Step, type WaybillRecord } from './records'

const GOODS_CHANGED = '运单的货物已有变动，请返回后重新填写'

/** The truck carries those of its requirement's lines that the body names, and no others. */
export function readLoading(call: Call, waybill: WaybillRecord, body: unknown) {
  const { itemList, ...proof } = parse(loadingForm, body)
  const lines = requirements.get(call, waybill.requireId).itemList.flatMap((item) => {
    const typed = itemList.find(({ externalCode }) => externalCode === item.externalCode)
    return typed ? weighed(lineFor(call, item), 'actualWeight', typed.actualWeight) : []
  })
  if (lines.length !== itemList.length) refuse(GOODS_CHANGED)
  const totals = withTotals(lines)
  return totals.actualWeight ? { ...proof, ...totals } : refuse('装车总量不能为0')
}

/** Nothing has arrived of a line that the body leaves out; it stays, to show what was loaded. */
export function readUnloading(waybill: WaybillRecord, body: unknown) {
  const { itemList, ...proof } = parse(unloadingForm, body)
  const isCarried = (typed: { id: unknown }) => waybill.itemList.some(({ id }) => id === typed.id)
  if (!itemList.every(isCarried)) refuse(GOODS_CHANGED)
  const totals = withTotals(
    waybill.itemList.map((line) => {
      const typed = itemList.find(({ id }) => id === line.id)
      return weighed(line, 'dischargeWeight', typed ? typed.dischargeWeight : 0)
    }),
  )
  return totals.dischargeWeight ? { ...proof, ...totals } : refuse('卸车总量不能为0')
}

/** The state is judged before the form: filling that in better would not help. */
function waybillFor(call: Call, step: Step) {
  const waybill = waybills.own(call, call.input.id)
  waybillFlow.check(call, waybill, step)
  return waybill
}

export const confirmLoading = (step: Step) => (call: Call) => {
  const waybill = waybillFor(call, step)
  checkSeen(call, besides(waybill.id), '运单的状态已被修改')
  const loading = readLoading(call, waybill, call.body)
  waybillFlow.move(call, waybill, step, loading)
  track(call, waybill, OPERATION.loadingPassed, { fileUrlList: splitFiles(loading.deliverImages) })
}

/**
 * The form fills in the loaded weights. One that the user has left as it was counts as unloaded only
 * while it still is the loaded one.
 */
function checkPresets({ shown }: Call, { itemList }: WaybillRecord) {
  const corrected = itemList.filter(
    ({ id, actualWeight }) => id in shown && shown[id] !== toNumber(actualWeight),
  )
  const news = corrected.map(
    (line) =>
      `${truckWeightName(line, 'actualWeight')}已更正为${myFixed(toNumber(line.actualWeight), 3)}吨`,
  )
  if (news.length) refuse(`${news.join('，')}，请核对卸车重量后再确认`, CORRECTED)
}

export const confirmUnloading = (step: Step) => (call: Call) => {
  const waybill = waybillFor(call, step)
  const unloading = readUnloading(waybill, call.body)
  checkPresets(call, waybill)
  waybillFlow.move(call, waybill, step, unloading)
  const fileUrlList = splitFiles(unloading.dischargeImages)
  track(call, waybill, OPERATION.unloadingPassed, { fileUrlList })
}

export const reject = (step: Step, operation: number) => (call: Call) => {
  const waybill = waybillFlow.move(call, waybills.own(call, call.input.id), step)
  call.touched.add(besides(waybill.id))
  track(call, waybill, operation, { remark: parse(field.longText, call.input.remark) })
}
