/*
 * Checks three limits: on what a list reads, what one call reads and what one person stores in a
 * day. The tests share one service and its two people. The last test uses up the trader's
 * allowance for the day, so it has to stay last.
 */
import { expect, test } from 'vitest'
import { WORK_ORDER_ITEM, WORK_ORDER_PROBLEM } from '@common/work-order'
import { testService } from '../testing'
import { history } from '../work-orders/records'

const { trader, manager } = await testService()

const PATH = '/steel/steel/workorder'
const content = '钢'.repeat(100_000)
const order = { title: '磅差', orderLever: 1, accepStatus: WORK_ORDER_PROBLEM.open, content }

test('a list of long texts reads some megabytes, unless its page asks for more rows', async () => {
  for (let count = 0; count < 20; count++) await trader.post(PATH, order)
  const [unasked, asked] = [{}, { pageSize: 100 }].map((query) =>
    trader.send('get', `${PATH}/list`, query),
  )
  const { rows, total } = await asked
  expect(rows).toHaveLength(total)
  expect(rows[0].content).toBeUndefined()
  expect(await trader.get(`${PATH}/${rows[0].id}`)).toMatchObject({ content })
  // Each 钢 takes three bytes in UTF-8, so a text has 300,000 and these 13 rows 3.9 MB; total still
  // counts the rows left out.
  expect(await unasked).toMatchObject({ rows: rows.slice(0, 13), total })
})

test('a call that would read far more than any page shows is refused', async () => {
  const { id } = await trader.post(PATH, order)
  const reply = { orderId: id, itemType: WORK_ORDER_ITEM.reply, content: 'x'.repeat(10_000_000) }
  // Together 30 million characters hang on one order, so the huge page size below would read them
  // all.
  for (let count = 0; count < 3; count++) history.create(trader.call, reply)
  const read = trader.get('/steel/steel/workorderitem/list', { orderId: id, pageSize: 999_999 })
  await expect(read).rejects.toThrow('数据过多')
})

test('what one person stores in a day has an end, and others go on', async () => {
  const storeAll = async () => {
    for (let count = 0; count < 100; count++) await trader.post(PATH, order)
  }
  await expect(storeAll()).rejects.toThrow('今天保存的内容过多')
  await manager.post(PATH, order)
})
