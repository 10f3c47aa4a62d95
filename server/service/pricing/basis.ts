import type { Period } from '@common/contract'
import { toNumber } from '@common/decimal'
import { OUTDATED } from '@common/protocol'
import { contracts } from '../contracts/records'
import type { Call } from '../core/call'
import { refuse } from '../core/reply'
import { besides, isOutdated } from '../core/saves'
import { lineKind } from '../goods-lines/lines'
import { checkSources } from '../goods-lines/sources'
import type { Plan } from '../plans/records'
import type { PricedLine } from './records'

export const asText = (periods: Pick<Period, 'contractDays' | 'contractProportion'>[]) =>
  periods
    .map((period) => `${toNumber(period.contractDays)}天${toNumber(period.contractProportion)}%`)
    .join('、')

/**
 * A price check begins with the plan's lines and with the periods of its sales contract. Other periods
 * may be typed, but only by somebody who knows those that the contract has now.
 */
export function checkBasis(
  call: Call,
  plan: Plan,
  contents: { itemList: { id?: number | null; priced: PricedLine }[] }[],
) {
  const added = contents
    .flatMap(({ itemList }) => itemList)
    .flatMap(({ id, priced }) => (id ? [] : [priced]))
  // What the price check holds already can be copied there, even if the plan has dropped it.
  const planned = added.filter(({ planItemId }) => lineKind().find(call, planItemId))
  checkSources(
    call,
    planned.map((line) => ({ ...line, id: line.planItemId })),
    '采购计划',
  )

  const contract = contracts.get(call, plan.salesContractId)
  const agreed = asText(contract.steelContractPricing)
  const isAsAgreed = added.every((line) => asText(line.steelContractPricing) === agreed)
  const periods = besides(contract.id)
  // Where the form has not read this contract, the plan may have been given it since.
  const isUnaware = isOutdated(call, periods in call.seen ? periods : plan.id)
  if (agreed && !isAsAgreed && isUnaware) {
    refuse(`销售合同的账期现在是${agreed}，请照此修改，或重新打开后再操作`, OUTDATED)
  }
}
