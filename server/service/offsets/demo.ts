import { APPROVAL } from '@common/approval'
import { PEOPLE } from '../account/seed'
import { demoReview, type ReviewStatus } from '../approvals/review-demo'
import type { Demo } from '../core/demo'
import { OFFSET_PATHS } from './records'

/** Makes a delivered order's offset and takes it to `status`; answers its `id` and its approval. */
export async function demoOffset(demo: Demo, order: { id: number }, status: ReviewStatus) {
  const trader = demo.as(PEOPLE.trader)
  const { id } = await trader.post<{ id: number }>(`${OFFSET_PATHS.fromWaybills}/${order.id}`)
  return demoReview(demo, APPROVAL.offset, id, status)
}
