import { z } from 'zod'
import { documentTotals, withFigures, type LineTerms } from '@common/goods-line'
import { LARGEST_FIGURE, TOO_MUCH } from '@common/limits'
import { field, parse } from '../core/fields'
import { refuse } from '../core/reply'

/** What may be typed on any goods line. Owners extend it with fields of their own. */
export const goodsLine = z.object({
  id: field.id,
  goodsSkuId: field.id,
  goodsCate: field.text,
  goodsMaterial: field.text,
  goodsSpec: field.text,
  goodsSteelmill: field.text,
  preWeight: field.tonnes,
  unitPrice: field.amount,
  remark: field.text,
})

/** A line that is bought with freight, sundry charges and an adjustment. */
export const chargedLine = goodsLine.extend({
  freight: field.amount,
  sundryCharges: field.amount,
  sdjustPrice: field.number,
})

/** The `itemList` of a body, with figures that are ours, whatever the form had computed. */
export function parseLines<Line extends LineTerms>(line: z.ZodType<Line>, body: unknown) {
  const { itemList } = parse(z.object({ itemList: field.list(line) }), body)
  if (documentTotals(itemList).totalTotalPrice > LARGEST_FIGURE) refuse(TOO_MUCH)
  return itemList.map(withFigures)
}

/** A line of one of these shapes, as `parseLines` answers it. */
export type LineOf<Schema extends z.ZodType<LineTerms>> = ReturnType<
  typeof withFigures<z.output<Schema>>
>
