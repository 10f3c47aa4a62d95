/*
 * Turns the form of an edited requirement into the fields to store. The update route in index.ts
 * calls it with the stored requirement, and it checks in turn the status, the form and the weights
 * against the purchase order. The result goes through completed, so full addresses and the total
 * weight follow the corrected values.
 */
import { z } from 'zod'
import { sum, toNumber } from '@common/decimal'
import type { Call } from '../core/call'
import { field, parse } from '../core/fields'
import { orderLines } from '../purchase/lines'
import { loadingSide, tonnes, unloadingSide } from './forms'
import { checkRest } from './publishing'
import {
  completed,
  lastFollowed,
  noteFollowed,
  requirementFlow,
  type RequirementRecord,
} from './records'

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
  const ordered = orderLines.of(call, { id: requirement.purchaseOrderId })
  const itemList = requirement.itemList.map((item) => {
    const typed = form.itemList.find(({ externalCode }) => externalCode === item.externalCode)
    const line = ordered.find(({ id }) => id === item.externalCode)
    // A raised weight is measured against what the other parts take, so this requirement's own
    // share comes off first. With 32.5 t ordered, 30.5 t published and 10 t held here, the others
    // have 20.5 t and 12 t is the most allowed.
    const held = toNumber(item.publishWeight)
    if (typed && line && typed.publishWeight > held) {
      checkRest(line, typed.publishWeight, sum([line.publishedWeight, -held]))
    }
    // A line missing from the form stays as it was.
    return { ...item, ...typed, externalCode: item.externalCode }
  })
  const corrected = completed({ ...form, itemList })
  // The note is renewed with the corrected destination if the stored one still matched its note;
  // otherwise it is dropped.
  return { ...corrected, ...noteFollowed(lastFollowed(requirement), corrected) }
}
