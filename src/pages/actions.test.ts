import { flushPromises } from '@vue/test-utils'
import { createPinia, setActivePinia } from 'pinia'
import { expect, test, vi } from 'vitest'
import { h, type Component } from 'vue'
import { CONTRACT_TYPE } from '@common/contract'
import { CREDIT } from '@common/credit'
import { INVOICING } from '@common/invoicing'
import { PAYABLE } from '@common/payment'
import { PAYMENT_APPLICATION } from '@common/payment-application'
import { RECEIVABLE } from '@common/receivable'
import { REQUIREMENT } from '@common/requirement'
import { BILL, BILL_WITH_CUSTOMER } from '@common/sales-bill'
import { PLAN } from '@common/plan'
import { pricingKey } from '@common/price-check'
import { RELAY } from '@common/relay'
import { SHIPPING_NOTICE } from '@common/shipping-notice'
import { LAPSED } from '@server/service/approvals/lapsing'
import { bills } from '@server/service/bills/records'
import { agreements, contracts } from '@server/service/contracts/records'
import type { Actor } from '@server/service/core/demo'
import type { Kind } from '@server/service/core/kind'
import type { Query } from '@server/service/core/query'
import { credits } from '@server/service/credits/records'
import { invoiceApplications, invoices } from '@server/service/invoicing/records'
import { offsets } from '@server/service/offsets/records'
import { purchaseOrders } from '@server/service/purchase/records'
import { paymentApplications, payables } from '@server/service/payments/records'
import { plans, priceChecks } from '@server/service/plans/records'
import type { PriceCheck } from '@server/service/pricing/records'
import { relays } from '@server/service/relays/records'
import { purchaseInvoices } from '@server/service/purchase-invoices/records'
import { receivables } from '@server/service/receivables/records'
import { refunds } from '@server/service/refunds/records'
import { returns } from '@server/service/returns/records'
import { salesOrders } from '@server/service/sales-orders/records'
import { shippingNotices } from '@server/service/shipping-notices/records'
import { statements } from '@server/service/statements/records'
import { testService } from '@server/service/testing'
import { requirements } from '@server/service/transport/records'
import { waybills } from '@server/service/waybills/records'
import { useUserStore } from '@/store/modules/user'
import { callAs, mountInPage } from '../../tests/support/mount'

// What a detail page offers, the service takes. On a demo record in each state, each button and menu
// entry at the foot of its page is tapped, and so is the button of the form that this opens. What
// the page itself warns of sends nothing, and so is no refusal. One of two colleagues is offered a
// step in every state, but for those that the table says end the record's way.

const { context, trader, manager, supplierTrader, supplierManager } = await testService()
const { store } = context
const ourFirm = { firm: trader.call.firmId }

interface Records {
  page: string
  /** What the page is opened with, where that is more than the record's id. */
  query?(record: { id: number; status?: number }): Record<string, string>
  /** The buttons that act on the record, where they are not those at the page's foot. */
  buttons?(record: { id: number }): HTMLElement[]
  /** The colleagues of another firm, whose records these are too. */
  people?: Actor[]
  kind: Kind<object>
  /** Our own records, unless others are named. */
  scope?: Query<object> & { contractType?: number }
  /** Refusals for what happened to another record, which can be undone there. */
  unless?: RegExp
  /** The states in which nobody is offered a step: the record's way ends there, or others go on. */
  ends?: number[]
}

const TABLE: Records[] = [
  {
    page: 'contract/contract-detail/purchase-detail',
    kind: contracts,
    scope: { ...ourFirm, contractType: CONTRACT_TYPE.purchase },
  },
  { page: 'contract/contract-detail/sales-detail', kind: contracts },
  {
    page: 'contract/contract-detail/sales-detail',
    kind: contracts,
    scope: { otherFirm: ourFirm.firm },
  },
  {
    page: 'purchase/purchase-detail/purchase-detail',
    kind: purchaseOrders,
    unless: /付款申请\d+已审批通过且尚未付清|已在销售单\d+中销售/,
  },
  {
    page: 'express/orderneeds-detail/orderneeds-detail',
    kind: requirements,
    ends: [REQUIREMENT.finished],
  },
  { page: 'express/express-detail/express-show', kind: waybills },
  { page: 'purchase/return-detaill/return-detaill', kind: returns, ends: [LAPSED] },
  { page: 'purchase/order-text/order-text', kind: offsets, ends: [LAPSED] },
  {
    page: 'purchaseinvoice/purchaseinvoice-detail/purchaseinvoice-detail',
    kind: purchaseInvoices,
  },
  { page: 'contract/contract-detail/agreement', kind: agreements },
  { page: 'purchaseplan/purchaseplan-detail', kind: plans },
  {
    page: 'purchaseplan/checkList/checkList',
    kind: priceChecks,
    query: (check) => ({ id: pricingKey(check as PriceCheck).split(',')[0] }),
    buttons: ({ id }) =>
      shown('.list-card button').filter((button) =>
        button.closest('.list-card')!.textContent.includes(String(id)),
      ),
  },
  {
    page: 'purchaseplan/checkList/checkList-detail',
    kind: priceChecks,
    query: (check) => ({ id: pricingKey(check as PriceCheck), status: String(check.status) }),
    buttons: () => shown('.supplier-block button, .page-footer button'),
    // It is edited and submitted again from its list.
    ends: [PLAN.rejected],
  },
  {
    page: 'purchaseplan/guanlian-detail',
    kind: relays,
    scope: { otherFirm: supplierTrader.call.firmId },
    people: [supplierTrader, supplierManager],
    ends: [RELAY.sent],
  },
  {
    page: 'purchase/shippingnotice/detail',
    kind: shippingNotices,
    ends: [SHIPPING_NOTICE.approved],
  },
  {
    page: 'purchase/credit-detail/credit-detail',
    kind: credits,
    ends: [CREDIT.settled, CREDIT.inProgress],
  },
  {
    page: 'collect-pay/pay-apply-detail/pay-apply-detail',
    kind: paymentApplications,
    unless: /已付清/,
    ends: [PAYMENT_APPLICATION.approved, LAPSED],
  },
  { page: 'collect-pay/pay-detail/pay-detail', kind: payables, ends: [PAYABLE.closed] },
  { page: 'refund/refund-detail', kind: refunds, ends: [LAPSED] },
  { page: 'sales/sales-detail/sales-detail', kind: salesOrders },
  { page: 'salesbill/salesbill-detail', kind: bills, ends: [BILL.confirmed] },
  {
    page: 'purchase/purchase-reconciliation/reconciliation',
    kind: bills,
    scope: { otherFirm: ourFirm.firm, status: BILL_WITH_CUSTOMER },
    ends: [BILL.confirmed, BILL.returned],
  },
  {
    page: 'salesstatement/salesstatement-detail',
    kind: statements,
    ends: [RECEIVABLE.partlyPaid, RECEIVABLE.paid],
  },
  {
    page: 'billing/billing-detail/billing-detail',
    kind: invoiceApplications,
    ends: [INVOICING.closed],
  },
  { page: 'capital/invoice/invoice-detail', kind: invoices },
  { page: 'collect-pay/collect-detail/collect-detail', kind: receivables },
]

