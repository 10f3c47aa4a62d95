import Big from 'big.js'

/** A figure as it travels: a number from the service, text from an input, or nothing yet. */
export type Figure = number | string | null | undefined

/**
 * Rounds half up and writes exactly `digits` decimals; nothing for what is not a number.
 * App and service both round through here, which is what makes their totals agree to the cent.
 */
export function myFixed(value: number, digits: number): string
export function myFixed(value: Figure, digits: number): string | undefined
export function myFixed(value: Figure, digits: number) {
  const number = parseFloat(String(value))
  if (Number.isNaN(number)) return undefined
  const scale = 10 ** digits
  return (Math.round((number + Number.EPSILON) * scale) / scale).toFixed(digits)
}

/** The figure as a number; an empty or unreadable one counts 0. */
export function toNumber(value: Figure): number {
  const number = parseFloat(String(value))
  return Number.isFinite(number) ? number : 0
}

export const roundMoney = (value: Figure) => Number(myFixed(toNumber(value), 2))
export const roundWeight = (value: Figure) => Number(myFixed(toNumber(value), 3))

/** Adds as decimals, so that 0.7 + 0.1 is 0.8. */
export const sum = (values: Figure[]): number =>
  values.reduce<Big>((total, value) => total.plus(toNumber(value)), new Big(0)).toNumber()

export const sumOf = <T>(rows: readonly T[], figure: (row: T) => Figure) => sum(rows.map(figure))
