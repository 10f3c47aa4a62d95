import { EVERY_REVIEW_STATUS } from '../approvals/review-demo'
import type { Demo } from '../core/demo'
import { unevenOrders } from '../returns/seed'
import { demoOffset } from './demo'

export async function seedOffsets(demo: Demo) {
  for (const [at, order] of unevenOrders(demo).entries()) {
    await demoOffset(demo, order, EVERY_REVIEW_STATUS[at])
  }
}
