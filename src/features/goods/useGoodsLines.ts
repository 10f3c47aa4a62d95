import { computed } from 'vue'
import { documentTotals, withFigures, type GoodsItem, type PickedGoods } from '@common/goods-line'
import { useLineRows, type LineRemovalOptions } from './useLineRows'

interface Options extends LineRemovalOptions<GoodsItem> {
  /** What a new line holds beside its goods and the figures of any document. */
  moreOf(goods: PickedGoods): Partial<GoodsItem>
}

const EMPTY_GOODS: GoodsItem = {
  id: null,
  goodsSkuId: null,
  goodsCate: '',
  goodsMaterial: '',
  goodsSpec: '',
  goodsSteelmill: '',
  preWeight: 0,
  unitPrice: 0,
  totalPrice: 0,
  remark: null,
}

/** What the lines of orders hold and those of contracts don't. */
export const NO_CHARGES = { freight: 0, sundryCharges: 0 }
export const EMPTY_LINE: GoodsItem = { ...EMPTY_GOODS, ...NO_CHARGES }

/** The goods lines of a form. `lines` answers its reactive list, which is changed in place. */
export function useGoodsLines(lines: () => GoodsItem[], { moreOf, ...removal }: Options) {
  const rows = useLineRows(lines, removal)

  function add(goods: PickedGoods) {
    const { id: goodsSkuId, goodsCate, goodsMaterial, goodsSpec } = goods
    const names = { goodsSkuId, goodsCate, goodsMaterial, goodsSpec }
    rows.add({ ...EMPTY_GOODS, ...names, ...moreOf(goods) })
  }

  return {
    add,
    remove: rows.remove,
    /** Copies of the lines with their figures: to show and to send, while inputs write the lines. */
    priced: computed(() => lines().map(withFigures)),
    totals: computed(() => documentTotals(lines())),
  }
}
