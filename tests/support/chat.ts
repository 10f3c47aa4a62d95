/*
 * Seeds a long conversation through the server's own services, and drives a phone through finding,
 * opening and writing in one. Seeding bypasses the pages, so it shows nothing on a phone by
 * itself.
 */
import { expect } from '@playwright/test'
import { demoChat, say } from '@server/service/messages/demo'
import type { Phone } from './phone'
import type { TestServer } from './server'
import { goToTab } from './steps'

/** Stored at once. While that lasts, the server that has the database open too can answer nothing. */
const AT_ONCE = 100

/** Gives two people a conversation of `count` messages, from "第1条" on. */
export const fillChat = (server: TestServer, phones: [string, string], count: number) =>
  server.arrange(async ({ as, context }) => {
    const people = phones.map((phone) => as(phone))
    const chat = await demoChat(people[0], people[1])
    for (let start = 1; start <= count; start += AT_ONCE) {
      // `end` is exclusive, hence the `count + 1`: a count of 250 gives batches 1–100, 101–200 and
      // 201–250, and 0 stores nothing.
      const end = Math.min(start + AT_ONCE, count + 1)
      await context.store.batch(async () => {
        // The two take turns: odd numbers, so also the first message, come from `phones[1]`, even
        // ones from `phones[0]`.
        for (let at = start; at < end; at++) await say(people[at % 2], chat, `第${at}条`)
      })
    }
  })

export const conversationRow = (phone: Phone, name: string) =>
  phone.screen.locator('.message-row', { has: phone.page.getByText(name, { exact: true }) })

export async function openConversation(phone: Phone, name: string) {
  await goToTab(phone, '消息')
  await conversationRow(phone, name).tap()
  // Waits until the tab bar has gone, so that later steps don't act on the list.
  await expect(phone.screen.locator('.tab-bar')).toHaveCount(0)
}

export async function chatWith(phone: Phone, colleague: string) {
  await goToTab(phone, '通讯录')
  await phone.tap(colleague)
  await phone.isAt('/pages/msg/chat')
}

export async function write(phone: Phone, text: string) {
  await phone.type('消息', text)
  await phone.tap('发送')
}

export const bubbles = (phone: Phone) => phone.screen.locator('.bubble')
