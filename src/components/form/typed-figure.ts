import { myFixed } from '@common/decimal'

const THOUSANDS = /^(-?)([1-9]\d{0,2}(?:,\d{3})+)(?:[.,](\d*))?$/
const PLAIN = /^(-?)(\d*)(?:[.,](\d*))?$/

/** A Chinese keyboard has marks and digits of its own, and a pasted figure may bring its unit. */
const plainSigns = (text: string) =>
  text
    .normalize('NFKC')
    .replace(/[。、]/g, '.')
    .replace(/\u2212/g, '-')
    .replace(/[^\d.,-]/g, '')

/**
 * Reads "4,812,300.00" and "1,500" with thousands, and "16,3" as well as "16。3" with a decimal
 * mark. A figure of which only a sign or a mark stands there yet is ''.
 */
export function readFigure(text: string): string | undefined {
  const signs = plainSigns(text)
  const parts = THOUSANDS.exec(signs) ?? PLAIN.exec(signs)
  if (!parts) return undefined
  const [, sign, whole, fraction = ''] = parts
  if (!whole && !fraction) return ''
  const digits = whole.replaceAll(',', '').replace(/^0+(?=\d)/, '') || '0'
  return sign + digits + (fraction && `.${fraction}`)
}

const decimalsOf = (text: string) => readFigure(text)?.split('.')[1]?.length ?? 0

/**
 * What stands in the field after `text` was put in place of `before`. A sign that makes no figure,
 * or one decimal too many, cannot be typed; what was pasted is rounded.
 */
export function accepted(text: string, before: string, decimals: number): string {
  const figure = readFigure(text)
  if (figure === undefined) return before
  if (decimalsOf(text) <= decimals) return plainSigns(text)
  const isTyped = text.length === before.length + 1 && decimalsOf(text) > decimalsOf(before)
  return isTyped ? before : myFixed(figure, decimals)!
}
