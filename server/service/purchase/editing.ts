/*
 * Creates and edits purchase orders from a request. Both ways read the lines first, since payees
 * and addresses depend on them, and write the order before its lines. An edit costs the order its
 * contract and push only if it changed something.
 */
import { NOTHING_TO_SETTLE, PURCHASE_ORDER } from '@common/purchase-order'
import type { Call } from '../core/call'
import { checkSources } from '../goods-lines/sources'
import { ownCompany } from '../partners/views'
import { dropAgreement, NOT_AGREED } from './agreement'
import { orderDrafts, planProjectsOf } from './drafts'
import { readForm, readLines } from './forms'
import { checkRemovable, orderLines, orderTotals, withActuals, type OrderLine } from './lines'
import { INVOICE_STATUS, purchaseOrderFlow, purchaseOrders } from './records'

export function addPurchaseOrder(call: Call) {
  // Of the draft only the projects and `pricingId` are used here. The lines come from the body, as
  // the user may have altered them.
  const draft = call.input.uuid ? orderDrafts.take(call, call.input.uuid) : undefined
  const projects = draft ? planProjectsOf(draft) : []
  const lines = readLines(call, projects)
  checkSources(call, lines, '合同')
  // `NOT_AGREED` is spread last, so nothing read from the form can give a new order a contract or
  // a push.
  const order = purchaseOrders.create(call, {
    ...readForm(call, lines),
    ...orderTotals(lines),
    pricingId: draft?.pricingId,
    steelPurchasePlanProject: projects,
    contentContent: ownCompany(call, call.firmId).contractContent,
    status: PURCHASE_ORDER.draft,
    invoiceStatus: INVOICE_STATUS.notDue,
    offsetStatus: NOTHING_TO_SETTLE,
    retrieveStatus: NOTHING_TO_SETTLE,
    ...NOT_AGREED,
  })
  orderLines.save(call, order, lines)
  return { id: order.id }
}

/** The transport of a line that was published whole follows when the line is cut. */
const staysPublished = (before: OrderLine, { preWeight }: OrderLine) =>
  before.publishedWeight === before.preWeight && preWeight < before.preWeight
    ? { publishedWeight: preWeight }
    : {}

/** What has been delivered stays on an order that is changed, valued at the new prices. */
function keepDeliveries(stored: OrderLine[], lines: OrderLine[]) {
  stored.filter(({ id }) => !lines.some((line) => line.id === id)).forEach(checkRemovable)
  return lines.map((line) => {
    const before = stored.find(({ id }) => id === line.id)
    if (!before) return line
    // A line of 30 that was published whole and is cut to 20 gets a published weight of 20. If
    // only 10 were published, or the line grows to 40, `staysPublished` adds nothing.
    const kept = { ...line, ...staysPublished(before, line) }
    return before.actualWeight === undefined ? kept : withActuals(kept, before.actualWeight)
  })
}

export function editPurchaseOrder(call: Call) {
  const order = purchaseOrders.own(call, call.input.id)
  purchaseOrderFlow.check(call, order, 'edit')
  const lines = readLines(call, order.steelPurchasePlanProject)
  const isChanged = call.store.isChangedBy(() => {
    purchaseOrders.update(call, order, readForm(call, lines, order))
    orderLines.save(call, order, keepDeliveries(orderLines.of(call, order), lines))
  })
  // This stands outside the callback, so that its own writes do not count as a change. Saving the
  // form unaltered keeps the agreement.
  if (isChanged) dropAgreement(call, order)
  return { id: order.id }
}
