/*
 * Checks the home page's figures and its lists of unfinished orders in two settings. The first two
 * tests call a dispatcher whose areas are `homeArea` and two stand-alone areas with fixed
 * counters, so that each expected sum is known. The last one calls the test service itself,
 * because it needs the lists that real orders bring about.
 */
import { expect, test } from 'vitest'
import { PURCHASE_ORDER } from '@common/purchase-order'
import { SALES_ORDER } from '@common/sales-order'
import { PEOPLE } from '../account/seed'
import type { Area } from '../core/area'
import { createDemo } from '../core/demo'
import { createDispatcher } from '../core/dispatch'
import { demoOrder } from '../purchase/demo'
import { demoSalesOrder } from '../sales-orders/demo'
import { testService } from '../testing'
import { homeArea } from '.'

/**
 * Has counters but no routes, so that it affects nothing but the sums.
 */
const sharing = (counters: Area['counters']): Area => ({ name: 'share', routes: [], counters })

const service = await testService()
const context = {
  ...service.context,
  areas: [
    homeArea,
    sharing(() => ({ DSPCount: 2, salesTotalMoney: 0.7 })),
    sharing(() => ({ DSPCount: 1, salesTotalMoney: 0.1, JSDCount: 4 })),
  ],
}
const { as } = createDemo(context, createDispatcher(context))

test('the shares of all areas are added up, and a figure that none supplies is 0', async () => {
  const trader = as(PEOPLE.trader)
  const counts = await trader.post('/steel/steel/getIndexInfo')
  expect(counts).toMatchObject({ DSPCount: 3, JSDCount: 4, HJCount: 0 })
  // The areas also supply `salesTotalMoney`, which must not slip into this reply: only the names
  // in `NO_COUNTS` are read from the shares.
  expect(Object.keys(counts)).toHaveLength(24)
  // Added as binary fractions, 0.7 and 0.1 give 0.7999999999999999, so this exact match needs the
  // decimal sum.
  expect(await trader.post('/steel/steel/getSysIndexInfo')).toMatchObject({
    purchaseTotalMoney: 0,
    salesTotalMoney: 0.8,
  })
})

test.each([
  ['without a company', as(PEOPLE.trader, 0)],
  ['who is not certified', as(PEOPLE.newcomer)],
])('a person %s gets zeros', async (_, person) => {
  // The two areas would give 3 here, so 0 shows that they were not asked.
  expect(await person.post('/steel/steel/getIndexInfo')).toMatchObject({ DSPCount: 0 })
})

test('unfinished orders are the newest of the own firm, without those that are sold', async () => {
  const { demo, trader, supplierTrader } = service
  const purchase = await demoOrder(demo, PURCHASE_ORDER.draft)
  // This one is made of a newer purchase, which it sells whole.
  const sale = await demoSalesOrder(demo, SALES_ORDER.approved)

  const own = await trader.post('/steel/steel/getSysIndexInfo')
  expect(own.remainPurchaseOrderList[0].id).toBe(purchase.id)
  expect(own.remainSalesOrderList[0].id).toBe(sale.id)
  const others = await supplierTrader.post('/steel/steel/getSysIndexInfo')
  expect(others.remainPurchaseOrderList).not.toContainEqual(own.remainPurchaseOrderList[0])
  expect(others.remainSalesOrderList).not.toContainEqual(own.remainSalesOrderList[0])
})
