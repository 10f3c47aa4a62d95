import type { DictEntry } from '@common/dictionary'
import { get, path } from './request'

export const getDicts = (type: string) => get<DictEntry[]>(path`/system/dict/data/type/${type}`)
