import { myFixed, toNumber, type Figure } from '@common/decimal'
import { parseTime, type TimeValue } from './ksnutil'

/** Yuan with 2 decimals; empty where there is no figure. */
export const money = (value: Figure) => myFixed(value, 2) ?? ''

/** Yuan a tonne: a third decimal is shown only where there is one. */
export const price = (value: Figure) => (myFixed(value, 3) ?? '').replace(/0$/, '')

/** Tonnes with 3 decimals; empty where there is no figure. */
export const weight = (value: Figure) => myFixed(value, 3) ?? ''

/** A service may have written no sum at all. */
export const moneyOrNone = (value: Figure, unit = '') =>
  money(value) ? money(value) + unit : '暂无'

/** A weight of 0 is none as well. */
export const weightOrNone = (value: Figure, unit = '') =>
  toNumber(value) ? weight(value) + unit : '暂无'

export const getDay = (value: TimeValue) => parseTime(value, '{y}-{m}-{d}') ?? ''

export const getTime = (value: TimeValue) => parseTime(value, '{y}-{m}-{d} {h}:{i}') ?? ''

/** A time on the phone's clock ("2024-01-31 08:05:00") as it travels: in UTC. */
export const toUtc = (time: string) => new Date(time.replace(' ', 'T')).toISOString()
