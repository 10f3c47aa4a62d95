import { z } from 'zod'
import { LARGEST_FIGURE, TOO_MUCH } from '@common/limits'
import { pick } from '@common/loose'
import type { PlanLine } from '@common/plan'
import { blankLine } from '@common/price-check'
import { recompute } from '@common/priced-line'
import { quoteChecks, relayTotals, type RelayLine } from '@common/relay'
import { users } from '../account/people'
import { contracts } from '../contracts/records'
import type { Call } from '../core/call'
import { field, insist, parse } from '../core/fields'
import { refuse } from '../core/reply'
import { besides } from '../core/saves'
import { partners } from '../partners/records'
import { plans, priceChecks, projects } from '../plans/records'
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
  call.touched.add(besides(relay.planId))
}

const ASKED = ['id', 'goodsCate', 'goodsMaterial', 'goodsSpec'] as const

/** A quote holds for the goods that were asked for, and its freight for the town. */
function isStillAsked(call: Call, { planProject, ...quoted }: RelayLine, line: PlanLine) {
  const { province, city } = projects.get(call, line.projectId)
  const isSameTown = planProject?.province === province && planProject.city === city
  return isSameTown && ASKED.every((field) => quoted[field] === line[field])
}

/** The quoted prices beside the buyer's own figures, among them the weight that it wants by now. */
function pricedLines(call: Call, relay: RelayRecord) {
  const plan = plans.get(call, relay.planId)
  const periods = contracts.get(call, plan.salesContractId).steelContractPricing
  const planLines = linesOfPlan(call, plan)
  return relay.itemList.flatMap((line) => {
    const wanted = planLines.find((planned) => isStillAsked(call, line, planned))
    if (!wanted) return []
    const priced = {
      ...blankLine(plan, wanted, periods),
      ...pick(line, ['goodsSteelmill', 'selfLiftPrice', 'freightPrice']),
    }
    recompute(priced)
    return { priced }
  })
}

/** The quote becomes a price check of the plan, which the buyer completes before its approval. */
export function sendQuote(call: Call) {
  const relay = relayFlow.move(call, receivedRelay(call, call.path.id), 'send')
  const itemList = pricedLines(call, relay)
  if (!itemList.length) refuse('对方已更改计划的产品或收货城市，该报价无法发送，请联系对方重新询价')

  const { planId, supplierId } = relay
  const asBuyer = { ...call, firmId: relay.firmId, user: users.get(call, relay.sysUserId) }
  const memberFullname = partners.get(call, supplierId).entName
  const check = createPriceCheck(asBuyer, { planId, isOffer: 1, isUpdate: 1 }, [
    { supplierId, memberFullname, remark: '', itemList },
  ])
  priceChecks.update(call, check, { createBy: call.user.nickName })
}
