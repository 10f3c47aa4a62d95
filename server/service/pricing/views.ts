import { PLAN } from '@common/plan'
import { SUPPLIER_BLOCK, type SupplierBlock } from '@common/price-check'
import { isInUse } from '@common/priced-line'
import type { Context } from '../core/call'
import { blocksOf, checkFlow, decidedPlanLines, linesOf, type PriceCheck } from './records'

function blockStatus(itemList: SupplierBlock['itemList']) {
  if (itemList.some((line) => !line.gray)) return SUPPLIER_BLOCK.open
  return itemList.some(isInUse) ? SUPPLIER_BLOCK.inUse : SUPPLIER_BLOCK.lost
}

/** Only a line's `status` is stored; all other flags follow from it, and so cannot disagree. */
export function blockViews(context: Context, check: PriceCheck): SupplierBlock[] {
  const decided = decidedPlanLines(context, check)
  return blocksOf(context, check).map((block) => {
    const itemList = linesOf(context, block).map(({ id, status, priced }) => ({
      ...priced,
      id,
      status,
      gray: Number(decided.has(priced.planItemId)),
    }))
    const status = blockStatus(itemList)
    return {
      ...block,
      itemList,
      status,
      // The list names whoever made the check, and so does the detail.
      sysUserName: check.createBy,
      pricingStatus: Number(checkFlow.allows(check, 'use')),
      pricingTotalStatus: Number(status === SUPPLIER_BLOCK.inUse),
      purchaseStatus: Number(check.status === PLAN.approved),
    }
  })
}
