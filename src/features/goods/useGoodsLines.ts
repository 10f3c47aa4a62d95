import { computed } from 'vue'
import { documentTotals, withFigures, type GoodsItem, type PickedGoods } from '@common/goods-line'
import { delGoodsitem } from '@/api/goodsitem'
import { useBusy } from '@/composables/useBusy'
import { confirm, toast } from '@/kit/feedback'

export interface GoodsLineOptions {
  /** Asked before a line is removed. */
  question: Parameters<typeof confirm>[0]
  /**
   * A stored line is deleted on the service at once, and not with the next save. Never for a new
   * record: lines that were copied into it still carry the ids of their source.
   */
  deleteAtOnce?: boolean
  onRemoved?(line: GoodsItem): unknown
  onCancelled?(): unknown
}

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
  const { question, deleteAtOnce, onRemoved, onCancelled } = options

  const add = (goods: PickedGoods) => void lines().push(newLine(goods))

  const { run: remove } = useBusy(async (line: GoodsItem) => {
    if (!(await confirm(question))) return onCancelled?.()
    if (deleteAtOnce && line.id) {
      const { code, msg } = await delGoodsitem(line.id)
      if (code !== 200) return toast(msg || '删除失败')
    }
    const at = lines().indexOf(line)
    if (at >= 0) lines().splice(at, 1)
    onRemoved?.(line)
  })

  return {
    add,
    remove,
    /** Copies of the lines with their figures: to show and to send, while inputs write the lines. */
    priced: computed(() => lines().map(withFigures)),
    totals: computed(() => documentTotals(lines())),
  }
}
