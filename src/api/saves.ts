import { watch } from 'vue'
import { stack, topPage, type Page } from '@/kit/stack'

/** By record id, the latest save of it. */
type Saves = Record<string, string>

/** What a page has seen: of the records that it has read, and of the rows in its lists. */
interface SeenSaves {
  records: Saves
  rows: Saves
  /** Not all of it was inherited from the page below. */
  hasRead?: boolean
}

const nothing = (): SeenSaves => ({ records: {}, rows: {} })

const byPage = new WeakMap<Page, SeenSaves>()

/** A page may be handed a record by the one below it, and so starts with what that one has seen. */
function savesSeenBy(page: Page) {
  const below = stack.value[stack.value.indexOf(page) - 1]
  const inherited = below && byPage.get(below)
  if (!byPage.has(page)) {
    byPage.set(page, { ...structuredClone(inherited ?? nothing()), hasRead: false })
  }
  return byPage.get(page)!
}

/**
 * A page that is opened in place of another may act on a record that this one has shown. Its address
 * names that record.
 */
function takeOver(page?: Page, former?: Page) {
  if (!page || byPage.has(page)) return
  const { records } = savesSeenBy(page)
  if (!former || stack.value.includes(former)) return
  const shown = savesSeenBy(former)
  const known = { records: {}, rows: { ...shown.rows, ...shown.records } }
  Object.assign(records, savesFor('', page.query, known))
}
watch(topPage, takeOver, { flush: 'sync' })

/** Those of the page on top. */
export const seenSaves = () => (topPage.value ? savesSeenBy(topPage.value) : nothing())

/** Whether the page on top has read records by itself, and so would show them anew if opened again. */
export const hasReadRecords = () => !!seenSaves().hasRead

/**
 * The service tells them with each record, with the rows of some lists, and after a save. The user
 * knows what they have saved on other pages too, where those had seen the same as this one.
 */
export function noteSaves(seen: SeenSaves, reply: { saves?: Saves }, isRead = true) {
  const isList = 'rows' in reply
  if (reply.saves) seen.hasRead = true
  const others = isRead ? [] : stack.value.flatMap((page) => (page && byPage.get(page)) ?? [])
  for (const [record, save] of Object.entries(reply.saves ?? {})) {
    const former = seen.records[record] ?? seen.rows[record]
    for (const saves of others.flatMap(({ records, rows }) => [records, rows])) {
      if (record in saves && saves[record] === former) saves[record] = save
    }
    delete (isList ? seen.records : seen.rows)[record]
    ;(isList ? seen.rows : seen.records)[record] = save
  }
}

/** What a call takes along. There may be thousands of rows, so only those that it names. */
export function savesFor(url: string, data: unknown, { records, rows }: SeenSaves): Saves {
  // A body names its records by `id`, `planId` and the like.
  const values = [data].flat().flatMap((part) => Object.values(part ?? {}).map(String))
  const named = [...values, url]
    .flatMap((text) => text.split(/[/,?]/))
    // Under its id with a minus, the service tells what hangs on a record.
    .flatMap((id) => [id, `-${id}`])
    .filter((id) => Object.hasOwn(rows, id))
  return { ...records, ...Object.fromEntries(named.map((id) => [id, rows[id]])) }
}
