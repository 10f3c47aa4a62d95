import { shallowRef, watch, type Ref } from 'vue'
import { newestOnly } from '@/utils/async'

/**
 * Rows that hang on a record, read again each time that the record is. A read that fails leaves
 * them as they were: the record's own read reports the trouble.
 */
export function useRelatedRows<Data, Row>(
  record: () => Data,
  read: (record: Data) => Promise<{ rows?: Row[]; data?: Row[] }>,
): Readonly<Ref<Row[]>> {
  const rows = shallowRef<Row[]>([])
  const ask = newestOnly(read)

  async function load(current: Data) {
    const reply = await ask(current).catch(() => undefined)
    rows.value = reply?.rows ?? reply?.data ?? rows.value
  }

  watch(record, load, { immediate: true })
  return rows
}
