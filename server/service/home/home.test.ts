import { expect, test } from 'vitest'
import { PEOPLE } from '../account/seed'
import type { Area } from '../core/area'
import { createDemo } from '../core/demo'
import { createDispatcher } from '../core/dispatch'
import { testService } from '../testing'
import { homeArea } from '.'

const sharing = (counters: Area['counters']): Area => ({ name: 'share', routes: [], counters })

const context = {
  ...(await testService()).context,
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
  expect(Object.keys(counts)).toHaveLength(24)
  expect(await trader.post('/steel/steel/getSysIndexInfo')).toEqual({
    purchaseTotalMoney: 0,
    salesTotalMoney: 0.8,
  })
})

test.each([
  ['without a company', as(PEOPLE.trader, 0)],
  ['who is not certified', as(PEOPLE.newcomer)],
])('a person %s gets zeros', async (_, person) => {
  expect(await person.post('/steel/steel/getIndexInfo')).toMatchObject({ DSPCount: 0 })
})
