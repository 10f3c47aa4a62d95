/*
 * Turns the body of an office form into checked values, rows and a template id, and that of a form
 * or template into an approval chain. Schemas are built from the office's own field lists, so a
 * field declared there is parsed here without further code. Single fields are parsed first, then
 * the form is checked as a whole, with its number of approval levels.
 */
import { z } from 'zod'
import { OFFICE_FORM } from '@common/approval'
import { roundMoney } from '@common/decimal'
import type { OfficeValues } from '@common/office'
import { officeChecks, type OfficeField } from '@common/office-forms'
import type { SentChain } from '../approvals/records'
import { templatesOf } from '../approvals/templates'
import type { Call } from '../core/call'
import { field, insist, parse } from '../core/fields'
import { labelOf } from './choices'
import type { Office } from './records'

/** A field may be left empty, but what it holds must make sense. */
function typeOf({ input, label, dictionary }: OfficeField) {
  // An empty figure counts as 0 and passes; -1 does not.
  const isPossible = (figure: number | null) => (figure ?? 0) >= 0
  // A dictionary outranks `input`. Choices are compared as text: of the five in `oa_seal_type`,
  // '5' passes and '6' is refused.
  if (dictionary) {
    return field.text.refine((value) => !value || labelOf(dictionary, value), `${label}有误`)
  }
  // Null and 0 skip the rounding, so an empty amount stays empty.
  if (input === 'money') return field.number.transform((figure) => figure && roundMoney(figure))
  if (input === 'count') return field.id.refine(isPossible, `${label}不能小于0`)
  if (input === 'day') return field.day
  return input ? field.longText : field.text
}

const shapeOf = (fields: OfficeField[]): z.ZodType<OfficeValues> =>
  z.object(Object.fromEntries(fields.map((it) => [it.name, typeOf(it)])))

/**
 * An entry without an id becomes user 0 and keeps its place in the list.
 */
const people = field.list(
  z.object({ sysUserId: field.id.transform((id) => id ?? 0), sysUserName: field.text }),
)
const chainBody = z.object({
  blockList: field.list(z.object({ appprovalUserList: people })),
  ccUserList: people,
})

/** Of a form or a template. */
export function readChain(call: Call): SentChain {
  const { blockList, ccUserList } = parse(chainBody, call.input)
  const levels = blockList.map((level) => level.appprovalUserList)
  const idsOf = (entries: typeof ccUserList) => entries.map(({ sysUserId }) => sysUserId)
  const named = [...levels.flat(), ...ccUserList]
  // Levels keep the order of the body. For someone named twice the later name wins, so a copy
  // recipient's entry outranks an approver's.
  return {
    levels: levels.map(idsOf),
    copies: idsOf(ccUserList),
    shownNames: new Map(named.map(({ sysUserId, sysUserName }) => [sysUserId, sysUserName])),
  }
}

/** Totals are worked out here, and capitals are not kept: the pages write them from the figures. */
export function readForm(call: Call, office: Office) {
  const values = parse(shapeOf(office.fields), call.input)
  const items = office.items
    ? parse(field.list(shapeOf(office.items.fields)), call.input[office.items.name])
    : []
  // A form type with rows needs at least one; a type without them passes the last check.
  insist([
    ...officeChecks(office, { values, items }, readChain(call).levels.length),
    [!office.items || items.length, `请添加${office.items?.title}`],
  ])

  // The template may have been deleted while the form was filled in; its chain still holds.
  const templateId = parse(field.id, call.input.approvalTempId)
  const offered = templatesOf(call, { taskFrom: OFFICE_FORM, examineType: office.type })
  // Only a template offered for this form type is recorded; any other id gives null.
  const approvalTempId = offered.find(({ id }) => id === templateId)?.id ?? null
  // Derived values are spread last, so they replace any of the same name that the body sent.
  return { approvalTempId, values: { ...values, ...office.derive?.(items) }, items }
}
