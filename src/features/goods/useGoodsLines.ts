import { computed } from 'vue'
import { documentTotals, withFigures, type GoodsItem, type PickedGoods } from '@common/goods-line'
import { useLineRemoval, type RemovalOptions } from './useLineRemoval'

export type GoodsLineOptions = RemovalOptions<GoodsItem>

export const EMPTY_LINE: GoodsItem = {
  id: null,
  goodsSkuId: null,
  goodsCate: '',
  goodsMaterial: '',
  goodsSpec: '',
  goodsSteelmill: '',
  preWeight: 0,
  unitPrice: 0,
  freight: 0,
  sundryCharges: 0,
  totalPrice: 0,
  remark: null,
}

const newLine = ({ id, goodsCate, goodsMaterial, goodsSpec }: PickedGoods): GoodsItem => ({
  ...EMPTY_LINE,
  goodsSkuId: id,
  goodsCate,
  goodsMaterial,
  goodsSpec,
})

/** The goods lines of a form. `lines` answers its reactive list, which is changed in place. */
export function useGoodsLines(lines: () => GoodsItem[], options: GoodsLineOptions) {
  const add = (goods: PickedGoods) => void lines().push(newLine(goods))

  return {
    add,
    remove: useLineRemoval(lines, options),
    /** Copies of the lines with their figures: to show and to send, while inputs write the lines. */
    priced: computed(() => lines().map(withFigures)),
    totals: computed(() => documentTotals(lines())),
  }
}
