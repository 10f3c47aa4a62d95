/*
 * Edit forms are opened and saved in a browser, and the stored records are compared before and
 * after. First a record is chosen for each form, then partners, named lists, the user's nickname
 * and the contract wording are changed through the API. That way a form which silently refreshes a
 * copied name shows up as a changed record. Snapshots are read straight from the SQLite file, so a
 * change to any record counts, not just to the one being edited.
 */
import { join } from 'node:path'
import type { Request } from '@playwright/test'
import Database from 'better-sqlite3'
import { OFFICE_FORM } from '@common/approval'
import type { Demo } from '@server/service/core/demo'
import { contractDefaults } from '@server/service/partners/records'
import { pageQueries, type PageName } from './support/page-queries'
import { expect, PEOPLE, test } from './support/road'

// Opening an edit form and saving it at once leaves the record as it was, whatever has happened to
// partners, addresses and names meanwhile. Office forms are left out: saving them submits them.

const COMPANY = '/system/tenant/company'
/** The lists whose names records copy, with the field that holds it. */
const NAMED = [
  ['/steel/steel/contractprojectconfig', 'projectName'],
  ['/steel/steel/contractaddressconfig', 'address'],
  ['/steel/steel/contractdateconfig', 'contractTime'],
  ['/steel/purchase/project', 'projectName'],
]

type Named = Record<string, unknown>
/**
 * Puts 新 before each given field, so 上海 becomes 新上海, and copies the rest. Lists inside the row are
 * not touched, which is why callers rename their entries separately.
 */
const renamed = (row: Named, ...fields: string[]) => ({
  ...row,
  ...Object.fromEntries(fields.map((field) => [field, `新${row[field]}`])),
})

/**
 * Changes everything that other records may have copied. It needs no exact new values: any
 * difference from the stored copies is enough to expose a form that fetches names afresh.
 */
async function renameAll(demo: Demo) {
  const { call, get, post, put } = demo.as(PEOPLE.trader)
  for (const role of ['supplierList', 'customerList', 'carrierList', 'providerList']) {
    // The whole partner is posted back, with its bank and contact lists, and only the renamed
    // fields differ.
    for (const partner of await get(`${COMPANY}/${role}`)) {
      await post(`${COMPANY}/editMallCompany`, {
        ...renamed(partner, 'entName', 'city', 'address', 'tel'),
        bankList: partner.bankList.map((it: Named) => renamed(it, 'tenantBankDeposit')),
        contactsList: partner.contactsList.map((it: Named) => renamed(it, 'name')),
      })
    }
  }
  // Each of these lists is read at `/list` and written entry by entry at the path itself.
  for (const [path, field] of NAMED) {
    for (const entry of await get(`${path}/list`)) await put(path, renamed(entry, field))
  }
  await put('/system/user/profile', { nickName: '新名字' })
  // The wording is changed in the store directly. The `!` relies on the firm having such a row.
  const wording = contractDefaults.first(call, { firm: call.firmId })!
  contractDefaults.update(call, wording, { contractContent: '<p>新条款</p>' })
}

