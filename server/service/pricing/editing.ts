/*
 * Adds, changes, copies and removes price checks together with their blocks and lines. Adding and
 * updating turn the sent forms into contents with `readBlock`, and `storeBlock` then matches those
 * with what is stored. Copying skips the forms and sends stored prices down the same path. What
 * needs care is a line in use: a save that did not know of the choice must not quietly drop it or
 * carry it over to other terms.
 */
import { PLAN } from '@common/plan'
import { isLive } from '@common/price-check'
import { isInUse, PRICED_LINE } from '@common/priced-line'
import type { Call } from '../core/call'
import { refuse } from '../core/reply'
import { besides, checkSeen, isOutdated } from '../core/saves'
import { plans, priceChecks } from '../plans/records'
import { checkBasis } from './basis'
import { goodsOfPlan, readBlock, readBlockForms } from './forms'
import { catchUp } from './keeping'
import {
  allLinesOf,
  blocks,
  blocksOf,
  checkFlow,
  lines,
  linesOf,
  recount,
  type Block,
  type Line,
  type PriceCheck,
  type PricedLine,
} from './records'

/** A supplier with its lines. A line with an `id` takes the place of a stored one. */
interface BlockContent extends Pick<Block, 'supplierId' | 'memberFullname' | 'remark'> {
  itemList: { id?: number | null; priced: PricedLine }[]
}

/** What somebody has agreed to who takes a supplier's line into use. */
const TERMS = [
  'goodsMaterial',
  'goodsSteelmill',
  'weight',
  'selfLiftPrice',
  'freightPrice',
] as const

/**
 * Weight 120 against 100.25 counts as a change; another remark or rate does not.
 */
const isRepriced = (line: Line, priced: PricedLine) =>
  TERMS.some((term) => priced[term] !== line.priced[term])

const CHOICE_CHANGED = '该核价单确认使用的产品已有变动'

/** What a colleague has chosen is taken out only by somebody who knows of that. */
function checkDropped(call: Call, check: PriceCheck, dropped: Iterable<Line>) {
  if ([...dropped].some(isInUse)) checkSeen(call, besides(check.id), CHOICE_CHANGED)
}

/** A line whose supplier or terms change stays in use only where the form knew of that. */
function storeBlock(call: Call, check: PriceCheck, content: BlockContent, stored?: Block) {
  const { itemList, ...fields } = content
  // Settled once, before the block is written, so that its lines are judged by the same answer.
  const isUnaware = isOutdated(call, besides(check.id))
  const isOtherSupplier = !!stored && stored.supplierId !== fields.supplierId
  const block = stored
    ? blocks.update(call, stored, fields)
    : blocks.create(call, { ...fields, planId: check.planId, pricingId: check.id })

  // Starts with the stored lines and loses each one that the form still has. What remains was left
  // out of the form and is removed at the end.
  const dropped = new Set(linesOf(call, block))
  for (const { id, priced } of itemList) {
    // An id that belongs to another block finds nothing here, so that line is created anew and
    // unused.
    const line = [...dropped].find(
      (line) => line.id === id && line.priced.planItemId === priced.planItemId,
    )
    if (line) {
      dropped.delete(line)
      const isUndecided = isUnaware && (isOtherSupplier || isRepriced(line, priced))
      lines.update(call, line, { priced, status: isUndecided ? PRICED_LINE.unused : line.status })
    } else lines.create(call, { blockId: block.id, status: PRICED_LINE.unused, priced })
  }
  checkDropped(call, check, dropped)
  for (const line of dropped) lines.remove(call, line)
}

export function createPriceCheck(
  call: Call,
  { planId, isOffer = 0, isUpdate = 0 }: { planId: number; isOffer?: number; isUpdate?: number },
  contents: BlockContent[],
) {
  // `okWeight` can start at 0 without a recount: a new block has no stored lines to match, so its
  // lines come out unused.
  const check = priceChecks.create(call, {
    planId,
    isOffer,
    isUpdate,
    status: PLAN.draft,
    supplierNum: contents.length,
    purchaseWeight: 0,
    okWeight: 0,
    createBy: call.user.nickName,
  })
  for (const content of contents) storeBlock(call, check, content)
  call.touched.add(besides(planId))
  return { id: check.id }
}

export function addPriceCheck(call: Call) {
  const forms = readBlockForms(call)
  const plan = plans.own(call, forms[0].planId)
  const goodsOf = goodsOfPlan(call, plan.id)
  const contents = forms.map((form) => readBlock(call, form, goodsOf))
  // The blocks are read and checked before the first write, so a fault in the last one stores
  // nothing.
  checkBasis(call, plan, contents)
  return createPriceCheck(call, { planId: plan.id }, contents)
}

export function updatePriceCheck(call: Call) {
  const forms = readBlockForms(call)
  const check = priceChecks.own(call, forms[0].pricingId)
  call.subjects.add(check.id)
  // Every line passes its checks below, and that is what completes a supplier's quote.
  checkFlow.move(call, check, 'edit', { isUpdate: 0 })
  // With the stored lines at hand, a product that has left the plan can still be saved.
  const goodsOf = goodsOfPlan(call, check.planId, allLinesOf(call, check))
  const storedBlocks = blocksOf(call, check)
  const plan = plans.get(call, check.planId)

  // A stored block that no form mentions stays as it is.
  for (const form of forms) {
    const stored = storedBlocks.find((block) => block.id === form.id)
    if (form.id && !stored) refuse('核价单已被修改，请返回后重新打开')
    if (isLive(form)) {
      const content = readBlock(call, form, goodsOf, stored)
      checkBasis(call, plan, [content])
      storeBlock(call, check, content, stored)
    } else if (stored) {
      checkDropped(call, check, linesOf(call, stored))
      blocks.remove(call, stored)
    }
  }
  // Has to follow the loop, because the totals rest on the blocks and lines it leaves.
  recount(call, check)
  call.touched.add(besides(check.planId))
}

/** The copy has the same prices, and nothing decided. */
export function copyPriceCheck(call: Call) {
  const check = priceChecks.own(call, call.path.id)
  // Ids and status are left out, which makes `storeBlock` create the lines as unused.
  const contents = blocksOf(call, check).map(({ id, supplierId, memberFullname, remark }) => {
    const itemList = linesOf(call, { id }).map(({ priced }) => ({ priced }))
    return { supplierId, memberFullname, remark, itemList }
  })
  const copy = createPriceCheck(call, check, contents)
  // A source past its draft may only have remembered the periods its contract had before. The copy
  // is a draft and can follow the contract at once.
  catchUp(call, priceChecks.update(call, copy, { formerPeriods: check.formerPeriods }))
  return copy
}

export function removePriceChecks(call: Call) {
  for (const id of call.path.ids.split(',')) {
    const check = priceChecks.own(call, id)
    checkFlow.check(call, check, 'remove')
    // Asked even when no line is in use, unlike in `checkDropped`.
    checkSeen(call, besides(check.id), CHOICE_CHANGED)
    priceChecks.remove(call, check)
  }
}
