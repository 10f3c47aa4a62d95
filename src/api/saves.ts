import { watch } from 'vue'
import { appEvents } from '@/kit/events'
import { stack, topPage, type Page } from '@/kit/stack'

/** By record id, the latest save of it. */
type Saves = Record<string, string>

/** What a page has seen: of the records that it has read, and of the rows in its lists. */
interface SeenSaves {
  records: Saves
  rows: Saves
  /** Not all of it was inherited from the page below. */
  hasRead?: boolean
  /** The user has saved something of it, and the page has not been read since. */
  isBehind?: boolean
  /** While the page is read again: by record id, notes what somebody else has saved since. */
  unshown?: Map<string, () => void>
}

const nothing = (): SeenSaves => ({ records: {}, rows: {} })

const byPage = new WeakMap<Page, SeenSaves>()

/** A page may be handed a record by the one below it, and so starts with what that one has seen. */
function savesSeenBy(page: Page) {
  const below = stack.value[stack.value.indexOf(page) - 1]
  const inherited = below && byPage.get(below)
  if (!byPage.has(page)) {
    const { records, rows } = inherited ?? nothing()
    byPage.set(page, { records: { ...records }, rows: { ...rows } })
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
 * Called as a page reads what it shows. What others have saved since the last time counts as seen only
 * once the function that this answers has been told that it is shown now.
 */
export function startReading(page: Page) {
  const seen = savesSeenBy(page)
  const { isBehind } = seen
  const unshown = (seen.unshown = new Map())
  return (isShown: boolean) => {
    if (isShown) unshown.forEach((note) => note())
    if (seen.unshown === unshown) seen.unshown = undefined
    if (isBehind) seen.isBehind = false
  }
}

/** Whether the page still shows what it did before the user saved that anew. */
export const isBehind = (page: Page) => !!savesSeenBy(page).isBehind

/** The user knows what they have saved on other pages too, where those had seen the same as this one. */
function noteOwnSave(record: string, save: string, former: string | undefined) {
  if (save === former) return
  const pages = stack.value.flatMap((page) => (page && byPage.get(page)) ?? [])
  for (const seen of pages) {
    for (const saves of [seen.records, seen.rows]) {
      if (!(record in saves) || saves[record] !== former) continue
      saves[record] = save
      seen.isBehind = true
    }
  }
}

/** Called after any save `by` a page. A firm's own service does not tell which record that was about. */
export function noteSuccess(by?: Page) {
  for (const page of stack.value) {
    if (!page?.query.id) continue
    const seen = savesSeenBy(page)
    if (!seen.hasRead) seen.isBehind = true
  }
  if (by && by !== topPage.value) appEvents.emit('savedLate')
}

/** The service tells them with each record, with the rows of some lists, and after a save. */
export function noteSaves(seen: SeenSaves, reply: { saves?: Saves }, isRead = true) {
  const isList = 'rows' in reply
  if (reply.saves) seen.hasRead = true
  for (const [record, save] of Object.entries(reply.saves ?? {})) {
    const former = seen.records[record] ?? seen.rows[record]
    const note = () => {
      delete (isList ? seen.records : seen.rows)[record]
      ;(isList ? seen.rows : seen.records)[record] = save
    }
    if (!isRead) noteOwnSave(record, save, former)
    const isNews = isRead && former !== undefined && former !== save
    if (isNews && seen.unshown) {
      seen.unshown.set(record, note)
      continue
    }
    seen.unshown?.delete(record)
    note()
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
