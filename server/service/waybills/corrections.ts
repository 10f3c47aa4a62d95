import { toNumber } from '@common/decimal'
import { pick } from '@common/loose'
import { REQUIREMENT, unloadingAddress } from '@common/requirement'
import type { Context } from '../core/call'
import { savedAlong } from '../core/saves'
import { orderLines, type OrderLine } from '../purchase/lines'
import type { PurchaseOrderRecord } from '../purchase/records'
import { goodsOf, orderedAt, siteOf } from '../transport/publishing'
import {
  completed,
  lastFollowed,
  noteFollowed,
  requirements,
  requirementsOf,
  type RequirementRecord,
} from '../transport/records'
import { UNDER_WAY, waybills } from './records'

// What is corrected on an order after its delivery was published goes on to its requirements, and from
// there to the trucks.

/** A requirement calls its goods what the order does; nobody types their names there. */
function keepGoods(context: Context, requirement: RequirementRecord, lines: OrderLine[]) {
  const itemList = requirement.itemList.map((item) => {
    const line = lines.find(({ id }) => id === item.externalCode)
    return line ? { ...item, ...goodsOf(line) } : item
  })
  return requirements.update(context, requirement, { itemList })
}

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

/** All that it was to bring has come, and no truck will follow. */
const isDelivered = (context: Context, { id, status, purchaseOrderId }: RequirementRecord) =>
  status === REQUIREMENT.finished &&
  !waybills.count(context, { purchaseOrderId, requireId: id, status: UNDER_WAY })

const RECEIVER = ['publishReceiveCompany', 'consigneeName', 'consigneeTel'] as const

/**
 * Goods that are still to come go where their order sends them by now, unless another address was typed
 * on their requirement. A receiver that was typed there stays too. At another site, nothing holds that
 * was typed for the old one.
 */
function keepAddress(
  context: Context,
  requirement: RequirementRecord,
  order: PurchaseOrderRecord,
  before: PurchaseOrderRecord,
  lines: OrderLine[],
) {
  const projectId = projectOf(requirement, lines)
  const hasMoved = projectId !== requirement.projectId
  const present = orderedAt(order, { projectId })
  const noted = lastFollowed(requirement)
  const isNoted = !hasMoved && JSON.stringify(noted) === JSON.stringify(present)
  if (!present || isNoted || isDelivered(context, requirement)) return

  const former = noted ?? orderedAt(before, requirement)
  const isTyped = !former || unloadingAddress(former) !== unloadingAddress(requirement)
  const kept = RECEIVER.filter((name) => !hasMoved && requirement[name] !== former?.[name])
  const changed =
    isTyped && !(hasMoved && noted)
      ? requirement
      : completed({ ...requirement, ...present, ...pick(requirement, kept) })
  savedAlong(context, requirement.id, () => requirements.update(context, requirement, changed))
  requirements.update(context, requirement, {
    ...(hasMoved && siteOf(order, projectId)),
    ...noteFollowed(present, changed),
  })
}

export function keepRequirements(context: Context, order: PurchaseOrderRecord, before = order) {
  const lines = orderLines.of(context, order)
  for (const stored of requirementsOf(context, order)) {
    const requirement = keepGoods(context, stored, lines)
    keepAddress(context, requirement, order, before, lines)
  }
}
