import type { Credit } from '@common/credit'
import type { GridFigure } from '@/components/record/FigureGrid.vue'
import { money } from '@/utils/format'

type Amount = keyof Credit & `${string}Price`

/** A credit's amounts under the given labels. Its balance stands out. */
export const creditFigures = (credit: Credit, amounts: Record<string, Amount>) =>
  Object.entries(amounts).map(([label, amount]): GridFigure => [
    label,
    money(credit[amount]) || '暂无',
    amount === 'balancePrice',
  ])
