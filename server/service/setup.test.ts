/*
 * Tests what starting the service does to a new, a used and a demo-free database file, and what
 * the start message then says about logins. Each test works in a temporary folder of its own,
 * mostly on a copy of the demo database. Starting twice on one file stands for a restart, and
 * settings may differ between the two starts.
 */
import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterEach, beforeEach, expect, onTestFinished, test, vi } from 'vitest'
import { timestamp } from '@common/days'
import { copyDemoDatabase } from '../../tests/support/demo-database'
import { readSettings } from '../settings'
import { createService } from '.'
import { describeDemoLogins } from './account/demo-logins'
import { firms, userByPhone, users } from './account/people'
import { PEOPLE } from './account/seed'
import { areas } from './areas'
import { mills, skus } from './catalogue/records'
import type { Stamps } from './core/kind'
import { Store } from './core/store'
import { DAY, timeAgo } from './core/time'

let folder: string
beforeEach(() => void (folder = mkdtempSync(join(tmpdir(), 'kestrine-'))))
afterEach(() => rmSync(folder, { recursive: true }))

async function start(file: string, env = {}) {
  const service = await createService(readSettings(env), file)
  // Closing waits for the end of the test, so after a second start on the same file the first
  // context is still open.
  onTestFinished(service.close)
  return service.context
}

test('a used database keeps its catalogue without what was removed, and gets no demo business', async () => {
  const file = copyDemoDatabase(folder)
  const used = await start(file)
  mills.remove(used, mills.first(used, {})!)
  skus.remove(used, skus.first(used, {})!)
  // Counted after the removals, so a restart that put the removed mill or product back would
  // change the numbers.
  const sizes = [mills.count(used), skus.count(used)]

  const seed = vi.fn()
  // The list of areas is shared by the tests in this module, so the extra area is taken off again
  // when the test ends.
  areas.push({ name: 'new', routes: [], seed })
  onTestFinished(() => void areas.pop())
  const context = await start(file)
  expect(seed).not.toHaveBeenCalled()
  expect([mills.count(context), skus.count(context)]).toEqual(sizes)
})

test('a database made with DEMO=off has the catalogue and no firm, at later starts too', async () => {
  const file = join(folder, 'plain.db')
  await start(file, { DEMO: 'off' })
  // This start has the default settings. The firms must still be absent, because the first start
  // already marked the database as set up.
  const context = await start(file)
  expect(skus.count(context)).toBeGreaterThan(0)
  expect([firms.count(context), users.count(context)]).toEqual([0, 0])
  expect(await describeDemoLogins(context)).toContain('no demo logins')
})

test('whatever keeps the server from its database is told with the name of the file', async () => {
  expect(() => new Store(folder)).toThrow(`${folder} cannot be used`)
  const file = copyDemoDatabase(folder)
  const { store } = await start(file)
  // SQLite does not lower this limit below the current size, so the file keeps its pages but
  // cannot grow. The megabyte inserted next therefore fails as a full disk would.
  store.sql('PRAGMA max_page_count = 1').get()
  const fill = async () => {
    store.sql("INSERT INTO replies VALUES ('', 0, zeroblob(1000000))").run()
  }
  await expect(store.batch(fill)).rejects.toThrow(
    `${file} cannot be used: database or disk is full`,
  )
})

test('the start message names the logins and the password that really work', async () => {
  const file = copyDemoDatabase(folder)
  const context = await start(file)
  // With the manager's number changed, the message can pass only if it reads the stored users and
  // not the seed's constants.
  users.update(context, userByPhone(context, PEOPLE.manager)!, { phonenumber: '13600000009' })
  expect(await describeDemoLogins(context)).toContain('password kestrine-demo')
  expect(await describeDemoLogins(context)).not.toContain(PEOPLE.manager)

  // The demo users are already in the file, so turning the demo off and changing the password must
  // still produce a warning about the old ones.
  const later = await start(file, { DEMO: 'off', DEMO_PASSWORD: 'another' })
  expect(await describeDemoLogins(later)).toMatch(/earlier passwords.*still log in/s)
})

test('the demo business runs over weeks, in its order, and ends before now', async () => {
  const { store } = await start(copyDemoDatabase(folder))
  const bodies = store
    .sql('SELECT body FROM records WHERE firm IS NOT NULL ORDER BY id')
    .pluck()
    .all()
  const records: Stamps[] = bodies.map((body) => JSON.parse(body as string))
  const times = records.map((record) => record.createTime)
  // Records come in id order, so equality with a sorted copy shows that creation times never go
  // backwards. The copy matters because sort() changes its array.
  expect(times).toEqual([...times].sort())
  expect(times[0] < timeAgo(28 * DAY) && times.at(-1)! > timeAgo(4 * DAY)).toBe(true)
  const now = timestamp()
  // Comparing the offending records with an empty list makes a failure print them.
  expect(
    records.filter(({ createTime, updateTime }) => updateTime < createTime || updateTime > now),
  ).toEqual([])
})
