/*
 * Tests the partner picker with its cloud calls led into the test service, so that lists and
 * details are real replies. `openPicker` mounts it for one role and answers helpers that search,
 * tap and read the picks. The tests go from a pick by one tap, through choices in turn and
 * partners that lack something, to a reply that comes too late.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { expect, onTestFinished, test, vi } from 'vitest'
import type { CallRecord } from '@common/protocol'
import { callCloudOnce } from '@/kit/cloud'
import { toast } from '@/kit/feedback'
import { PAGE_CONTEXT } from '@/kit/page'
import { demoPartner } from '../../../server/service/partners/demo'
import { PARTNERS } from '../../../server/service/partners/seed'
import { testService } from '../../../server/service/testing'
import CustomersListdata from './CustomersListdata.vue'
import type { RoleName } from './roles'

vi.mock('@/kit/cloud')
vi.mock('@/kit/feedback')

const { trader } = await testService()
/**
 * Stands in for the cloud call: the first argument is ignored, and a record without a method is
 * sent as a get.
 */
const answer = (_: string, record: object) => {
  const { method = 'get', url, data } = record as CallRecord
  return trader.send(method, url, data)
}
vi.mocked(callCloudOnce).mockImplementation(answer)

/** The open picker, over the real service. */
async function openPicker(listType: RoleName) {
  // The picker is mounted without a page around it, so the context that a page would provide is
  // given here.
  const page = { page: { sheets: new Set() }, regions: {} }
  const picker = mount(CustomersListdata, {
    props: { modelValue: true, listType },
    global: { provide: { [PAGE_CONTEXT as symbol]: page } },
  })
  onTestFinished(() => picker.unmount())
  await flushPromises()

  return {
    // `emitted` has no entry before the first event, hence the fallback to an empty list.
    picks: () => picker.emitted('customerPicked')?.flat() ?? [],
    async search(text: string) {
      await picker.find('input').setValue(text)
      // Typing alone isn't relied on here: the search button is tapped too. `this` requires
      // calling it as `picker.search(…)`.
      await this.tap('搜索')
    },
    async tap(text: string) {
      // Takes the first button that contains the text, so part of a label, such as an account
      // number, is enough. If there is none, the next line throws and the test fails.
      const button = picker.findAll('button').find((button) => button.text().includes(text))
      await button!.trigger('click')
      await flushPromises()
    },
  }
}

test('a partner with one account and one contact is picked by one tap', async () => {
  const { id, bankList, contactsList } = demoPartner(trader, PARTNERS.carrier)
  const picker = await openPicker('sysCarrier')
  await picker.tap(PARTNERS.carrier)

  expect(picker.picks()).toMatchObject([
    { sellerId: id, sellerBankId: bankList[0].id, sellerContactId: contactsList[0].id },
  ])
})

test('otherwise account and contact are chosen in turn, with a way back', async () => {
  const { entName, bankList, contactsList } = demoPartner(trader, PARTNERS.customerWithChoices)
  const picker = await openPicker('customer')
  await picker.tap(entName)
  await picker.tap(bankList[0].tenantBankNum)
  // Going back must let the second account replace the first one tapped.
  await picker.tap('上一步')
  await picker.tap(bankList[1].tenantBankNum)
  // An account alone is no pick: nothing is emitted until the contact is chosen as well.
  expect(picker.picks()).toEqual([])
  await picker.tap(contactsList[1].tel)

  expect(picker.picks()).toMatchObject([
    { entName, bankNum: bankList[1].tenantBankNum, contactsName: contactsList[1].name },
  ])
})

test.each([
  [PARTNERS.supplierWithoutAccount, '银行信息未完善'],
  [PARTNERS.supplierWithoutContact, '联系人信息未完善'],
])('%s is found by search, but not picked', async (name, reason) => {
  const picker = await openPicker('supplier')
  // Four characters of the name suffice for the search, while the tap looks for the whole name.
  await picker.search(name.slice(0, 4))
  await picker.tap(name)

  expect(toast).toHaveBeenLastCalledWith(reason)
  expect(picker.picks()).toEqual([])
})

test('the late reply to an earlier tap is dropped', async () => {
  const picker = await openPicker('supplier')
  // Does nothing until the first tap's call sets it. That call alone is held back; later ones are
  // answered by `answer` again.
  let arrive = () => {}
  vi.mocked(callCloudOnce).mockImplementationOnce(
    (name, record) => new Promise((resolve) => (arrive = () => resolve(answer(name, record)))),
  )
  await picker.tap(PARTNERS.supplier)
  await picker.tap(PARTNERS.supplierWithChoices)
  // The first partner's reply comes after the second was tapped. Were it still used, it could
  // bring a pick of a partner the user has left.
  arrive()
  await flushPromises()

  expect(picker.picks()).toEqual([])
})
