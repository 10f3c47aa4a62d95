/*
 * Runs the form for creating or changing a warehouse order, with the differences between inbound
 * and outbound taken from `side`. The query's `id` decides between a blank order and a stored one,
 * and later between adding and updating. Choosing a party and editing rows change the loaded
 * record, and that record is checked and sent on saving.
 */
import type { Check } from '@common/check'
import type { Company } from '@common/company'
import {
  ENTERED_BY_HAND,
  figuresChecks,
  formTotal,
  type WarehouseOrderDraft,
} from '@common/warehouse'
import { dataOf } from '@/api/request'
import { addWarehouseOrder, getWarehouseOrder } from '@/api/warehouse'
import { useChoice } from '@/composables/useChoice'
import { useFormRows } from '@/composables/useFormRows'
import { useAssembled } from '@/composables/useRecord'
import { useSave } from '@/composables/useSave'
import { messageBar, toast } from '@/kit/feedback'
import { navigateBack } from '@/kit/navigation'
import { useQuery } from '@/kit/page'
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
  /**
   * Called for a stored order before its region is worked out, so changes made to the order here
   * still reach the form.
   */
  onLoaded?(stored: WarehouseOrderDraft): unknown
}

/** A new warehouse order, or the one that the query's `id` names; `WarehouseOrderForm` shows it. */
export function useWarehouseOrderForm(side: StockSide, { checks, onLoaded }: Options = {}) {
  const { id } = useQuery()

  const source = useAssembled(async (): Promise<WarehouseOrderDraft> => {
    if (!id) return blankOrder()
    const stored = dataOf(await getWarehouseOrder(id))
    onLoaded?.(stored)
    return { ...stored, areaInfo: side.storedRegion(stored) }
  })

  // The picked entry serves just for its id; the full company is read again before its fields are
  // filled in.
  const chooseParty = useChoice(
    ({ id }: Company) => side.readParty(id),
    (party) => {
      // This is a warning and does not stop the choice: the party is filled in with empty contact
      // fields.
      if (!party.contactsList?.length) messageBar.error(`请完善${side.role}联系人信息`)
      // Clears the region parts left from an earlier choice. It precedes the party's fields in the
      // merge, so those would win.
      const handChosen = { province: undefined, city: undefined, district: undefined }
      Object.assign(source.record!, handChosen, side.chosen(party))
    },
  )

  const { add: addRow, remove: removeRow } = useFormRows(() => source.record!.itemList)

  const { save, saving } = useSave({
    checks: (order: WarehouseOrderDraft) => [
      ...(checks?.(order) ?? []),
      [order.warehouseName, `请选择仓库名称${side.mark}`],
      [order.itemList.length, `请选择产品${side.mark}`],
      ...figuresChecks(order.itemList, side.type),
    ],
    say: side.say,
    // Type, source and row totals are set after the spreads, so values that a stored order brought
    // along are replaced.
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

  return { side, source, chooseParty, addRow, removeRow, save, saving }
}

export type WarehouseOrderFormState = ReturnType<typeof useWarehouseOrderForm>
