/*
 * Writes an amount in Chinese capital numerals. The number is split at its decimal point, both
 * halves are spelled digit by digit, and the sign and the closing 整 are added last.
 */
import Big from 'big.js'
import { toNumber, type Figure } from '@common/decimal'

const NUMERALS = '零壹贰叁肆伍陆柒捌玖'
const PLACES = ['', '拾', '佰', '仟']
const GROUPS = ['', '万', '亿', '兆']
const FRACTIONS = '角分厘毫'
const TOO_LARGE = 1e16

function wholeYuan(digits: string) {
  let text = ''
  let zeros = 0
  for (const [at, digit] of [...digits].entries()) {
    const place = digits.length - 1 - at
    if (digit !== '0') text += (zeros ? '零' : '') + NUMERALS[Number(digit)] + PLACES[place % 4]
    zeros = digit === '0' ? zeros + 1 : 0
    // Four zeros in a row mean an empty group, which gets no word: 100000000 is 壹亿元, without 万.
    if (place % 4 === 0 && zeros < 4) text += GROUPS[place / 4]
  }
  return text && `${text}元`
}

const fractionOfYuan = (digits: string) =>
  [...digits.slice(0, FRACTIONS.length)]
    .map((digit, at) => (digit === '0' ? '' : NUMERALS[Number(digit)] + FRACTIONS[at]))
    .join('')

/** An amount in the capital numerals of cheques and invoices: 1001 is 壹仟零壹元整. */
export function convertCurrency(amount: Figure): string {
  const number = toNumber(amount)
  if (amount === '' || Math.abs(number) >= TOO_LARGE) return ''
  // `toFixed` avoids exponents, so 1e-7 splits into "0" and "0000001".
  const [whole, fraction = ''] = new Big(number).abs().toFixed().split('.')
  const text = wholeYuan(whole) + fractionOfYuan(fraction)
  if (!text) return '零元整'
  return `${number < 0 ? '负' : ''}${text}${fraction ? '' : '整'}`
}
