import { REVIEW } from '@common/review'
import { PEOPLE } from '../account/seed'
import { EVERY_REVIEW_STATUS } from '../approvals/review-demo'
import type { Demo } from '../core/demo'
import { RETURN_GOODS_PATH } from '../purchase/records'
import { unevenOrders } from '../returns/seed'
import { demoOffset } from './demo'

/** An offset in every state. The first lapses, with its order's return, when the goods go back. */
export async function seedOffsets(demo: Demo) {
  const { sentBack, kept } = unevenOrders(demo)
  await demoOffset(demo, sentBack, REVIEW.draft)
  await demo.as(PEOPLE.trader).post(`${RETURN_GOODS_PATH}/${sentBack.id}`)

  for (const [at, order] of kept.entries()) {
    await demoOffset(demo, order, EVERY_REVIEW_STATUS[at])
  }
}
