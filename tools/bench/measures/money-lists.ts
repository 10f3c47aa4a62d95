/*
 * Fills one firm with 100,000 copies each of a demo order, credit and payable, then times a page
 * of ten from each list, plain and filtered. The queries go straight to the service's dispatcher,
 * on a database made for this measure, and start once all copies are in.
 */
import { join } from 'node:path'
import { CREDIT, CREDIT_TYPE } from '@common/credit'
import { PAYABLE } from '@common/payment'
import { PURCHASE_ORDER } from '@common/purchase-order'
import { createService } from '@server/service'
import { PEOPLE } from '@server/service/account/seed'
import { startSession } from '@server/service/account/sessions'
import type { Context } from '@server/service/core/call'
import type { Kind } from '@server/service/core/kind'
import { CREDIT_PATH, credits } from '@server/service/credits/records'
import { PAYABLE_PATH, payables } from '@server/service/payments/records'
import { ORDER_PATH, purchaseOrders } from '@server/service/purchase/records'
import { readSettings } from '@server/settings'
import { median, millisecondsOf, type Figure, type Measure } from '../measure'

const RECORDS = 100_000
const SEARCH = 'searchName=第77钢铁'

/**
 * The plain addresses end in `?` so that `&pageSize=10` can be appended to every entry alike.
 */
const PAGES = {
  'orders, first page': `${ORDER_PATH}/list?`,
  'credits, first page': `${CREDIT_PATH}/list?`,
  'payables, first page': `${PAYABLE_PATH}/list?`,
  'orders, by status': `${ORDER_PATH}/list?status=${PURCHASE_ORDER.awaitsDelivery}`,
  'credits, by status': `${CREDIT_PATH}/list?status=${CREDIT.onAccount}`,
  'payables, by status': `${PAYABLE_PATH}/list?status=${PAYABLE.unpaid}`,
  'orders, by search': `${ORDER_PATH}/list?${SEARCH}`,
  'credits, by search': `${CREDIT_PATH}/list?${SEARCH}`,
  'payables, by search': `${PAYABLE_PATH}/list?${SEARCH}`,
  'credits, by type': `${CREDIT_PATH}/list?type=${CREDIT_TYPE.carrier}`,
  'credits, by type and status': `${CREDIT_PATH}/list?type=${CREDIT_TYPE.carrier}&status=${CREDIT.onAccount}`,
  'credits, by type and search': `${CREDIT_PATH}/list?type=${CREDIT_TYPE.carrier}&${SEARCH}`,
}

/** Copies of a demo record, of which one in ten is still under way. Nothing follows from them. */
function fill(context: Context, firm: number) {
  function copy<Fields extends object>(
    kind: Kind<Fields>,
    changes: (name: string, isOpen: boolean, at: number) => Partial<Fields>,
  ) {
    // The firm must already hold a record of this kind, or there is no model to copy.
    const model = kind.first(context, { firm } as never)!
    for (let at = 0; at < RECORDS; at++) {
      // Copy 570 is named after number 70 and is open. Those named after 77 are copies 77, 577 and
      // so on, which all end in 7, so the search finds only copies that are no longer open.
      const own = changes(`唐山第${at % 500}钢铁有限公司`, at % 10 === 0, at)
      // The emptied `areas` leave no area that an insert could reach through its context. The
      // copy's own fields come last, to win over the model's.
      kind.insert({ ...context, areas: [] }, { ...model, ...own })
    }
  }
  copy(purchaseOrders, (sellerFullName, isOpen) => ({
    sellerFullName,
    status: isOpen ? PURCHASE_ORDER.awaitsDelivery : PURCHASE_ORDER.sold,
  }))
  // The type changes in threes and the status in tens, so the two mix: copies 0, 30 and 60 are
  // open and of the first type, one in thirty of all.
  copy(credits, (supplierName, isOpen, at) => ({
    supplierName,
    purchaseOrderId: at,
    type: Object.values(CREDIT_TYPE)[at % 3],
    status: isOpen ? CREDIT.onAccount : CREDIT.settled,
  }))
  // The balance has to agree with the status: 1000 while unpaid, 0 once closed.
  copy(payables, (supplierName, isOpen, at) => ({
    supplierName,
    payapplyId: at,
    status: isOpen ? PAYABLE.unpaid : PAYABLE.closed,
    balancePrice: isOpen ? 1000 : 0,
  }))
}

/** The service's own time for a page of the money lists, beside that of the order list. */
export default (async ({ server }) => {
  const file = join(server.dataDir, 'large.db')
  const { context, demo, dispatch, close } = await createService(readSettings(), file)
  const { user, firmId } = demo.as(PEOPLE.trader).call
  context.store.transaction(() => fill(context, firmId))
  const header = { Authorization: `Bearer ${startSession(context, user.id, firmId)}` }

  const figures: Figure[] = []
  for (const [name, url] of Object.entries(PAGES)) {
    async function ask() {
      const reply = (await dispatch({ url: `${url}&pageSize=10`, header })) as { rows?: unknown[] }
      // The check runs within each timed call, so an error reply or a short page ends the measure.
      if (reply.rows?.length !== 10) throw new Error(`No page of ${name}`)
    }
    const value = await median(21, () => millisecondsOf(ask))
    figures.push({ name: `100,000 ${name}`, value, unit: 'ms' })
  }
  close()
  return figures
}) satisfies Measure
