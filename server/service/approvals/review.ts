import { REVIEW, REVIEW_EDITABLE } from '@common/review'
import type { Dictionary } from '../core/dictionary'
import { insist } from '../core/fields'

// What the kinds share whose states are those of `REVIEW`.

/** The states of their `defineApproval`. */
export const REVIEW_RULE = {
  submittedFrom: REVIEW_EDITABLE,
  running: REVIEW.inApproval,
  approved: REVIEW.approved,
  rejected: REVIEW.rejected,
  withdrawn: REVIEW.draft,
  modification: {
    from: [REVIEW.approved],
    running: REVIEW.inModificationApproval,
    adopted: REVIEW.reopened,
  },
}

export const REVIEW_STATES: Dictionary = [
  [REVIEW.draft, '待提交', 'primary'],
  [REVIEW.inApproval, '审批中', 'warning'],
  [REVIEW.approved, '审批通过', 'success'],
  [REVIEW.rejected, '已驳回', 'danger'],
  [REVIEW.inModificationApproval, '修改审批中', 'warning'],
  [REVIEW.reopened, '待修改', 'info'],
]

/** Names the buttons that make a record editable again. */
export const lockedByApproval = (label: string) =>
  `${label}正在审批或已审批通过，不能修改，请先撤回审批或提交修改审核`

export const checkEditable = ({ label }: { label: string }, { status }: { status: number }) =>
  insist([[REVIEW_EDITABLE.includes(status), lockedByApproval(label)]])
