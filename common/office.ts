import type { ApprovalTemplate, Approver } from './approval'
import type { Figure } from './decimal'
import type { DictStyle } from './dictionary'
import type { Id } from './protocol'

/** Saving a form submits it, so the embedded service leaves none `unsubmitted`. */
export const OFFICE = {
  unsubmitted: 0,
  running: 1,
  approved: 2,
  rejected: 3,
  withdrawn: 4,
} as const

export const OFFICE_EDITABLE: number[] = [OFFICE.rejected, OFFICE.withdrawn]

export const OFFICE_STATES: [value: number, label: string, style: DictStyle][] = [
  [OFFICE.unsubmitted, '待提交', 'primary'],
  [OFFICE.running, '审批中', 'warning'],
  [OFFICE.approved, '同意', 'success'],
  [OFFICE.rejected, '驳回', 'danger'],
  [OFFICE.withdrawn, '撤销', 'info'],
]

export const officeStateName = (status: number) =>
  OFFICE_STATES.find(([value]) => value === status)?.[1]

/** The lists of the approval centre, by the user's part in a form. */
export const OFFICE_TASKS = { waiting: 1, handled: 2, submitted: 3, copied: 4 } as const

/** The fields of a form or of one of its items, by the names that `office-forms.ts` gives them. */
export type OfficeValues = Record<string, Figure>

/** An approver chosen on a form repeats the `bissinessId` of the template's chain. */
export interface ChainEntry extends Approver {
  bissinessId?: Id
}

/** Who decides a form, level after level, and who gets a copy. */
export interface Chain {
  blockList: { appprovalUserList: ChainEntry[]; bissinessId?: Id }[]
  ccUserList: ChainEntry[]
}

/** What all forms have. The rest are the fields of its kind, and the list of its items. */
export interface OfficeForm {
  id: Id
  status: number
  createBy: string
  createTime: string
  /** The applicant, where the service tells. */
  sysUserId?: Id | null
  [field: string]: unknown
}

export interface OfficeTemplate extends ApprovalTemplate {
  /** The type of form, and its label in the dictionary "oa_forms_type". */
  typeId: Id
  typeName: string
  createTime: string
}

/** A row of the approval centre's lists. */
export interface OfficeTask {
  type: Id
  /** The title. */
  remark1: string
  /** The form's three facts, with labels in place of dictionary values. */
  remark2: Figure
  remark3: Figure
  remark4: Figure
  /** The form's id. */
  remark6: Id
  /** The name of the form's state. */
  status: string
  create_time: string | number
}

export interface OfficeTimelineEntry extends Approver {
  showType: Figure
  /** One of `VERDICT`. */
  approvalStatus?: Figure
  examineText?: string | null
  createTime?: string
  updateTime?: string | null
}

/** One submission of a form. */
export interface OfficeRound {
  /** The levels, in the order of their keys. */
  list: Record<string, OfficeTimelineEntry[] | null> | null
  cclist: (Approver & { createTime?: string })[] | null
}
