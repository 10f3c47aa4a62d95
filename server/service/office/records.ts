import { OFFICE_APPROVAL, OFFICE_FORM } from '@common/approval'
import { OFFICE, OFFICE_EDITABLE, type OfficeValues } from '@common/office'
import { OFFICE_KINDS, type OfficeField, type OfficeKind } from '@common/office-forms'
import type { Task } from '../approvals/records'
import { defineApproval } from '../approvals/rule'
import { defineFlow } from '../core/flow'
import { FirmKind, type Owned } from '../core/kind'

/** Who decides a form is not kept here: that is in the steps of its approval. */
interface FormFields {
  /**
   * The status changes through the approval, never through what a body says.
   */
  status: number
  approvalTempId: number | null
  values: OfficeValues
  items: OfficeValues[]
}

export type StoredForm = Owned<FormFields>

/**
 * A kind whose type has no entry here would get an undefined path.
 */
const PATHS: Record<number, string> = {
  [OFFICE_APPROVAL.invoice]: '/oa/oa/invoice',
  [OFFICE_APPROVAL.payment]: '/oa/oa/payment',
  [OFFICE_APPROVAL.expense]: '/oa/oa/account',
  [OFFICE_APPROVAL.seal]: '/oa/oa/seal',
}

/** In to-do lists and messages. */
const LONGEST_MATTER = 30

/** Its first text that is required tells what a form is about. */
function matterOf({ fields, items: ofItems }: OfficeKind, { values, items }: FormFields) {
  // A field without an `input` counts as 'lines'.
  const isMatter = ({ input = 'lines', marked }: OfficeField) => marked && input === 'lines'
  // Each kind needs at least one such field, in the form or in its items, or this fails on
  // undefined.
  const { name } = [...fields, ...(ofItems?.fields ?? [])].find(isMatter)!
  // The form's own value beats one of the same name in the first item. An empty item list spreads
  // to nothing.
  const matter = String({ ...items[0], ...values }[name] ?? '')
  return matter.length > LONGEST_MATTER ? `${matter.slice(0, LONGEST_MATTER)}…` : matter
}

/**
 * A new form is stored as unsubmitted, so submitting is allowed from there as well as from the
 * editable states.
 */
function defineOffice(kind: OfficeKind) {
  const { type, word } = kind
  const forms = new FirmKind<FormFields>(`officeForm${type}`, { label: `${word}申请` })
  return {
    ...kind,
    forms,
    path: PATHS[type],
    flow: defineFlow(forms, { edit: { from: OFFICE_EDITABLE, by: 'handler' } }),
    approval: defineApproval({
      taskFrom: OFFICE_FORM,
      type,
      kind: forms,
      by: 'handler',
      submittedFrom: [OFFICE.unsubmitted, ...OFFICE_EDITABLE],
      running: OFFICE.running,
      approved: OFFICE.approved,
      rejected: OFFICE.rejected,
      withdrawn: OFFICE.withdrawn,
      summary: (form) => ({ customer: matterOf(kind, form) }),
    }),
  }
}

/** A kind of form with its records, its path and its rules. */
export type Office = ReturnType<typeof defineOffice>

export const OFFICES = OFFICE_KINDS.map(defineOffice)

/**
 * An unknown type gives undefined in spite of the assertion, so callers pass types that come from
 * stored tasks or known kinds.
 */
export const officeOf = (type: number) => OFFICES.find((office) => office.type === type)!

export const taskOf = ({ type }: Office, { id }: StoredForm): Task => ({
  taskFrom: OFFICE_FORM,
  examineType: type,
  bissinessId: String(id),
})
