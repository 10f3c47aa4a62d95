/*
 * Checks what happens when a stored SQLite database of version 1 is opened by the present code.
 * Before each test a fresh copy of that database lands in its own temporary folder; a test may
 * then alter it with raw SQL, as an old installation might have left it. Opening it through
 * `createService` or `Store` runs the update, and the outcome is read through a demo trader's
 * requests or straight from the file. Raw connections used for altering are closed before the
 * service starts, since an older database in use is refused. The last tests cover openings that
 * must fail and change nothing.
 */
import { mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { dirname, join } from 'node:path'
import { gunzipSync } from 'node:zlib'
import Database from 'better-sqlite3'
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest'
import { copyDemoDatabase } from '../../tests/support/demo-database'
import { readSettings } from '../settings'
import { createService } from '.'
import { membersOf } from './account/people'
import { PEOPLE } from './account/seed'
import { BILL_PATH } from './bills/records'
import { CONTRACT_PATH } from './contracts/records'
import { PROJECTS } from './contracts/seed'
import { Store } from './core/store'
import { STEPS } from './core/updates'
import { CREDIT_PATH } from './credits/records'
import { INVOICE_APPLICATION_PATH, INVOICE_PATH } from './invoicing/records'
import { OFFSET_PATHS } from './offsets/records'
import { PAYABLE_PATH, PAYMENT_APPLICATION_PATH, PAYMENT_PATH } from './payments/records'
import { SITES } from './plans/seed'
import { ORDER_PATH } from './purchase/records'
import { PURCHASE_INVOICE_PATH } from './purchase-invoices/records'
import { RECEIPT_PATH } from './receivables/records'
import { REFUND_PATH } from './refunds/records'
import { RETURN_PATHS } from './returns/records'

/** The demo business as version 1 wrote it. Invoice 3799 is older still, and names no supplier. */
const VERSION_1 = gunzipSync(readFileSync('tests/support/version-1.db.gz'))

let file: string
beforeEach(() => {
  const folder = mkdtempSync(join(tmpdir(), 'kestrine-'))
  // Registered before the hooks of the test itself. These hooks run in reverse order, so the
  // service and its database are closed before their folder is removed.
  onTestFinished(() => rmSync(folder, { recursive: true }))
  file = join(folder, 'kestrine.db')
  writeFileSync(file, VERSION_1)
  vi.spyOn(console, 'log').mockReturnValue()
})

/** What a database holds, read by a program that ends at once. */
function contentsOf(path = file) {
  // Reads the file through a connection of its own, so it shows what is really stored. `raw()`
  // gives each row as an array, and `body` stays JSON text, so even a change in the order of its
  // keys would count as a difference.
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
  // The copy must match in its version number too, as `contentsOf` includes `user_version`.
  expect(contentsOf(`${file}.v1`)).toEqual(before)
  const ids = contentsOf().records.map(([id]) => id)
  // The update may add records, but none may vanish or be renumbered. Ids are sorted, so the old
  // ones must still come first, and additions can only have higher ids.
  expect(ids.slice(0, before.records.length)).toEqual(before.records.map(([id]) => id))

  const trader = service.demo.as(PEOPLE.trader)
  const found = await trader.send('get', `${ORDER_PATH}/list?searchName=北辰`)
  expect(found.total).toBe(10)
  expect(await trader.post('/steel/steel/getIndexInfo')).toMatchObject({
    purchaseTotalCount: 30,
    DSKAmount: 321206.51,
  })
  // The old record had no supplier, so the update must have found one for it.
  expect(await trader.get(`${PURCHASE_INVOICE_PATH}/3799`)).toMatchObject({ supplierId: 1641 })
})

