export { myFixed } from '@common/decimal'

const BLANK_TEXTS = ['', 'null', 'NULL', '(null)', '(NULL)', 'undefined']

/** Nothing, an empty list, 0, false, or one of the texts that stand for nothing. */
export function isBlank(value: unknown): boolean {
  if (Array.isArray(value)) return value.length === 0
  return !value || BLANK_TEXTS.includes(value as string)
}

export type TimeValue = Date | string | number | null | undefined

export function toDate(value: NonNullable<TimeValue>) {
  if (value instanceof Date) return value
  if (typeof value === 'string' && !/^\d+$/.test(value)) {
    return new Date(
      value
        .replaceAll('-', '/')
        .replace('T', ' ')
        .replace(/\.\d{3}/g, ''),
    )
  }
  const number = Number(value)
  return new Date(String(number).length === 10 ? number * 1000 : number)
}

/** Local time in a pattern of {y} {m} {d} {h} {i} {s} and the weekday {a}. */
export function parseTime(value: TimeValue, pattern = '{y}-{m}-{d} {h}:{i}:{s}'): string | null {
  if (!value) return null
  const date = toDate(value)
  const parts: Record<string, number> = {
    y: date.getFullYear(),
    m: date.getMonth() + 1,
    d: date.getDate(),
    h: date.getHours(),
    i: date.getMinutes(),
    s: date.getSeconds(),
  }
  return pattern.replace(/\{([ymdhisa])+\}/g, (_, letter: string) => {
    if (letter === 'a') return '日一二三四五六'[date.getDay()] ?? ''
    return Number.isNaN(parts[letter]) ? '0' : String(parts[letter]).padStart(2, '0')
  })
}
