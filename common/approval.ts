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

/** The types of office form. They share their numbers with the first business types. */
export const OFFICE_APPROVAL = { invoice: 1, payment: 2, expense: 3, seal: 4 } as const

/** A record's `examineStatus` while a request to modify it is being decided. */
export const UNDER_MODIFICATION_APPROVAL = 0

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
  /** 2 submitted, 3 waiting, 4 approved, 5 rejected, 7 rejected by another, 8 and 9 withdrawn. */
  showType: number
  content?: string
  /** The opinion, or the reason of a modification request. */
  bissinessContent?: string
  updateTime?: string
}

/** One submission of a record and what became of it. */
export interface TimelineApplication {
  /** 1 running, 2 approved, 3 rejected. */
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
