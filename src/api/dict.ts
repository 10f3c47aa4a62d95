import type { DictEntry } from '@common/dictionary'
import { get, path } from './request'
import { withLists } from './with-lists'

/** Some forms send the `dictSort` of the chosen entry, which to a service may be its place alone. */
const withValueAsSort = (entry: DictEntry): DictEntry =>
  /^\d+$/.test(entry.dictValue) ? { ...entry, dictSort: Number(entry.dictValue) } : entry

export async function getDicts(type: string) {
  const reply = await withLists(get<DictEntry[]>(path`/system/dict/data/type/${type}`), [])
  return { ...reply, data: reply.data.map(withValueAsSort) }
}
