import { watch } from 'vue'
import { ALREADY_DONE } from '@common/protocol'
import { unansweredCalls } from '@/kit/cloud'
import { appEvents } from '@/kit/events'
import { openOver } from '@/kit/page'
import { actAs, actingPage, stack, topPage, type Page } from '@/kit/stack'

/** By record id, the latest save of it. */
type Saves = Record<string, string>

/** What a page has seen: of the records that it has read, and of the rows in its lists. */
interface SeenSaves {
  records: Saves
  rows: Saves
  /** Not all of it was inherited from the page below. */
  hasRead?: boolean
  /** How often the user has saved something of what the page shows. */
  ownSaves: number
  /** By record id, the latest call that has told its save. */
  toldBy: Record<string, number>
  /** While the page is read again: what is told of others' saves, which it does not show yet. */
  news?: News
}

/** Each notes that the latest save of a record has been seen. */
type News = (() => void)[]

export interface SavesReply {
  code?: unknown
  saves?: Saves
  /** The call has saved something: these are the user's own saves, or what they had seen before. */
  isSave?: boolean
  /** With `ALREADY_DONE`: the reply to the earlier call that has saved it. */
  first?: SavesReply
}

const nothing = (): SeenSaves => ({ records: {}, rows: {}, ownSaves: 0, toldBy: {} })

const byPage = new WeakMap<Page, SeenSaves>()

/** A page may be handed a record by the one below it, and so starts with what that one has seen. */
function savesSeenBy(page: Page) {
  const below = stack.value[stack.value.indexOf(page) - 1]
  const inherited = below && byPage.get(below)
  if (!byPage.has(page)) {
    const { records, rows } = inherited ?? nothing()
    byPage.set(page, { ...nothing(), records: { ...records }, rows: { ...rows } })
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
  const known = { ...nothing(), rows: { ...shown.rows, ...shown.records } }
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
  const news: News = (seen.news = [])
  return (isShown: boolean) => {
    if (isShown) news.forEach((note) => note())
    if (seen.news === news) seen.news = undefined
  }
}

/** Once there are more than at the start of the last reading that was shown, the page is behind. */
export const ownSavesOf = (page: Page) => savesSeenBy(page).ownSaves

/**
 * The user knows what they have saved, also on the other pages that were open then, where those had
 * seen the same. But they may have gone back before the reply came, and begun something there already.
 */
function noteOwnSave(
  { openThen, number }: SentCall,
  record: string,
  save: string,
  former?: string,
) {
  if (save === former) return
  for (const page of openThen) {
    const seen = page && byPage.get(page)
    if (!seen) continue
    const isBegun = page === topPage.value && page !== openThen.at(-1) && openOver(page).length > 0
    for (const saves of [seen.records, seen.rows]) {
      if (!(record in saves) || saves[record] !== former) continue
      seen.ownSaves++
      if (isBegun) continue
      saves[record] = save
      seen.toldBy[record] = number
    }
  }
}

/**
 * The user's latest calls without a reply, and those of them that the page on top may take for saves of
 * its own. What had left before a page was opened, or read again, may be missing from what it shows.
 */
export function callsWithoutReply() {
  const { key, followsStored } = topPage.value ?? {}
  const calls = unansweredCalls()
  const isOwn = ({ openThen }: (typeof calls)[number]) =>
    openThen.at(-1) === key || (!followsStored && openThen.includes(key))
  const idsOf = (some: typeof calls) => some.map(({ id }) => id)
  return { lost: idsOf(calls), own: idsOf(calls.filter(isOwn)) }
}

/**
 * Called after any save `by` a page. The reply of a firm's own service does not tell which record that was
 * about, so it may be one that this page shows.
 */
export function noteSuccess({ isSave }: SavesReply, by?: Page) {
  for (const page of stack.value) {
    const seen = page && savesSeenBy(page)
    const isAbout = page?.query.id || (page === by && !isSave)
    if (seen && isAbout && !seen.hasRead) seen.ownSaves++
  }
  if (by && by !== topPage.value) appEvents.emit('savedLate')
}

/** The readings under way, of any page, also those that another has overtaken. */
const readings = new Set<{ page?: Page }>()

/** Has a page read something that it shows. */
export async function readAs<Result>(page: Page | undefined, read: () => Promise<Result>) {
  const reading = { page }
  readings.add(reading)
  try {
    return await actAs(page, read)
  } finally {
    readings.delete(reading)
  }
}

let lastNumber = 0

/** What a call finds as it leaves. By the time of its reply, the user may have gone on. */
export function startCall() {
  const by = actingPage()
  const seen = by ? savesSeenBy(by) : seenSaves()
  // What a reading calls after an `await` looks like a call of the page on top. While another page is read,
  // it may be that one's, and then the page on top does not show what it tells. So it counts less than what
  // the page's own calls tell.
  const isUnsure = !by && [...readings].some(({ page }) => page && page !== topPage.value)
  return { seen, news: seen.news, isUnsure, openThen: stack.value, number: ++lastNumber }
}
type SentCall = ReturnType<typeof startCall>

/** The service tells them with each record, with the rows of some lists, and after a save. */
export function noteSaves(call: SentCall, reply: SavesReply): void {
  if (reply.code === ALREADY_DONE && reply.first) return noteSaves(call, reply.first)
  const { seen, news, isUnsure, number } = call
  const isList = 'rows' in reply
  if (reply.saves) seen.hasRead = true
  for (const [record, save] of Object.entries(reply.saves ?? {})) {
    const former = seen.records[record] ?? seen.rows[record]
    const note = () => {
      // A late reply may be older than what is known.
      if (seen.toldBy[record] > number) return
      if (!isUnsure || reply.isSave) seen.toldBy[record] = number
      delete (isList ? seen.records : seen.rows)[record]
      ;(isList ? seen.rows : seen.records)[record] = save
    }
    if (reply.isSave) noteOwnSave(call, record, save, former)
    const isNews = !reply.isSave && former !== undefined && former !== save
    if (isNews && isUnsure) continue
    if (isNews && news) news.push(note)
    else note()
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