test('of version 1, refunds stand among the receipts, and what lost its last line is in no list', async () => {
  const db = new Database(file)
  const refund = {
    id: 100_000,
    firmId: 1319,
    sysUserId: 1323,
    receivableId: 3982,
    totalPrice: 1500,
    payEndTime: '2026-12-23',
    payType: 1,
    payReason: '多付',
    enclosure: '/a.png',
    customerBankId: 1,
    customerName: '浦筑',
    customerBankNum: '62',
    createTime: '2026-12-23 16:00:00',
  }
  // The values follow the table's column order: id, kind, firm, other_firm, status, handler, time,
  // search, body. Firm 1319 and handler 1323 therefore repeat `firmId` and `sysUserId` of the
  // body.
  db.prepare(`INSERT INTO records VALUES (?, 'salesRefund', 1319, NULL, NULL, 1323, ?, '', ?)`).run(
    refund.id,
    refund.createTime,
    JSON.stringify(refund),
  )
  // Any bill will do. Its lines are found by the bill's id in their JSON; with them deleted, the
  // bill remains as a record with nothing in it.
  const billId = db.prepare(`SELECT id FROM records WHERE kind = 'salesBill'`).pluck().get()
  db.prepare(`DELETE FROM records WHERE kind = 'goodsitem' AND body ->> 'bissinessId' = ?`).run(
    billId,
  )
  db.close()

  const service = await createService(readSettings(), file)
  onTestFinished(() => void service.close())
  const trader = service.demo.as(PEOPLE.trader)
  // The refund of 1500 must come back as a receipt of -1500. The short name it was stored with
  // moves to `receiveName`, while `customerName` now holds the company's full name.
  const linked = await trader.get(`${RECEIPT_PATH}/listLink`, { receivableId: 3982 })
  expect(linked).toMatchObject([
    {
      id: refund.id,
      receivePrice: -1500,
      customerName: '上海浦筑建设工程有限公司',
      receiveName: '浦筑',
    },
    { receivePrice: 41580.11 },
  ])
  const bills = await trader.get<{ id: number }[]>(`${BILL_PATH}/list`)
  // Without this, an empty list would pass the next check as well.
  expect(bills.length).toBeGreaterThan(5)
  expect(bills.map(({ id }) => id)).not.toContain(billId)
  await trader.del(`${RECEIPT_PATH}/dell/${refund.id}`)
})

test('of version 1, an invoice that was taken off by hand is not taken off twice, but others are', async () => {
  const db = new Database(file)
  // `cancelled` is the id of a copy of invoice `kept`, made below with an amount of 10000. The id
  // is written both to the column and into the body, because a record holds it twice.
  const [applyId, kept, cancelled] = [4155, 4168, 100_000]
  db.prepare(
    `INSERT INTO records SELECT ?, kind, firm, other_firm, status, handler, time, search,
       json_set(body, '$.id', ?, '$.totalAmount', 10000) FROM records WHERE id = ?`,
  ).run(cancelled, cancelled, kept)
  db.prepare(
    `UPDATE records SET body = json_set(body, '$.correction', -10000, '$.invoicesPrice', 34331.27)
     WHERE id = ?`,
  ).run(applyId)
  db.close()

  const service = await createService(readSettings(), file)
  onTestFinished(() => void service.close())
  const trader = service.demo.as(PEOPLE.trader)
  // The hand-made correction of -10000 stands for the copied invoice. First 20000 + 10000 - 10000
  // gives 20000. Then the copy itself is set to 0, and the application must still say 20000; were
  // the correction counted on top, it would say 10000.
  for (const [id, totalAmount] of [
    [kept, 20_000],
    [cancelled, 0],
  ]) {
    await trader.put(INVOICE_PATH, { id, totalAmount })
    const application = await trader.get(`${INVOICE_APPLICATION_PATH}/${applyId}`)
    expect(application.invoiceAlreadyAmount).toBe(20_000)
  }
})

