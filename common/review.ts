/** The states that returns, offsets, refunds and purchase invoices share: approval is all their life. */
export const REVIEW = {
  draft: 1,
  inApproval: 2,
  approved: 3,
  rejected: 4,
  inModificationApproval: 5,
  reopened: 10,
} as const

export const REVIEW_EDITABLE: number[] = [REVIEW.draft, REVIEW.rejected, REVIEW.reopened]
const REVIEW_RUNNING: number[] = [REVIEW.inApproval, REVIEW.inModificationApproval]
/** Approved; a request to modify the record changes nothing until it is adopted. */
export const REVIEW_IN_FORCE: number[] = [REVIEW.approved, REVIEW.inModificationApproval]

/** The states at which a detail page offers each request. */
export const REVIEW_REQUESTS = {
  submitAt: REVIEW_EDITABLE,
  withdrawAt: REVIEW_RUNNING,
  modifyAt: [REVIEW.approved],
}

/** What the service writes on a record that passes through approval, in these states or its own. */
export interface Reviewed {
  id: number
  status: number
  /** 0 while a modification approval runs. */
  examineStatus?: number | null
  sysUserId: number
  sysUserName: string
  createTime: string
}
