/*
 * Checks the contact list through its route: order, paging, total, and that another firm sees none
 * of it.
 */
import { expect, test } from 'vitest'
import { testService } from '../testing'

const { trader, supplierTrader } = await testService()

test('the contacts of a firm’s own units are listed page by page, the newest unit’s first', async () => {
  const contactsList = ['甲', '乙', '丙'].map((name) => ({ name, tel: '13600000000' }))
  await trader.post('/steel/steel/company', { memberFullname: '新单位', tel: '1', contactsList })
  const url = '/steel/steel/company/contactsList?pageSize=2&pageNum=2'
  // Three contacts added here and three seeded make 6; page 2 spans the new unit's last and the
  // next unit's only one.
  expect(await trader.send('get', url)).toMatchObject({
    total: 6,
    rows: [{ name: '丙', companyName: '新单位' }, { name: '顾明' }],
  })
  expect(await supplierTrader.get(url)).toEqual([])
})
