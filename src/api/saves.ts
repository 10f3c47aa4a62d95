import { stack, topPage, type Page } from '@/kit/stack'

/** By record id, the latest save of it. */
type Saves = Record<string, string>

/** What a page has seen: of the records that it has read, and of the rows in its lists. */
interface SeenSaves {
  records: Saves
  rows: Saves
}

const nothing = (): SeenSaves => ({ records: {}, rows: {} })

const byPage = new WeakMap<Page, SeenSaves>()

/** A page may be handed a record by the one below it, and so starts with what that one has seen. */
function savesSeenBy(page: Page) {
  const below = stack.value[stack.value.indexOf(page) - 1]
  const inherited = below && byPage.get(below)
  if (!byPage.has(page)) byPage.set(page, structuredClone(inherited ?? nothing()))
  return byPage.get(page)!
}

/** Those of the page on top. */
export const seenSaves = () => (topPage.value ? savesSeenBy(topPage.value) : nothing())

/** The service tells them with each record, and with the rows of some lists. */
export function noteSaves({ records, rows }: SeenSaves, reply: { saves?: Saves }) {
  const [told, other] = 'rows' in reply ? [rows, records] : [records, rows]
  for (const [id, save] of Object.entries(reply.saves ?? {})) {
    told[id] = save
    delete other[id]
  }
}

/** What a call takes along. There may be thousands of rows, so only those that it names. */
export function savesFor(data: unknown, { records, rows }: SeenSaves): Saves {
  const ids = [data].flat().map((part) => String((part as { id?: unknown } | null)?.id))
  const named = ids.filter((id) => id in rows).map((id) => [id, rows[id]])
  return { ...records, ...Object.fromEntries(named) }
}
