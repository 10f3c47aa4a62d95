import type { Id } from './protocol'

/** `taskFrom`: what an approval is about, and so which numbers its type is one of. */
export const BUSINESS_RECORD = 1
export const OFFICE_FORM = 2

/** The types of business record that go through approval. */
export const APPROVAL = {
  contract: 1,
  purchaseOrder: 2,
  salesOrder: 3,
  paymentApplication: 4,
  invoiceApplication: 6,
  salesBill: 9,
  purchaseReturn: 13,
  refund: 14,
  offset: 15,
  priceCheck: 16,
  purchaseInvoice: 19,
  shippingNotice: 20,
  agreement: 23,
} as const

/** A table with these keys compiles only if it has an entry for each type. */
export type ApprovalType = (typeof APPROVAL)[keyof typeof APPROVAL]

/** Types that no page submits; their steps and messages may still come from a real service. */
export const OTHER_APPROVAL = {
  statement: 5,
  requirement: 7,
  purchaseOrderSync: 8,
  goodsReturn: 10,
  replenishment: 11,
  waybill: 12,
  invoicing: 18,
} as const

/** The types of office form. They share their numbers with the first business types. */
export const OFFICE_APPROVAL = { invoice: 1, payment: 2, expense: 3, seal: 4 } as const

export type OfficeApprovalType = (typeof OFFICE_APPROVAL)[keyof typeof OFFICE_APPROVAL]

/** A record's `examineStatus` while a request to modify it is being decided. */
export const UNDER_MODIFICATION_APPROVAL = 0

/** The state of one submission. */
export const SUBMISSION = { running: 1, approved: 2, rejected: 3, withdrawn: 4 }

/** A timeline entry's `showType`: what its person did, or what became of their step. */
export const TIMELINE_ENTRY = {
  submitted: 2,
  waiting: 3,
  adopted: 4,
  rejected: 5,
  rejectedByAnother: 7,
  withdrew: 8,
  stepWithdrawn: 9,
} as const

/** The `approvalStatus` of an entry in an office form's timeline. */
export const VERDICT = { adopted: 1, rejected: 2 } as const

export interface Approver {
  sysUserId: number
  sysUserName: string
  sysUserAvatar: string
}

export interface ApprovalTemplate {
  id: number
  name: string
  /** The levels, in the order in which they decide. */
  blockList: { appprovalUserList: Approver[] }[]
  ccUserList: Approver[]
}

/** One person's step on one record: a row of the to-do list. */
export interface ExamineWait {
  id: number
  typeStr: string
  /** Of the dictionary "examine_wait_status". */
  status: number
  bissinessUserName: string
  createTime: string
  taskFrom: number
  examineType: number
  bissinessId: Id
}

export interface TimelineEntry extends Approver {
  /** One of `TIMELINE_ENTRY`. */
  showType: number
  content?: string
  /** The opinion, or the reason of a modification request. */
  bissinessContent?: string
  updateTime?: string
}

/** One submission of a record and what became of it. */
export interface TimelineSubmission {
  /** One of `SUBMISSION`. */
  status: number
  newlist: TimelineEntry[]
  list: TimelineEntry[][]
  cclist?: Approver[]
}

export interface Decision {
  taskFrom: number
  waitId: number
  text?: string
  /** The message on whose card it was decided. */
  imWaitId?: Id
  /** 1 where a modification approval is adopted. */
  recall?: number
}
