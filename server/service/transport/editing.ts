import { z } from 'zod'
import type { Call } from '../core/call'
import { field, parse } from '../core/fields'
import { waybills } from '../waybills/records'
import { routeOf } from './dispatch'
import { loadingSide, tonnes, unloadingSide } from './forms'
import { reportPublished } from './publishing'
import { completed, requirementFlow, type RequirementRecord } from './records'

const corrections = z.object({
  ...loadingSide.shape,
  ...unloadingSide.shape,
  remark: field.text,
  itemList: field.list(
    z.object({ externalCode: field.id, publishWeight: tonnes, remark: field.text }),
  ),
})

/** Lines can be neither added nor removed: only their weights and remarks change. */
export function readCorrections(requirement: RequirementRecord, call: Call) {
  requirementFlow.check(call, requirement, 'edit')
  const form = parse(corrections, call.body)
  const itemList = requirement.itemList.map((line) => ({
    ...line,
    ...form.itemList.find(({ externalCode }) => externalCode === line.externalCode),
    externalCode: line.externalCode,
  }))
  return completed({ ...form, itemList })
}

/** The order follows corrected weights, and trucks that are dispatched a corrected address. */
export function passOnCorrections(requirement: RequirementRecord, call: Call) {
  reportPublished(call, { id: requirement.purchaseOrderId })
  const query = { parent: requirement.purchaseOrderId, equal: { requireId: requirement.id } }
  for (const waybill of waybills.all(call, query)) {
    waybills.update(call, waybill, routeOf(requirement))
  }
}
