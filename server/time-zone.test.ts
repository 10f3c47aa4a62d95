/*
 * Starts a server for each zone and compares the date of a new record with the clock.
 */
import { expect, onTestFinished, test } from 'vitest'
import { TestServer } from '../tests/support/server'
import { PEOPLE } from './service/account/seed'
import { HOUR } from './service/core/time'
import { WAREHOUSE_PATH } from './service/warehouse/records'

test.each([
  ['', 8],
  ['UTC', 0],
  ['America/Lima', -5],
])('on a machine in UTC with TZ="%s", records are dated %i hours after it', async (TZ, hours) => {
  const server = new TestServer({ TZ })
  onTestFinished(() => server.dispose())
  const token = await (await server.start()).tokenOf(PEOPLE.trader)
  await server.call('post', WAREHOUSE_PATH, { name: '新库' }, token)
  const { rows } = await server.call('get', `${WAREHOUSE_PATH}/list`, {}, token)
  expect(rows[0].name).toBe('新库')
  // The added `Z` reads local time as if it were UTC, so the difference is the zone's offset, give
  // or take three minutes.
  expect((Date.parse(`${rows[0].createTime}Z`) - Date.now()) / HOUR).toBeCloseTo(hours, 1)
})