/** The edit forms, each with the record that it opens. */
async function editForms(demo: Demo): Promise<[PageName, object | undefined][]> {
  const known = await pageQueries(demo)
  const { store, firmId } = demo.as(PEOPLE.trader).call
  // Returns the parsed body of the firm's record with the highest id. `kind` and the firm are
  // bound as parameters, but `condition` becomes part of the SQL text, so pass fixed fragments
  // only. When nothing matches, `JSON.parse` gets undefined and throws, which stops the test
  // before any form is opened.
  const newest = (kind: string, condition = 'TRUE') => {
    const found = `SELECT body FROM records WHERE kind = ? AND firm = ? AND ${condition}`
    return JSON.parse(store.sql(`${found} ORDER BY id DESC`).pluck().get(kind, firmId) as string)
  }
  const byId = (kind: string, condition?: string) => ({ id: newest(kind, condition).id })
  // Kept whole because its form needs two values from the same record, the plan's id and its own.
  const priceCheck = newest(
    'purchasepricing',
    "status = 0 AND json_extract(body, '$.isUpdate') = 0",
  )
  const ofOfficeForms = `json_extract(body, '$.taskFrom') = ${OFFICE_FORM}`

  // These pages take the query that `pageQueries` already knows for them. The pages listed after
  // them need a record in a particular state or differently named parameters.
  const opened: PageName[] = [
    'customer/customer-edit/customer-edit',
    'contract/contract-add/contract-edit',
    'contract/addprocure/edit-contract',
    'purchaseplan/purchaseplan-edit',
    'purchase/purchase-edit/purchase-edit',
    'purchase/return-detaill/refund-edit/refund-edit',
    'purchase/order/order-edit',
    'purchaseinvoice/purchaseinvoice-edit/purchaseinvoice-edit',
    'collect-pay/collect-edit/payapply-edit',
    'refund/refund-edit',
    'express/express-edit/edit-express',
    'express/express-vehicle-edit/express-vehicle-edit',
    'express/express-driver-edit/express-driver-edit',
    'sales/sales-edit/sales-edit',
    'salesbill/selesbill-edit',
    'salesstatement/statement-edit',
    'billing/billing-edit/billing-edit',
    'warehouseed/inindex/addInRecords',
    'warehouseed/outindex/addOutRecords',
  ]
  return [
    ...opened.map((name): [PageName, object | undefined] => [name, known[name]]),
    [
      'supplier/supplier-add/supplier-add',
      byId('partner', "json_extract(body, '$.relationType') = 1"),
    ],
    [
      'contract/contract-detail/agreementEdit',
      { ...byId('agreement', 'status = 1'), creatType: 1 },
    ],
    ['purchaseplan/project-add', { editId: newest('planProject').id }],
    ['purchaseplan/hejia', { planId: priceCheck.planId, editId: priceCheck.id }],
    ['express/orderneeds-edit/orderneeds-edit', byId('requirement', 'status < 8')],
    ['warehouseed/warehouse/add', byId('warehouse')],
    ['approval/add', byId('approvalTemplate', ofOfficeForms)],
  ]
}

/**
 * Tells a save from other traffic. Calls share one endpoint, so the real method and address are
 * read from the posted envelope. An address whose last part starts with `get`, such as
 * `/x/getCount`, is not a save, even when posted.
 */
function isSave(call: Request) {
  if (!call.url().endsWith('/cloud/ksn-request')) return false
  const { method, url } = call.postDataJSON()
  // The count of unread messages is posted too.
  return method !== 'get' && !/\/get\w+$/.test(url)
}

test('an edit form that is saved untouched changes nothing', async ({
  server,
  service,
  phoneOf,
}) => {
  // The records are picked before the renaming, so each form opens one that was stored with the
  // old names.
  const forms = await server.arrange(async (demo) => {
    const forms = await editForms(demo)
    await renameAll(demo)
    return forms
  })
  // A second connection to the database file of the server that holds the data, which is the one
  // behind `service` when there is one. It is read-only, so the comparison cannot alter what it
  // measures.
  const books = new Database(join((service?.behind ?? server).dataDir, 'kestrine.db'), {
    readonly: true,
  })
  // Maps each id to its kind and body as one string; `raw()` yields the pairs that the Map takes
  // as entries.
  const allRecords = () =>
    new Map(books.prepare('SELECT id, kind || body FROM records').raw().all() as [number, string][])

  const { page, screen } = await phoneOf(PEOPLE.trader)
  const save = screen.locator('.page-footer .van-button--primary:not(.van-button--plain)')
  for (const [name, query] of forms) {
    // A page without a known query gets an empty one, since `URLSearchParams` accepts undefined.
    await page.goto(`/pages/${name}?${new URLSearchParams(query as Record<string, string>)}`)
    await expect(save, name).toBeVisible()
    // Taken anew for each form once its save button is visible, so what earlier forms or the
    // opening itself wrote is not blamed on this save.
    const before = allRecords()
    // The wait must start before the tap; a quick request would otherwise be over before anyone
    // listens.
    const [call] = await Promise.all([page.waitForRequest(isSave), save.tap()])
    // By this the service refuses a save that would undo a colleague's. A real one knows nothing of it.
    const { seen } = call.postDataJSON()
    expect.soft(Object.keys(seen).length > 0, `${name} tells what it has seen`).toBe(!service)
    // Leaving the form's route is the sign that the save went through, so the second snapshot has
    // to wait for it.
    await expect(screen, `${name} is saved`).not.toHaveAttribute('data-route', `/pages/${name}`)
    const after = allRecords()
    // A new record counts as changed, because it has no earlier text. A deleted one is absent from
    // `after`, so the sizes are compared too.
    const changed = [...after].filter(([id, text]) => before.get(id) !== text)
    // Soft checks let the loop go on to the remaining forms, and the name in the compared object
    // tells which form failed.
    expect
      .soft({ name, changed, size: after.size })
      .toEqual({ name, changed: [], size: before.size })
  }
  books.close()
})
