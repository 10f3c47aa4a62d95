const LIST = /list$|^(children|steelContractPricing|steelPurchasePlanProject|requireItem|temp)$/i
/** Named like lists, but each is one text of file addresses. */
const FILE_TEXT = /(fileUrl|files|image|img)List$/i
/** `groupStatus` alone is a text by design. */
const STATE = /^status$|^(?!groupStatus$).*Status$/
/** The types that pages compare with numbers. A yes/no field is read with `isYes` instead. */
const TYPE = /^((contract|letsign|show)Type|showStyle|orderFrom|dictSort)$/

const asNumber = (value: unknown) =>
  typeof value === 'string' && /^-?\d+$/.test(value) ? Number(value) : value

function tidyFields(value: unknown) {
  if (!value || typeof value !== 'object') return
  const record = value as Record<string, unknown>
  for (const [name, field] of Object.entries(record)) {
    if (field === null && LIST.test(name) && !FILE_TEXT.test(name)) record[name] = []
    else if (STATE.test(name) || TYPE.test(name)) record[name] = asNumber(field)
    else tidyFields(field)
  }
}

/**
 * Evens out, in place, what services differ in, so that no page has to: `code`, `total`, states and
 * types are numbers, and a list is never null. Ids stay as they came, since they are
 * sent back and may be too long for a number.
 */
export function tidyReply<Reply>(reply: Reply): Reply {
  tidyFields(reply)
  const head = reply as Record<string, unknown> | null
  for (const name of ['code', 'total']) if (head?.[name] != null) head[name] = asNumber(head[name])
  return reply
}