const opened = vi.hoisted((): [route: string, query?: Record<string, string>][] => [])
/** The action has stored something by now. */
let leadsOn = false
vi.mock('@/kit/navigation', () => ({
  navigateTo: (...page: (typeof opened)[0]) => void opened.push(page),
  // After a save this leads back to a list.
  redirectTo: (...page: (typeof opened)[0]) => void (leadsOn || opened.push(page)),
  navigateBack() {},
  pageBelow() {},
}))

const files = import.meta.glob<{ default: Component }>('./**/*.vue')

async function open(route: string, query: Record<string, string> = {}) {
  const { default: page } = await files[`./${route}.vue`]()
  const { close } = await mountInPage(() => () => h(page), query)
  await settle()
  return close
}

/** Posts that store nothing. */
const READS = /hasExamineWait|get[A-Z]/

let running = 0
async function settle() {
  for (let quiet = 0; quiet < 3; quiet = running ? 0 : quiet + 1) await flushPromises()
}

const shown = (selector: string) =>
  [...document.querySelectorAll<HTMLElement>(selector)].filter(
    (element) => !element.closest('[style*="display: none"]'),
  )

async function tap(element?: HTMLElement) {
  element?.click()
  await settle()
}

/** And says yes where the page asks first. */
async function tapAndAgree(element?: HTMLElement) {
  await tap(element)
  await tap(shown('.van-dialog__confirm').at(-1))
}

const footButtons = () => shown('.page-footer button')

/** Finds each action again on a page that was opened anew. */
async function findActions(buttons: () => HTMLElement[]) {
  const actions: (() => Promise<HTMLElement>)[] = []
  for (const [at, button] of buttons().entries()) {
    if (!button.hasAttribute('aria-haspopup')) {
      actions.push(async () => buttons()[at])
      continue
    }
    await tap(button)
    shown('[role=menuitem]').forEach((_, entry) =>
      actions.push(async () => {
        await tap(buttons()[at])
        return shown('[role=menuitem]')[entry]
      }),
    )
    await tap(button)
  }
  return actions
}

/** One of the records in each state. */
function examplesOf({ kind, scope = ourFirm }: Records) {
  const records = kind.all(context, scope) as { id: number; status?: number }[]
  return new Map(records.map((record) => [record.status, record])).values()
}

async function tapAllAs(person: Actor, records: Records) {
  setActivePinia(createPinia())
  useUserStore().userid = person.call.user.id
  let action = ''
  const refused: string[] = []
  const left = new Set<number | undefined>()
  callAs({
    async send(...call) {
      running++
      const reply = await person.send(...call).finally(() => running--)
      const [method, url] = call
      leadsOn ||= reply.code === 200 && method !== 'get' && !READS.test(url)
      if (reply.code !== 200 && !records.unless?.test(reply.msg)) {
        refused.push(`${action}: ${reply.msg}`)
      }
      return reply
    },
  })

  const { page, query = ({ id }) => ({ id: String(id) }), buttons = footButtons } = records
  for (const record of examplesOf(records)) {
    const { status } = record
    for (let at = 0, count = 1; at < count; at++) {
      await store.rehearse(async () => {
        opened.length = 0
        const closePage = await open(page, query(record))
        const actions = await findActions(() => buttons(record))
        count = actions.length
        const button = await actions[at]?.()
        action = `${button?.textContent} at ${status}`
        leadsOn = false
        await tapAndAgree(button)
        if (leadsOn || opened.length || shown('.bottom-sheet').length) left.add(status)
        closePage()
        if (!opened.length) return
        const [[route, asked]] = opened
        const closeForm = await open(route.replace('/pages/', ''), asked)
        await tapAndAgree(footButtons().at(-1))
        closeForm()
      })
    }
  }
  return { refused, left }
}

test.each(TABLE)(
  'the service takes what $page offers, and every state offers a way on',
  async (records) => {
    const stuck = new Set([...examplesOf(records)].map(({ status }) => status))
    for (const person of records.people ?? [trader, manager]) {
      const { refused, left } = await tapAllAs(person, records)
      expect(refused).toEqual([])
      for (const status of left) stuck.delete(status)
    }
    expect(stuck).toEqual(new Set(records.ends))
  },
  120_000,
)
