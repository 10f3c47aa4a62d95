import { get, path } from './request'

export type DictStyle = 'default' | 'primary' | 'success' | 'info' | 'warning' | 'danger'

export interface DictEntry {
  dictLabel: string
  dictValue: string
  listClass: DictStyle | ''
  dictSort: number
}

export const getDicts = (type: string) => get<DictEntry[]>(path`/system/dict/data/type/${type}`)
