import { computed } from 'vue'
import { shownAddresses } from '@common/address'
import { joinedOnce } from '@common/loose'
import type { Id } from '@common/protocol'
import { getPurchaseorder } from '@/api/purchaseorder'
import { dataOf } from '@/api/request'
import type { RecordSource } from '@/composables/useRecord'
import { useRelatedRows } from '@/composables/useRelatedRows'

/** The companies that an order's goods go to, as one text. Several sites may be one company's. */
export const receiversOf = (addresses?: { receiveCompany: string; removed?: number }[] | null) =>
  joinedOnce(
    shownAddresses(addresses).map((address) => address.receiveCompany),
    ' / ',
  )

/** The purchase order of the record on a detail page, which is shown without waiting for it. */
export function useOrderOf(source: RecordSource<{ purchaseOrderId?: Id | null }>) {
  const related = useRelatedRows(
    () => source.record,
    async (record) =>
      record?.purchaseOrderId ? [dataOf(await getPurchaseorder(record.purchaseOrderId))] : [],
  )
  const order = computed(() => related.rows.at(0))
  const receivers = computed(() => receiversOf(order.value?.receiveAddressList))
  return { related, order, receivers }
}
