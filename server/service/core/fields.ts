import { z } from 'zod'
import { firstFailure, type Check } from '@common/check'
import { filterTime, timestamp } from '@common/days'
import { roundMoney } from '@common/decimal'
import { LARGEST_FIGURE, MOST_DAYS, MOST_TONNES, TOO_HEAVY, TOO_LONG } from '@common/limits'
import { joined } from '@common/loose'
import { refuse } from './reply'
import { wordFor } from './words'

/** Forms and queries say "nothing" in several ways. */
export const isNothing = (value: unknown) =>
  value == null || value === '' || value === 'null' || value === 'undefined'

const toText = (value: unknown) => (typeof value === 'number' ? String(value) : (value ?? ''))
const toFigure = (value: unknown) =>
  isNothing(value) ? null : typeof value === 'string' ? Number(value) : value

const textOf = (max: number) => z.preprocess(toText, z.string().trim().max(max))
const text = textOf(500)
const figure = z.number().min(-LARGEST_FIGURE).max(LARGEST_FIGURE)
const number = z.preprocess(toFigure, figure.nullable())
const amount = z.preprocess((value) => toFigure(value) ?? 0, figure.min(0))
const wholeNumber = z.preprocess(toFigure, z.int().nullable())

const isCarriable = (tonnes: number | null) => Number(tonnes) <= MOST_TONNES

const isTime = (sent: string) => /^\d{4}-\d\d-\d\d/.test(sent) && !Number.isNaN(Date.parse(sent))

/** The place of a row that names the same stored one as a row before it. */
function repeatedIn(rows: unknown[]) {
  const ids = rows.map((row) => (row as { id?: unknown } | null)?.id)
  return ids.findIndex((id, at) => id && ids.indexOf(id) < at)
}

/** The field types of call bodies. Each may be left out; forms send numbers as text. */
export const field = {
  /** "" when left out. */
  text,
  /** Remarks, contract wording, lists of file addresses. */
  longText: textOf(100_000),
  /** "2024-01-31"; "" when left out. */
  day: text.transform(filterTime).pipe(z.iso.date().or(z.literal(''))),
  /** A `timestamp`; null when left out. A picked time arrives in UTC, an untouched one as stored. */
  time: text
    .refine((sent) => !sent || isTime(sent), '时间有误')
    .transform((sent) => (sent ? timestamp(new Date(sent)) : null)),
  /** null when left out. */
  number,
  /** A price or sum that cannot be negative; 0 when left out. */
  amount,
  /** A sum, rounded to the cent, that its form's own checks judge; 0 when left out. */
  money: number.transform(roundMoney),
  /** A weight that cannot be negative; 0 when left out. */
  tonnes: amount.refine(isCarriable, TOO_HEAVY),
  /** A weight that its form's own checks judge; null when left out. */
  weight: number.refine(isCarriable, TOO_HEAVY),
  /** The length of a payment period; null when left out. */
  days: wholeNumber.refine((days) => Number(days) <= MOST_DAYS, TOO_LONG),
  /** An id or a state; null when left out. */
  id: wholeNumber,
  /** 1 or 0. */
  flag: z.preprocess((value) => (value === true || Number(value) === 1 ? 1 : 0), z.number()),
  /** Empty when left out. Named twice, a stored row would count double or lose one of its entries. */
  list: <Item extends z.ZodType>(item: Item) =>
    z.preprocess(
      (value) => value ?? [],
      z
        .array(item)
        .max(1000)
        .superRefine((rows, { addIssue }) => {
          const at = repeatedIn(rows)
          if (at > 0)
            addIssue({ code: 'custom', path: [at], message: '与前面的重复，请重新打开后填写' })
        }),
    ),
}

/** A text, of any of the types above, that is refused with `fault` when left out. */
export const filled = (fault: string, type: z.ZodType<string> = text) => type.refine(Boolean, fault)

/** The rows that a path runs through, as in "第2个产品". The only row of a list needs no naming. */
function rowsOn(path: PropertyKey[], input: unknown) {
  let within = input as Record<PropertyKey, unknown> | undefined
  return path.map((key, at) => {
    const isOneOfMany = typeof key === 'number' && Number(within?.length) > 1
    within = within?.[key] as typeof within
    return isOneOfMany && `第${key + 1}个${wordFor(path[at - 1]) ?? '明细'}`
  })
}

function faultOf(issue: z.core.$ZodIssue, word?: string) {
  if (issue.code === 'too_big' && issue.origin === 'string')
    return `${word ?? '文字'}不能超过${issue.maximum}个字`
  if (!word) return '填写有误'
  if (issue.code === 'invalid_type' && issue.expected === 'number') return `${word}须为数字`
  if (issue.code === 'too_small' && issue.minimum === 0) return `${word}不能小于0`
  return `${word}填写有误`
}

/** The fields that `schema` names, in their types; all others are dropped. */
export function parse<Schema extends z.ZodType>(schema: Schema, input: unknown): z.output<Schema> {
  const result = schema.safeParse(input)
  if (result.success) return result.data
  const [issue] = result.error.issues
  const rows = rowsOn(issue.path, input).filter(Boolean).join('')
  if (issue.code === 'custom') refuse(joined([rows, issue.message], '：'))
  return refuse(joined([rows, faultOf(issue, wordFor(issue.path.at(-1)))], '的'))
}

/** The value, unless it was left out. */
export function required<T>(value: T, message: string): NonNullable<T> {
  return isNothing(value) ? refuse(message) : value!
}

/** Refuses with the text of the first check that does not hold. */
export function insist(checks: Check[]) {
  const fault = firstFailure(checks)
  if (fault) refuse(fault)
}
