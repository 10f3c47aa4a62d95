import { z } from 'zod'
import type { Call } from '../core/call'
import { field, parse } from '../core/fields'
import { waybills } from '../waybills/records'
import { routeOf } from './dispatch'
import { loadingSide, tonnes, unloadingSide } from './forms'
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

/** Trucks that are already dispatched follow a corrected address. */
export function rerouteWaybills(requirement: RequirementRecord, call: Call) {
  const query = { parent: requirement.purchaseOrderId, equal: { requireId: requirement.id } }
  for (const waybill of waybills.all(call, query)) {
    waybills.update(call, waybill, routeOf(requirement))
  }
}
