import type { Check } from '@common/check'
import type { Company } from '@common/company'
import type { Id } from '@common/protocol'
import {
  ENTERED_BY_HAND,
  figuresCheck,
  formTotal,
  type WarehouseOrderDraft,
  type WarehouseOrderParty,
} from '@common/warehouse'
import { dataOf } from '@/api/request'
import { addWarehouseOrder, getWarehouseOrder } from '@/api/warehouse'
import { useAssembled } from '@/composables/useRecord'
import { useSave } from '@/composables/useSave'
import { messageBar, toast, withLoading } from '@/kit/feedback'
import { navigateBack } from '@/kit/navigation'
import { useQuery } from '@/kit/page'
import { newestOnly } from '@/utils/async'
import type { StockSide } from './sides'

const blankOrder = (): WarehouseOrderDraft => ({
  warehouseId: null,
  warehouseName: null,
  supplierName: null,
  sellerContactTel: null,
  filePickerList: [],
  totalUnit: null,
  areaInfo: [],
  itemList: [],
})

interface Options {
  /** Before the checks of warehouse and rows. */
  checks?(order: WarehouseOrderDraft): Check[]
  onLoaded?(stored: WarehouseOrderDraft): unknown
}

/** A new warehouse order, or the one that the query's `id` names; `WarehouseOrderForm` shows it. */
export function useWarehouseOrderForm(side: StockSide, { checks, onLoaded }: Options = {}) {
  const { id } = useQuery()
  const readParty = newestOnly(side.readParty)

  async function partyFields(partyId: Id, fieldsOf: (party: Company) => WarehouseOrderParty) {
    const reply = await readParty(partyId)
    if (!reply) return
    const party = dataOf(reply)
    if (!party.contactsList?.length) messageBar.error(`请完善${side.role}联系人信息`)
    return fieldsOf(party)
  }

  const source = useAssembled(async (): Promise<WarehouseOrderDraft> => {
    if (!id) return blankOrder()
    const stored = dataOf(await getWarehouseOrder(id))
    onLoaded?.(stored)
    return { ...stored, areaInfo: side.storedRegion(stored) }
  })

  async function chooseParty({ id }: Company) {
    // Until the reply comes, a save would still name the former partner.
    const party = await withLoading(partyFields(id, side.chosen))
    const handChosen = { province: undefined, city: undefined, district: undefined }
    if (party) Object.assign(source.record!, handChosen, party)
  }

  const { save, saving } = useSave({
    checks: (order: WarehouseOrderDraft) => [
      ...(checks?.(order) ?? []),
      [order.warehouseName, `请选择仓库名称${side.mark}`],
      [order.itemList.length, `请选择产品${side.mark}`],
      figuresCheck(order.itemList, side.type),
    ],
    say: side.say,
    send: (order) =>
      (id ? side.update : addWarehouseOrder)({
        ...order,
        type: side.type,
        source: ENTERED_BY_HAND,
        itemList: order.itemList.map((row) => ({ ...row, totalPrice: formTotal(row, side.type) })),
      }),
    success: id ? '修改成功' : '新增成功',
    saySuccess: toast,
    after: () => navigateBack(),
  })

  return { side, source, chooseParty, save, saving }
}

export type WarehouseOrderFormState = ReturnType<typeof useWarehouseOrderForm>
