import { flushPromises } from '@vue/test-utils'
import { createPinia, setActivePinia } from 'pinia'
import { expect, test, vi } from 'vitest'
import { h, type Component } from 'vue'
import type { Actor } from '@server/service/core/demo'
import type { Kind } from '@server/service/core/kind'
import type { Query } from '@server/service/core/query'
import { testService } from '@server/service/testing'
import { useUserStore } from '@/store/modules/user'
import { callAs, mountInPage } from './mount'

const service = await testService()
const { context, trader, manager } = service
const { store } = context
export const { supplierTrader, supplierManager } = service
export const ourFirm = { firm: trader.call.firmId }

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

const files = import.meta.glob<{ default: Component }>('/src/pages/**/*.vue')

async function open(route: string, query: Record<string, string> = {}) {
  const { default: page } = await files[`/src/pages/${route}.vue`]()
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

export const shown = (selector: string) =>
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

/**
 * What a detail page offers, the service takes. On a demo record in each state, each button and menu
 * entry at the foot of its page is tapped, and so is the button of the form that this opens. What
 * the page itself warns of sends nothing, and so is no refusal. One of two colleagues is offered a
 * step in every state, but for those that the table says end the record's way.
 */
export const testActions = (table: Records[]) =>
  test.each(table)(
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
    300_000,
  )
