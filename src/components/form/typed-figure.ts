import { decimal, myFixed } from '@common/decimal'
import { halfWidth } from '@common/typed'

const THOUSANDS = /^(-?)([1-9]\d{0,2}(?:,\d{3})+)(?:[.,](\d*))?$/
const PLAIN = /^(-?)(\d*)(?:[.,](\d*))?$/

const MAGNITUDES: Record<string, number> = { 十: 1e1, 百: 1e2, 千: 1e3, 万: 1e4, 亿: 1e8 }

/** Digits and marks, then what they count, as in "1.2万", and the unit of a pasted figure. */
const PARTS = /^\+?(-?[\d.,]*)([十百千万亿]*)(?:元整?|圆整?|块|元?\/?吨|t|%|天|米)?[.,]?$/i

/** Two figures, unless the gap sets thousands apart. */
const SEVERAL = /\d\s+(?!\d{3}(?!\d))\d/

interface TypedFigure {
  /** What the field shows while it is typed, with the marks between the thousands. */
  text: string
  figure: string
}

function read(typed: string): TypedFigure | undefined {
  // A Chinese keyboard has marks of its own.
  const signs = halfWidth(typed)
    .replace(/人民币|RMB|CNY|¥/i, '')
    .replace(/[。、]/g, '.')
    .replace(/[\u2212\p{Pd}]/gu, '-')
  const match = PARTS.exec(signs.replace(/\s/g, ''))
  if (!match || SEVERAL.test(signs)) return undefined
  const [all, text, magnitudes] = match
  const [, sign, whole, fraction = ''] = THOUSANDS.exec(text) ?? PLAIN.exec(text) ?? []
  if (whole === undefined) return undefined
  // A sign or a mark may become a figure, a unit alone does not.
  if (!whole && !fraction) return all === text ? { text, figure: '' } : undefined
  const digits = whole.replaceAll(',', '').replace(/^0+(?=\d)/, '') || '0'
  const figure = sign + digits + (fraction && `.${fraction}`)
  if (!magnitudes) return { text, figure }
  const times = [...magnitudes].reduce((product, name) => product * MAGNITUDES[name], 1)
  const counted = decimal(figure).times(times).toFixed()
  return { text: counted, figure: counted }
}

/**
 * Reads "4,812,300.00" and "1,500" with thousands, and "16,3" as well as "16。3" with a decimal
 * mark. A figure of which only a sign or a mark stands there yet is ''; what is no figure, or
 * several, is undefined.
 */
export const readFigure = (text: string) => read(text)?.figure

const decimalsOf = (figure = '') => figure.split('.')[1]?.length ?? 0

/**
 * What stands in the field after `text` was put in place of `before`. What makes no figure is not
 * taken. Nor is one decimal too many that a `key` adds; a figure that came whole is rounded.
 */
export function accepted(text: string, before: string, decimals: number, key = false): string {
  const typed = read(text)
  if (!typed) return before
  const most = decimalsOf(typed.figure)
  if (most <= decimals) return typed.text
  return key && most > decimalsOf(readFigure(before)) ? before : myFixed(typed.figure, decimals)!
}
