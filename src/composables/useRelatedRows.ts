import { shallowReactive, watch } from 'vue'
import type { ListReply } from '@common/protocol'
import { rowsOf } from '@/api/request'
import { onAppEvent } from '@/kit/events'
import { toast } from '@/kit/feedback'
import { usePageIfAny } from '@/kit/page'
import { actAs } from '@/kit/stack'
import { failureText, newestOnly } from '@/utils/async'

export interface RelatedRows<Row> {
  /** Those of the last good read. They mean "none" only once `state` is "read". */
  rows: Row[]
  state: 'loading' | 'read' | 'failed'
  failure: string
  reload(): Promise<void>
}

/** Rows that hang on a record, read again each time that the record is; `RelatedRows` shows them. */
export function useRelatedRows<Data, Row>(
  record: () => Data,
  read: (record: Data) => Promise<ListReply<Row>>,
) {
  const ask = newestOnly(read)
  const page = usePageIfAny()?.page

  async function reload() {
    related.state = 'loading'
    try {
      const reply = await actAs(page, () => ask(record()))
      if (!reply) return
      related.rows = rowsOf(reply)
      related.state = 'read'
    } catch (reason) {
      related.failure = failureText(reason)
      related.state = 'failed'
    }
  }

  const related: RelatedRows<Row> = shallowReactive({
    rows: [],
    state: 'loading',
    failure: '',
    reload,
  })
  watch(record, reload, { immediate: true })
  onAppEvent('reconnected', () => related.state === 'failed' && reload())
  return related
}

/**
 * An action that the user takes by what the rows say. The service takes them for seen with their record,
 * but they are on screen only later.
 */
export const whenRead = (rows: { state: string }, name: string, action: () => unknown) => () => {
  if (rows.state === 'read') return action()
  const isFailed = rows.state === 'failed'
  toast(name + (isFailed ? '加载失败，请重新加载后再操作' : '正在加载，请稍候'))
}
