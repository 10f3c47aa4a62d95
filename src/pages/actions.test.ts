import { flushPromises } from '@vue/test-utils'
import { createPinia, setActivePinia } from 'pinia'
import { expect, test, vi } from 'vitest'
import { h, type Component } from 'vue'
import { BILL_WITH_CUSTOMER } from '@common/sales-bill'
import { bills } from '@server/service/bills/records'
import type { Actor } from '@server/service/core/demo'
import type { Kind } from '@server/service/core/kind'
import type { Query } from '@server/service/core/query'
import { applications as invoiceApplications, invoices } from '@server/service/invoicing/records'
import { receivables } from '@server/service/receivables/records'
import { salesOrders } from '@server/service/sales-orders/records'
import { statements } from '@server/service/statements/records'
import { testService } from '@server/service/testing'
import { useUserStore } from '@/store/modules/user'
import { callAs, mountInPage } from '../../tests/support/mount'

// What a detail page offers, the service takes. On a demo record in each state, each button and menu
// entry at the foot of its page is tapped, and so is the button of the form that this opens. What
// the page itself warns of sends nothing, and so is no refusal.

const { context, trader, manager } = await testService()
const { store } = context
const ourFirm = { firm: trader.call.firmId }

interface Records {
  page: string
  kind: Kind<object>
  /** Our own records, unless others are named. */
  scope?: Query<object>
}

const TABLE: Records[] = [
  { page: 'sales/sales-detail/sales-detail', kind: salesOrders },
  { page: 'salesbill/salesbill-detail', kind: bills },
  {
    page: 'purchase/purchase-reconciliation/reconciliation',
    kind: bills,
    scope: { otherFirm: ourFirm.firm, status: BILL_WITH_CUSTOMER },
  },
  { page: 'salesstatement/salesstatement-detail', kind: statements },
  { page: 'billing/billing-detail/billing-detail', kind: invoiceApplications },
  { page: 'capital/invoice/invoice-detail', kind: invoices },
  { page: 'collect-pay/collect-detail/collect-detail', kind: receivables },
]

const opened = vi.hoisted((): [route: string, query?: Record<string, string>][] => [])
vi.mock('@/kit/navigation', () => ({
  navigateTo: (...page: (typeof opened)[0]) => void opened.push(page),
  redirectTo() {},
  navigateBack() {},
}))

const files = import.meta.glob<{ default: Component }>('./**/*.vue')

async function open(route: string, query: Record<string, string> = {}) {
  const { default: page } = await files[`./${route}.vue`]()
  const { close } = await mountInPage(() => () => h(page), query)
  await settle()
  return close
}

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
async function findActions() {
  const actions: (() => Promise<HTMLElement>)[] = []
  for (const [at, button] of footButtons().entries()) {
    if (!button.hasAttribute('aria-haspopup')) {
      actions.push(async () => footButtons()[at])
      continue
    }
    await tap(button)
    shown('[role=menuitem]').forEach((_, entry) =>
      actions.push(async () => {
        await tap(footButtons()[at])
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

async function refusedTo(person: Actor, records: Records) {
  setActivePinia(createPinia())
  useUserStore().userid = person.call.user.id
  let action = ''
  const refused: string[] = []
  callAs({
    async send(...call) {
      running++
      const reply = await person.send(...call).finally(() => running--)
      if (reply.code !== 200) refused.push(`${action}: ${reply.msg}`)
      return reply
    },
  })

  for (const { id, status } of examplesOf(records)) {
    for (let at = 0, count = 1; at < count; at++) {
      await store.rehearse(async () => {
        opened.length = 0
        const closePage = await open(records.page, { id: String(id) })
        const actions = await findActions()
        count = actions.length
        const button = await actions[at]?.()
        action = `${button?.textContent} at ${status}`
        await tapAndAgree(button)
        closePage()
        if (!opened.length) return
        const [[route, query]] = opened
        const closeForm = await open(route.replace('/pages/', ''), query)
        await tapAndAgree(footButtons().at(-1))
        closeForm()
      })
    }
  }
  return refused
}

test.each(TABLE)(
  'the service takes what $page offers',
  async (records) => {
    for (const person of [trader, manager]) expect(await refusedTo(person, records)).toEqual([])
  },
  120_000,
)
