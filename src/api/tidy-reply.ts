import { timestamp } from '@common/days'

const LIST = /list$|^(children|steelContractPricing|steelPurchasePlanProject|requireItem|temp)$/i
/** Named like lists, but each is one text of file addresses. */
const FILE_TEXT = /(fileUrl|files|image|img)List$/i
/** `groupStatus` alone is a text by design. */
const STATE = /^status$|^(?!groupStatus$).*Status$/
/** The types that pages compare with numbers. A yes/no field is read with `isYes` instead. */
const TYPE =
  /^((bissiness|contract|event|examine|item|letsign|msg|show)Type|type|source|(open|show)Style|(order|task)From|dictSort)$/
/** Money, weights, shares and counts. */
const FIGURE =
  /(price|money|weight|amount|freight|charges|cost|interest|profit|proportion|total|(Total|Unread)Count)$|^(num|unitPrices|salesWeightNew|changeWeightShow|invoiceResidue|finishNumber)$/i

/** One whole figure: "234,026.98", "￥1,200.00元", "0E-8". */
const FIGURE_TEXT = /^[￥¥]?(-?)[￥¥]?(\d+|\d{1,3}(?:,\d{3})+)(\.\d+)?(E[+-]?\d+)?元?$/i
/** "2024-01-31T00:05:00.000Z", or with an offset in place of "Z". */
const ISO_TIME = /^(\d{4}-\d\d-\d\dT\d\d:\d\d(?::\d\d)?)(?:\.\d+)?(Z|[+-]\d\d:?\d\d)?$/
/**
 * "2024-01-31 00:05:00+08:00", or with a fraction, as databases write it. Without its seconds that could be a
 * span of hours.
 */
const SPACED_TIME = /^([\d-]{10}) (\d\d:\d\d:\d\d)(?=.)(?:\.\d+)? ?(Z|[+-]\d\d:?\d\d)?$/

const asNumber = (value: unknown) =>
  typeof value === 'string' && /^-?\d+$/.test(value) ? Number(value) : value

/**
 * A service that adds in binary fractions sends 112564.31999999999 for what is left of 212564.33.
 * No figure has as many as six decimals, and a double is good for 15 digits.
 */
const withoutTraces = (figure: number) =>
  // Adding 0 turns -0 into 0.
  Number(Number(figure.toFixed(6)).toPrecision(15)) + 0

function asFigure(text: string) {
  const [, sign, whole, fraction = '', exponent = ''] = FIGURE_TEXT.exec(text.trim()) ?? []
  return whole
    ? withoutTraces(Number(sign + whole.replaceAll(',', '') + fraction + exponent))
    : text
}

/** How times came that were made even, by their field and what they became. */
const arrivals = new Map<string, string>()
const keyOf = (name: string, time: string) => `${name} ${time}`

/** A time of the world as one on the phone's clock. */
function asLocalTime(name: string, text: string) {
  const [, time, zone = ''] = ISO_TIME.exec(text.replace(SPACED_TIME, '$1T$2$3')) ?? []
  const date = new Date(time + zone.replace(/^(...)(\d\d)$/, '$1:$2'))
  if (Number.isNaN(date.getTime())) return text
  const local = timestamp(date)
  arrivals.set(keyOf(name, local), text)
  return local
}

/** A body in which the times that nobody has changed are spelled as they came. */
export function withTimesAsTheyCame<Body>(body: Body): Body {
  if (!arrivals.size) return body
  return JSON.parse(
    JSON.stringify(body),
    (name, value) => arrivals.get(keyOf(name, value)) ?? value,
  )
}

function tidied(name: string, value: unknown) {
  if (value === null) return LIST.test(name) && !FILE_TEXT.test(name) ? [] : null
  if (name === 'dictValue') return String(value)
  if (typeof value === 'number') return FIGURE.test(name) ? withoutTraces(value) : value
  if (typeof value !== 'string') return tidyFields(value)
  if (STATE.test(name) || TYPE.test(name)) return asNumber(value)
  return FIGURE.test(name) ? asFigure(value) : asLocalTime(name, value)
}

function tidyFields(value: unknown) {
  if (!value || typeof value !== 'object') return value
  const record = value as Record<string, unknown>
  for (const [name, field] of Object.entries(record)) record[name] = tidied(name, field)
  return value
}

/**
 * Evens out, in place, what services differ in, so that no page has to: `code`, states, types and
 * figures are numbers, a `dictValue` is text, a time is "2024-01-31 08:05:00" on the phone's clock,
 * and a list is never null. So a figure that is text was typed by the user. All else stays as it
 * came, above all ids, since they are sent back and may be too long for a number.
 */
export function tidyReply<Reply>(reply: Reply): Reply {
  tidyFields(reply)
  const head = reply as Record<string, unknown> | null
  if (head?.code != null) head.code = asNumber(head.code)
  return reply
}

/** The record that a service sent as JSON text, evened out too; undefined where there is none. */
export function recordIn<Record extends object>(text: string | null | undefined) {
  try {
    const record: unknown = JSON.parse(text ?? '')
    if (record && typeof record === 'object') return tidyReply(record as Record)
  } catch {
    // Plain text.
  }
}
