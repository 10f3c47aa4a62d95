import { mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { gunzipSync } from 'node:zlib'
import Database from 'better-sqlite3'
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest'
import { readSettings } from '../settings'
import { createService } from '.'
import { PEOPLE } from './account/seed'
import { Store } from './core/store'
import { STEPS } from './core/updates'
import { ORDER_PATH } from './purchase/records'
import { PURCHASE_INVOICE_PATH } from './purchase-invoices/records'

/** The demo business as version 1 wrote it. Invoice 3799 is older still, and names no supplier. */
const VERSION_1 = gunzipSync(readFileSync('tests/support/version-1.db.gz'))

let file: string
beforeEach(() => {
  const folder = mkdtempSync(join(tmpdir(), 'kestrine-'))
  onTestFinished(() => rmSync(folder, { recursive: true }))
  file = join(folder, 'kestrine.db')
  writeFileSync(file, VERSION_1)
  vi.spyOn(console, 'log').mockReturnValue()
})

/** What a database holds, read by a program that ends at once. */
function contentsOf(path = file) {
  const db = new Database(path)
  const version = db.pragma('user_version', { simple: true })
  const records = db.prepare('SELECT id, kind, body FROM records ORDER BY id').raw().all()
  db.close()
  return { version, records: records as [id: number, kind: string, body: string][] }
}

test('a database of version 1 opens with every record, list and sum, and a copy stays', async () => {
  const before = contentsOf()
  const service = await createService(readSettings(), file)
  onTestFinished(() => void service.close())
  expect(contentsOf(`${file}.v1`)).toEqual(before)
  const ids = contentsOf().records.map(([id]) => id)
  expect(ids.slice(0, before.records.length)).toEqual(before.records.map(([id]) => id))

  const trader = service.demo.as(PEOPLE.trader)
  const found = await trader.send('get', `${ORDER_PATH}/list?searchName=北辰`)
  expect(found.total).toBe(10)
  expect(await trader.post('/steel/steel/getIndexInfo')).toMatchObject({
    purchaseTotalCount: 30,
    DSKAmount: 321206.51,
  })
  expect(await trader.get(`${PURCHASE_INVOICE_PATH}/3799`)).toMatchObject({ supplierId: 1641 })
})

test('an update that fails leaves every record as it was', () => {
  const before = contentsOf()
  STEPS.push('DELETE FROM records', 'a slip')
  onTestFinished(() => void STEPS.splice(-2))
  expect(() => new Store(file)).toThrow('syntax error')
  expect(contentsOf()).toEqual(before)
})

const keepOpen = () => {
  const db = new Database(file)
  db.prepare('SELECT id FROM records').get()
  onTestFinished(() => void db.close())
  return db
}

test.each<[string, string, () => unknown]>([
  ['of a newer version', 'has version 999', () => keepOpen().pragma('user_version = 999')],
  ['that is none', 'not a database', () => writeFileSync(file, 'a shopping list'.repeat(100))],
  ['of an older version in use', 'another program', keepOpen],
])('a database %s is refused, and left as it is', (_, reason, make) => {
  make()
  const before = readFileSync(file)
  expect(() => new Store(file)).toThrow(reason)
  expect(readFileSync(file).equals(before)).toBe(true)
})

test('only the server updates: `npm run admin` leaves an older database as it is', () => {
  expect(() => new Store(file, { mayUpdate: false })).toThrow('Start the server')
  expect(readFileSync(file).equals(VERSION_1)).toBe(true)
})