test('of version 1, whoever has a company without being its member becomes one', async () => {
  const db = new Database(file)
  const [membership, firmId, userId] = db
    .prepare(
      `SELECT id, body ->> 'firmId', body ->> 'userId' FROM records WHERE kind = 'membership'`,
    )
    .raw()
    .get() as number[]
  // Only the membership goes; the company and the person stay, which is the state that the update
  // has to mend.
  db.prepare('DELETE FROM records WHERE id = ?').run(membership)
  db.close()

  const { context, close } = await createService(readSettings(), file)
  onTestFinished(() => void close())
  // Exactly one: the person must be neither missing nor entered twice.
  expect(membersOf(context, firmId).filter(({ id }) => id === userId)).toHaveLength(1)
  const ids = context.store.sql('SELECT max(id) FROM records').pluck().get()
  // Records added by the update use up ids, so the counter must go on after the highest one, or
  // the next new record would collide with it.
  expect(context.store.nextId()).toBeGreaterThan(ids as number)
})

test('of version 1, what is saved as it was has not changed', async () => {
  const service = await createService(readSettings(), file)
  onTestFinished(() => void service.close())
  const trader = service.demo.as(PEOPLE.trader)
  const contract = await trader.get(`${CONTRACT_PATH}/1737`)
  const order = await trader.get(`${ORDER_PATH}/2093`)

  // Taken after the service has opened the file, so that changes made by the update don't count,
  // only those made by the two saves.
  const before = contentsOf()
  await trader.put(CONTRACT_PATH, contract)
  await trader.post(`${ORDER_PATH}/purchaseOrderEdit`, order)
  expect(contentsOf()).toEqual(before)
})

const PURCHASES = [
  ...[ORDER_PATH, CREDIT_PATH, PAYMENT_APPLICATION_PATH, PAYABLE_PATH, PAYMENT_PATH],
  ...[PURCHASE_INVOICE_PATH, RETURN_PATHS.record, OFFSET_PATHS.record, REFUND_PATH],
]

test.each([
  ['of version 1', () => {}],
  ['of this version', () => copyDemoDatabase(dirname(file))],
])('%s, orders and what follows from them are found by their projects', async (_, make) => {
  // Runs before the service starts, because the database has to be in place when it is opened.
  make()
  const service = await createService(readSettings(), file)
  onTestFinished(() => void service.close())
  const trader = service.demo.as(PEOPLE.trader)
  const countIn = async (path: string, searchName: string) =>
    (await trader.get<unknown[]>(`${path}/list`, { searchName })).length

  // The school must be found in each list and the bridge in none, so a search that ignored its
  // text would fail. The path is passed as the message, to tell which list went wrong.
  for (const path of PURCHASES) {
    expect(await countIn(path, PROJECTS.school), path).toBeGreaterThan(0)
    expect(await countIn(path, PROJECTS.bridge), path).toBe(0)
  }
  // One order was made from a plan.
  expect(await countIn(ORDER_PATH, SITES.homes)).toBe(1)
  expect(await countIn(CREDIT_PATH, SITES.homes)).toBe(2)
})

test('an update that fails leaves every record as it was', () => {
  const before = contentsOf()
  // The first step is valid and would empty the table; the second is no SQL. The records survive
  // only if the steps succeed or fail together. `STEPS` is shared by the whole module, so both are
  // taken off again afterwards.
  STEPS.push('DELETE FROM records', 'a slip')
  onTestFinished(() => void STEPS.splice(-2))
  expect(() => new Store(file)).toThrow('syntax error')
  expect(contentsOf()).toEqual(before)
})

/**
 * SQLite touches a file only when it is first needed, hence the read. The connection stays open
 * until the test ends, so the database counts as in use meanwhile.
 */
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
  // Read after `make`, so its own changes are part of the expected state. Bytes are compared
  // because one of the files is no database and could not be queried.
  const before = readFileSync(file)
  expect(() => new Store(file)).toThrow(reason)
  expect(readFileSync(file).equals(before)).toBe(true)
})

test('only the server updates: `npm run admin` leaves an older database as it is', () => {
  expect(() => new Store(file, { mayUpdate: false })).toThrow('Start the server')
  expect(readFileSync(file).equals(VERSION_1)).toBe(true)
})
