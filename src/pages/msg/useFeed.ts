import type { Msg } from '@common/conversation'
import { sameId } from '@common/loose'
import type { Id } from '@common/protocol'
import type { HistoryQuery } from '@/api/msg'
import { usePagedList } from '@/composables/usePagedList'
import { readHistory } from './conversations'

/** A history as a paged list, newest first, without the messages that `keep` passes over. */
export function useFeed<Row extends Msg>(
  query: HistoryQuery,
  keep: (row: Msg) => boolean = () => true,
) {
  async function rowsBefore(id?: Id): Promise<Msg[]> {
    const answered = await readHistory(id == null ? query : { ...query, id })
    // Some services repeat the row that was asked from.
    const page = answered.filter((row) => !sameId(row.id, id))
    const kept = page.filter(keep)
    return kept.length || !page.length ? kept : rowsBefore(page.at(-1)!.id)
  }

  return usePagedList<Row>(async (_, held) => ({
    code: 200,
    rows: (await rowsBefore(held.at(-1)?.id)) as Row[],
  }))
}
