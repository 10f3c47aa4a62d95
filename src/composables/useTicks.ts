import { computed, reactive, ref, watch } from 'vue'
import { firstFailure, type Check } from '@common/check'
import { messageBar } from '@/kit/feedback'
import type { PagedList } from './usePagedList'

export interface Ticks<Row> {
  /** The rows show their circles. */
  readonly choosing: boolean
  /** Of the ticked rows, in the list's order. */
  readonly ids: number[]
  /** Starts or ends the choosing, with nothing ticked. */
  toggleChoosing(): void
  has(row: Row): boolean
  /** False where a tap only says why not. */
  isFree(row: Row): boolean
  toggle(row: Row): void
}

interface Options<Row> {
  /** What must hold for a row to be ticked. */
  checks?(row: Row): Check[]
  /** How a failed check is shown; in the message bar where absent. */
  say?(text: string): void
}

/** The rows chosen for a list's batch button; `TickList` shows them. */
export function useTicks<Row extends { id: number }>(
  list: PagedList<Row>,
  { checks, say = messageBar.error }: Options<Row> = {},
): Ticks<Row> {
  const choosing = ref(false)
  const ticked = reactive(new Set<number>())
  const has = (row: Row) => ticked.has(row.id)

  const faultOf = (row: Row) => firstFailure(checks?.(row) ?? [])

  /** A row that was read anew may be gone, or no longer pass the checks. */
  function untick() {
    const stays = (row: Row) => choosing.value && has(row) && !faultOf(row)
    const staying = new Set(list.rows.filter(stays).map((row) => row.id))
    // One by one: `clear` would have every row of the list drawn again.
    ticked.forEach((id) => staying.has(id) || ticked.delete(id))
  }
  watch([choosing, () => list.rows], untick, { flush: 'sync' })

  function toggle(row: Row) {
    if (ticked.delete(row.id)) return
    const fault = faultOf(row)
    if (fault) say(fault)
    else ticked.add(row.id)
  }

  return reactive({
    choosing,
    ids: computed(() => list.rows.filter(has).map((row) => row.id)),
    toggleChoosing: () => (choosing.value = !choosing.value),
    has,
    isFree: (row: Row) => !faultOf(row),
    toggle,
  })
}
