import Big from 'big.js'

/** A figure as it travels: a number from the service, text from an input, or nothing yet. */
export type Figure = number | string | null | undefined

/** What a calculation holds until it is rounded: no double keeps all digits of a product. */
export type Decimal = Big

/**
 * Rounds once, halves going up, and writes exactly `digits` decimals; undefined for what is not a
 * number. App and service both round through here, which is what makes them agree to the cent.
 */
export function myFixed(value: number | Decimal, digits: number): string
export function myFixed(value: Figure | Decimal, digits: number): string | undefined
export function myFixed(value: Figure | Decimal, digits: number) {
  const number = parseFloat(String(value))
  if (!Number.isFinite(number)) return undefined
  // Half a unit more, cut down to the next lower one. For a negative number that is away from 0.
  const raised = new Big(value instanceof Big ? value : number).plus(`0.5e-${digits}`)
  return raised.round(digits, raised.lt(0) ? Big.roundUp : Big.roundDown).toFixed(digits)
}

/** The figure as a number; an empty or unreadable one counts 0. */
export function toNumber(value: Figure): number {
  const number = parseFloat(String(value))
  return Number.isFinite(number) ? number : 0
}

/** The same to calculate with, as in `decimal(weight).times(decimal(price))`. */
export const decimal = (value: Figure | Decimal) =>
  value instanceof Big ? value : new Big(toNumber(value))

export const roundMoney = (value: Figure | Decimal) => Number(myFixed(decimal(value), 2))
export const roundWeight = (value: Figure | Decimal) => Number(myFixed(decimal(value), 3))

/** Adds as decimals, so that 0.7 + 0.1 is 0.8. */
export const sum = (values: (Figure | Decimal)[]): number =>
  values.reduce<Big>((total, value) => total.plus(decimal(value)), new Big(0)).toNumber()

export const sumOf = <T>(rows: readonly T[], figure: (row: T) => Figure | Decimal) =>
  sum(rows.map(figure))
