import { REVIEW } from '@common/review'
import type { Demo } from '../core/demo'
import { approvalOf, approvalWays } from './demo'

const WAYS = approvalWays(REVIEW)

export type ReviewStatus = keyof typeof WAYS

/** In this order a seed leaves the draft at the top of its list. */
export const EVERY_REVIEW_STATUS: ReviewStatus[] = [
  REVIEW.approved,
  REVIEW.reopened,
  REVIEW.inModificationApproval,
  REVIEW.rejected,
  REVIEW.inApproval,
  REVIEW.draft,
]

/** For seeds and tests: takes a draft to `status`, and answers the further steps of its approval. */
export async function demoReview(demo: Demo, type: number, id: number, status: ReviewStatus) {
  const approval = approvalOf(demo, type, id)
  for (const step of WAYS[status]) await approval[step]()
  return { id, ...approval }
}
