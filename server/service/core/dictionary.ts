import type { DictStyle } from '@common/dictionary'

/** The entries of one dictionary, in the order in which they are offered. */
export type Dictionary = [value: number | string, label: string, style?: DictStyle][]
