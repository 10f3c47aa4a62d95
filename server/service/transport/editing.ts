import { z } from 'zod'
import type { Call } from '../core/call'
import { field, parse } from '../core/fields'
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
