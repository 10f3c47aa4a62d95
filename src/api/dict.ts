import type { DictEntry } from '@common/dictionary'
import { get, path } from './request'
import { withLists } from './with-lists'

export const getDicts = (type: string) =>
  withLists(get<DictEntry[]>(path`/system/dict/data/type/${type}`), [])
