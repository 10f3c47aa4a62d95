/*
 * Runs two company pickers against the test service, with just the feedback kit mocked. Each case
 * stores a company with a chosen number of accounts and contacts, opens the sheet through
 * `picksOf`, taps the company and then whatever is still asked, and compares what was emitted. The
 * last test covers the search field.
 */
import { flushPromises } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import { h } from 'vue'
import { toast } from '@/kit/feedback'
import { testService } from '../../../server/service/testing'
import { callAs, mountInPage } from '../../../tests/support/mount'
import CompanyPick from './CompanyPick.vue'
import CustomerPick from './CustomerPick.vue'

vi.mock('@/kit/feedback')

const { trader } = await testService()
const NAME = '嘉兴禾川钢材有限公司'
/**
 * Numbers end in the position: "甲银行" has 620000 and "乙银行" 620001, which tells the cases below
 * which account was taken.
 */
const BANKS = ['甲', '乙'].map((name, at) => ({
  tenantBankName: `${name}银行`,
  tenantBankDeposit: '南湖支行',
  tenantBankNum: `62000${at}`,
}))
const CONTACTS = ['沈一', '沈二'].map((name, at) => ({ name, tel: `1350000000${at}` }))

/** Taps the company and then `taps`; answers what the sheet has picked. */
async function picksOf(picker: typeof CustomerPick | typeof CompanyPick, taps: string[]) {
  callAs(trader)
  const picked = vi.fn()
  // The pickers emit under different names, so the listener has to fit the one that is mounted.
  const listener = picker === CustomerPick ? 'onCustomerPicked' : 'onCompanyPicked'
  const { tap } = await mountInPage(
    () => () => h(picker as typeof CustomerPick, { modelValue: true, [listener]: picked }),
  )
  // The list is loaded on opening; without this wait there would be no company to tap.
  await flushPromises()
  for (const text of [NAME, ...taps]) await tap(text)
  // The arguments of all calls in one list: empty if nothing was picked, and longer than expected
  // if the sheet answered twice.
  return picked.mock.calls.flat()
}

/**
 * Stores the company with the first `banks` accounts and the first `contacts` contacts; 0 leaves
 * that list empty.
 */
const addCustomer = (banks: number, contacts: number) =>
  trader.post('/system/tenant/company/insertCompany', {
    entName: NAME,
    qualificationNum: '91330400MA9KS00001',
    tel: '0573',
    relationType: 2,
    bankList: BANKS.slice(0, banks),
    contactsList: CONTACTS.slice(0, contacts),
  })

const addUnit = (contacts: number) =>
  trader.post('/steel/steel/company', {
    memberFullname: NAME,
    tel: '0573',
    contactsList: CONTACTS.slice(0, contacts),
  })

// The taps show what is asked: a single account or contact is taken without a question, and with
// two of both the account comes before the contact.
test.each([
  [1, 1, [], '620000', '沈一'],
  [1, 2, ['沈二'], '620000', '沈二'],
  [2, 1, ['乙银行'], '620001', '沈一'],
  [2, 2, ['乙银行', '沈二'], '620001', '沈二'],
])(
  'a customer with %i accounts and %i contacts takes the taps %j',
  async (banks, contacts, taps, bankNum, contactsName) => {
    const { id } = await addCustomer(banks, contacts)
    expect(await picksOf(CustomerPick, taps)).toMatchObject([
      { customerId: id, bankNum, contactsName },
    ])
  },
)

test.each([
  [1, [], CONTACTS[0]],
  [2, ['沈二'], CONTACTS[1]],
])('a linked unit with %i contacts takes the taps %j', async (contacts, taps, { name, tel }) => {
  const { id } = await addUnit(contacts)
  expect(await picksOf(CompanyPick, taps)).toMatchObject([
    { companyId: id, contactsName: name, contactsTel: tel },
  ])
})

// Each row holds a function, so that its company is stored when the test runs and not while the
// table is built. With two accounts and no contact, the message comes at the tap on the company,
// before an account is asked for.
test.each([
  ['供应商银行信息未完善', CustomerPick, () => addCustomer(0, 1)],
  ['供应商联系人未完善', CustomerPick, () => addCustomer(2, 0)],
  ['联系人未完善', CompanyPick, () => addUnit(0)],
])('nothing is picked where %s', async (reason, picker, add) => {
  await add()
  expect(await picksOf(picker, [])).toEqual([])
  expect(toast).toHaveBeenLastCalledWith(reason)
})

test('the customer picker searches while one types', async () => {
  await addCustomer(1, 1)
  callAs(trader)
  const { screen } = await mountInPage(() => () => h(CustomerPick, { modelValue: true }))
  await flushPromises()
  expect(screen.text()).toContain(NAME)
  // No button is tapped after this: typing alone must renew the list, and no company matches this
  // text.
  await screen.find('input').setValue('没有')
  await flushPromises()
  expect(screen.text()).not.toContain(NAME)
})
