import { z } from 'zod'
import { LARGEST_FIGURE, TOO_MUCH } from '@common/limits'
import { pick } from '@common/loose'
import { blankLine } from '@common/price-check'
import { recompute } from '@common/priced-line'
import { quoteChecks, relayTotals } from '@common/relay'
import { users } from '../account/people'
import { contracts } from '../contracts/records'
import type { Call } from '../core/call'
import { field, insist, parse } from '../core/fields'
import { refuse } from '../core/reply'
import { partners } from '../partners/records'
import { plans, priceChecks } from '../plans/records'
import { linesOfPlan } from '../plans/views'
import { createPriceCheck } from '../pricing/editing'
import { receivedRelay, relayFlow, type RelayRecord } from './records'

const quoteForm = z.object({
  id: field.id,
  goodsSteelmill: field.text,
  selfLiftPrice: field.number,
  freightPrice: field.number,
})

/** The whole relay comes back, and only each line's origin and prices are taken from it. */
export function saveQuote(call: Call) {
  const relay = receivedRelay(call, call.input.relayId)
  relayFlow.check(call, relay, 'quote')
  const quotes = parse(field.list(quoteForm), call.input.itemList)
  const itemList = relay.itemList.map((line) => {
    const quote = quotes.find(({ id }) => id === line.id) ?? refuse('请为每项产品报价')
    return { ...line, ...quote, id: line.id }
  })
  insist(itemList.flatMap(quoteChecks))
  if (relayTotals(itemList).totalPrice > LARGEST_FIGURE) refuse(TOO_MUCH)
  relayFlow.move(call, relay, 'quote', { itemList })
}

/** The quote beside the buyer's own figures, for those of its goods that the plan still wants. */
function pricedLines(call: Call, relay: RelayRecord) {
  const plan = plans.get(call, relay.planId)
  const periods = contracts.get(call, plan.salesContractId).steelContractPricing
  const planLines = linesOfPlan(call, plan)
  return relay.itemList.flatMap((line) => {
    const wanted = planLines.find(
      ({ id, goodsCate, goodsSpec }) =>
        id === line.id && goodsCate === line.goodsCate && goodsSpec === line.goodsSpec,
    )
    if (!wanted) return []
    const priced = {
      ...blankLine(plan, wanted, periods),
      ...pick(line, ['goodsMaterial', 'goodsSteelmill', 'weight', 'selfLiftPrice', 'freightPrice']),
    }
    recompute(priced)
    return { priced }
  })
}

/** The quote becomes a price check of the plan, which the buyer completes before its approval. */
export function sendQuote(call: Call) {
  const relay = relayFlow.move(call, receivedRelay(call, call.path.id), 'send')
  const itemList = pricedLines(call, relay)
  if (!itemList.length) refuse('对方已更换计划中的产品，该报价无法发送')

  const { planId, supplierId } = relay
  const asBuyer = { ...call, firmId: relay.firmId, user: users.get(call, relay.sysUserId) }
  const memberFullname = partners.get(call, supplierId).entName
  const check = createPriceCheck(asBuyer, { planId, isOffer: 1, isUpdate: 1 }, [
    { supplierId, memberFullname, remark: '', itemList },
  ])
  priceChecks.update(call, check, { createBy: call.user.nickName })
}
