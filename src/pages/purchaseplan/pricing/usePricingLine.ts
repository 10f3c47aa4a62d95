import { addDate, today } from '@common/days'
import { decimal, myFixed, toNumber } from '@common/decimal'
import { pricedLineChecks } from '@common/price-check'
import { pricedContent, type CollectionPeriod, type PricingLine } from '@common/priced-line'
import { useLineEditor } from '@/composables/useLineEditor'
import { useQuery } from '@/kit/page'

const ZERO_WHEN_EMPTY = [
  'selfLiftPrice',
  'freightPrice',
  'netPrice',
  'floatPrice',
  'rate',
  'purchasePrice',
  'costPrice',
  'averageNetProfit',
] as const

function countedFromToday(period: CollectionPeriod): CollectionPeriod {
  const contractDays = toNumber(period.contractDays)
  return {
    contractNumber: period.contractNumber,
    contractDays,
    // As if typed, so that a stored share of 0 is not taken for a refused one.
    contractProportion: String(period.contractProportion ?? ''),
    collectionTime: addDate(today(), contractDays),
    collectionMoney: myFixed(toNumber(period.collectionMoney), 2),
    collectionCost: myFixed(toNumber(period.collectionCost), 2),
  }
}

/** The line on its editor page. Whenever it was priced before, it is now priced for today. */
export function usePricingLine() {
  const { cIndex = '', pid = '' } = useQuery()

  const line = useLineEditor({
    event: 'updateData',
    empty: {} as PricingLine,
    checks: pricedLineChecks,
    result: (line) => ({
      ...pricedContent(line),
      id: line.id,
      // The form would ask for it without naming the line.
      freightPrice: line.freightPrice || 0,
      costPrice: toNumber(line.costPrice),
      netProfitPrice: toNumber(line.netProfitPrice),
      averageNetProfit: toNumber(line.averageNetProfit),
      showDetail: true,
      cIndex,
      pid,
    }),
  })

  line.purchaseTime = today()
  line.steelContractPricing = line.steelContractPricing?.map(countedFromToday) ?? []
  line.statementPrice ||= decimal(line.unitPrice).times(decimal(line.weight)).toNumber()
  for (const field of ZERO_WHEN_EMPTY) line[field] ||= 0
  return line
}
