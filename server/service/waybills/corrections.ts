import { toNumber } from '@common/decimal'
import { pick } from '@common/loose'
import { unloadingAddress, type UnloadingSide } from '@common/requirement'
import type { Context } from '../core/call'
import { savedAlong } from '../core/saves'
import { orderLines, type OrderLine } from '../purchase/lines'
import type { PurchaseOrderRecord } from '../purchase/records'
import { goodsOf, orderedAt, siteOf } from '../transport/publishing'
import {
  completed,
  destinationOf,
  lastFollowed,
  noteFollowed,
  requirements,
  requirementsOf,
  type RequirementRecord,
} from '../transport/records'
import { isDelivered } from './delivery'
import { UNDER_WAY, waybills } from './records'

// What is corrected on an order after its delivery was published goes on to its requirements, and from
// there to the trucks.

/** A requirement calls its goods what the order does; nobody types their names there. */
const withGoods = (requirement: RequirementRecord, lines: OrderLine[]): RequirementRecord => ({
  ...requirement,
  itemList: requirement.itemList.map((item) => {
    const line = lines.find(({ id }) => id === item.externalCode)
    return line ? { ...item, ...goodsOf(line) } : item
  }),
})

/** It stays with its site while any of its goods go there, and moves once all go to one other. */
function projectOf({ projectId, itemList }: RequirementRecord, lines: OrderLine[]) {
  const carried = itemList.filter((item) => toNumber(item.publishWeight))
  const going = lines.filter((line) => carried.some((item) => item.externalCode === line.id))
  const [first] = going
  const hasMoved =
    // Without a project, it was published to one place for all.
    projectId &&
    first?.projectId &&
    going.every((line) => line.projectId === first.projectId && line.projectId !== projectId)
  return hasMoved ? first.projectId : projectId
}

const RECEIVER = ['publishReceiveCompany', 'consigneeName', 'consigneeTel'] as const

/** Province, city and district are picked from lists, so unlike streets they can be compared. */
const districtOf = (side: UnloadingSide) => unloadingAddress({ ...side, publishReceiveAddress: '' })

/** An order may name no more than a province. */
const liesWithin = (side: UnloadingSide, place: UnloadingSide) =>
  districtOf(side).startsWith(districtOf(place))

const isElsewhere = (one: UnloadingSide, other: UnloadingSide) =>
  !liesWithin(one, other) && !liesWithin(other, one)

/**
 * Goods that are still to come go where their order sends them by now, unless another address was typed
 * on their requirement. A receiver that was typed there stays too. At another site, nothing holds that
 * was typed for the old one. A site whose address moves to another district is another site, too.
 */
function withAddress(
  requirement: RequirementRecord,
  order: PurchaseOrderRecord,
  before: PurchaseOrderRecord,
  lines: OrderLine[],
): RequirementRecord {
  const projectId = projectOf(requirement, lines)
  const hasMoved = projectId !== requirement.projectId
  const noted = lastFollowed(requirement)
  const present = orderedAt(order, { projectId })
  const isNoted = !hasMoved && JSON.stringify(noted) === JSON.stringify(present)
  if (!present || isNoted) return requirement

  const former = noted ?? orderedAt(before, requirement)
  const isTyped = !former || unloadingAddress(former) !== unloadingAddress(requirement)
  // What was typed in a third district was not meant for the old site.
  const hasLeftDistrict = former && liesWithin(requirement, former) && isElsewhere(present, former)
  // Where an older version of the program has moved the goods, it may have been typed for the new site.
  const stays = isTyped && !hasLeftDistrict && !(hasMoved && noted)
  const kept = RECEIVER.filter(
    (name) => !hasMoved && !hasLeftDistrict && requirement[name] !== former?.[name],
  )
  const changed = stays
    ? requirement
    : { ...requirement, ...completed({ ...requirement, ...present, ...pick(requirement, kept) }) }
  return {
    ...changed,
    ...(hasMoved && siteOf(order, projectId)),
    ...noteFollowed(present, changed),
  }
}

export function keepRequirements(context: Context, order: PurchaseOrderRecord, before = order) {
  const lines = orderLines.of(context, order)
  const query = { purchaseOrderId: order.id, status: UNDER_WAY }
  const awaited = waybills.distinct(context, 'requireId', query)
  for (const requirement of requirementsOf(context, order)) {
    const named = withGoods(requirement, lines)
    const changed = isDelivered(requirement, awaited)
      ? named
      : withAddress(named, order, before, lines)
    // An update would read it once more, and an order may have hundreds.
    if (JSON.stringify(changed) === JSON.stringify(requirement)) continue
    const store = () => requirements.update(context, requirement, changed)
    // An open form would send the former destination back.
    if (destinationOf(changed) !== destinationOf(requirement))
      savedAlong(context, requirement.id, store)
    else store()
  }
}
