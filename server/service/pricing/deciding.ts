import { isInUse, PRICED_LINE } from '@common/priced-line'
import type { Call } from '../core/call'
import { refuse } from '../core/reply'
import { besides } from '../core/saves'
import { priceChecks } from '../plans/records'
import {
  blocks,
  checkFlow,
  decidedPlanLines,
  lines,
  linesOf,
  recount,
  type Line,
  type PriceCheck,
} from './records'

/** The lines that a call is about, with their price check. */
interface Subject {
  check: PriceCheck
  named: Line[]
}

export function wholeBlock(call: Call, id: unknown = call.path.id) {
  const block = blocks.own(call, id)
  // The prices that the page shows are those that are taken.
  call.basis.add(block.pricingId)
  return { block, check: priceChecks.own(call, block.pricingId), named: linesOf(call, block) }
}

export function oneLine(call: Call): Subject {
  const line = lines.own(call, call.path.id)
  return { check: wholeBlock(call, line.blockId).check, named: [line] }
}

function setStatus(call: Call, { check, named }: Subject, status: number) {
  for (const line of named) lines.update(call, line, { status })
  recount(call, check)
  for (const id of [check.id, check.planId]) call.touched.add(besides(id))
}

/** A plan line is bought from one supplier: lines that another one has won are passed over. */
export function takeIntoUse(call: Call, { check, named }: Subject) {
  checkFlow.check(call, check, 'use')
  const decided = decidedPlanLines(call, check)
  const free = named.filter((line) => isInUse(line) || !decided.has(line.priced.planItemId))
  if (!free.length) refuse('该产品已确认使用其他供应商，请先取消')
  setStatus(call, { check, named: free }, PRICED_LINE.inUse)
}

export function takeOutOfUse(call: Call, subject: Subject) {
  // This ends the order forms that were begun from these lines.
  for (const { id } of subject.named) call.touched.add(id)
  setStatus(call, subject, PRICED_LINE.unused)
}
