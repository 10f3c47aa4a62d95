import { APPROVAL } from '@common/approval'
import { PLAN, PLAN_EDITABLE } from '@common/plan'
import { isIncompleteQuote, pricingKey } from '@common/price-check'
import { defineApproval } from '../approvals/rule'
import { contracts } from '../contracts/records'
import type { Area } from '../core/area'
import type { Call } from '../core/call'
import { insist } from '../core/fields'
import { follow } from '../core/kind'
import { refuse } from '../core/reply'
import { del, get, post } from '../core/route'
import { lineKind } from '../goods-lines/lines'
import { PLAN_PATH as PATH, plans, priceChecks, type LineFields } from '../plans/records'
import { purchaseOrders } from '../purchase/records'
import { keepOrderedWeight, pricingToPurchase } from './buying'
import { oneLine, takeIntoUse, takeOutOfUse, wholeBlock } from './deciding'
import { addPriceCheck, copyPriceCheck, removePriceChecks, updatePriceCheck } from './editing'
import { catchUp, keepToContract, keepToPlan, notePlanLine } from './keeping'
import { removeContents, type PriceCheck } from './records'
import { seedPriceChecks } from './seed'
import { blockViews } from './views'

const { draft, withdrawn, running, approved, rejected } = PLAN

function readPriceCheck(call: Call) {
  const check = priceChecks.own(call, call.path.key.split(',').at(-1))
  if (pricingKey(check) !== call.path.key) refuse('该核价单不属于此采购计划')
  call.subjects.add(check.id)
  return { pricingSupplierList: blockViews(call, check) }
}

const checkSubmission = (_: Call, check: PriceCheck) =>
  insist([
    [check.supplierNum, '供应商数量不能为空'],
    [!isIncompleteQuote(check), '请完善核价单信息'],
  ])

function counters(call: Call) {
  const firm = call.firmId
  const count = (status?: number) => priceChecks.count(call, { firm, status })
  return {
    purchaseCGHJCount: count(),
    HJDTJCount: count(draft),
    HJDCGAmount: priceChecks.count(call, { firm, status: approved, unordered: true }),
    HJSPZAmount: count(running),
    HJBHAmount: count(rejected),
  }
}

/**
 * A price check holds a block for each supplier that quotes for a plan, and in it a line for each
 * plan line. A line keeps its goods when the plan drops them. Of what is decided only a line's
 * `status` is stored; the flags of its rivals and of its block follow from that. The chosen lines
 * of an approved price check go to `prepareOrder`, which fills in a purchase order.
 */
export const pricingArea: Area = {
  name: 'pricing',
  routes: [
    get(`${PATH}/getPricingByPlanId/:key`, readPriceCheck),
    post(`${PATH}/addPurchasePricing`, addPriceCheck),
    // The state in the path is ignored: only the stored one can be trusted.
    post(`${PATH}/updatePurchasePricing/:status`, updatePriceCheck),
    post(`${PATH}/copyRowPricing/:id`, copyPriceCheck, { isUpkeep: true }),
    del(`${PATH}/deletePricingByIds/:ids`, removePriceChecks),
    post(`${PATH}/pricingItemSure/:id`, (call) => takeIntoUse(call, oneLine(call))),
    post(`${PATH}/pricingItemCancel/:id`, (call) => takeOutOfUse(call, oneLine(call))),
    post(`${PATH}/pricingSupplierSure/:id`, (call) => takeIntoUse(call, wholeBlock(call))),
    post(`${PATH}/pricingSupplierCancel/:id`, (call) => takeOutOfUse(call, wholeBlock(call))),
    post(`${PATH}/pricingToPurchase`, pricingToPurchase),
  ],
  approvals: [
    defineApproval({
      type: APPROVAL.priceCheck,
      kind: priceChecks,
      key: pricingKey,
      by: 'firm',
      submittedFrom: PLAN_EDITABLE,
      running,
      approved,
      rejected,
      withdrawn,
      summary: ({ planId }, context) => ({ customer: plans.get(context, planId).name }),
      onSubmitted: checkSubmission,
      onRejected: catchUp,
      onWithdrawn: catchUp,
    }),
  ],
  follows: [
    follow(purchaseOrders, keepOrderedWeight),
    follow(lineKind<LineFields>(), notePlanLine),
    follow(plans, keepToPlan),
    follow(contracts, keepToContract),
  ],
  counters,
  onRemoved: removeContents,
  seed: seedPriceChecks,
}
