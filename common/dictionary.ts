/**
 * Describes the options of a dictionary: label, value, sort number and style.
 */
export type DictStyle = 'default' | 'primary' | 'success' | 'info' | 'warning' | 'danger'

export interface DictEntry {
  dictLabel: string
  dictValue: string
  listClass: DictStyle | ''
  dictSort: number
}
