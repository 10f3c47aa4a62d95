/*
 * Reads a purchase order, cuts it down to what can still be published, and sends that as a
 * delivery. The record in `source` doubles as the editable list of lines and addresses, while
 * `form` holds the loading details and the remark. Reading fills both, removing a line also prunes
 * the addresses, and publishing checks both before it builds the request from them.
 */
import { reactive } from 'vue'
import { shownAddresses } from '@common/address'
import type { Check } from '@common/check'
import type { GoodsItem } from '@common/goods-line'
import {
  isServed,
  projectNameOf,
  type PurchaseOrder,
  type ReceiveAddress,
} from '@common/purchase-order'
import { perLoadingField, publishableLines, unpublishedWeight } from '@common/requirement'
import { deliver, getPurchaseorder } from '@/api/purchaseorder'
import { useFormRows } from '@/composables/useFormRows'
import { useRecord } from '@/composables/useRecord'
import { useSave } from '@/composables/useSave'
import { loadingChecks } from '@/features/transport/loading-checks'
import { messageBar, toastSuccess, withLoading } from '@/kit/feedback'
import { redirectTo } from '@/kit/navigation'

/**
 * Gives three checks per address, in the order province, city, district; without addresses it adds
 * none.
 */
const regionChecks = ({ receiveAddressList }: PurchaseOrder) =>
  receiveAddressList.flatMap((address): Check[] => [
    [address.receiveProvince, '请选择收货地址省份'],
    [address.receiveCity, '请选择收货地址市/区/县'],
    [address.receiveDistrict, '请选择收货地址区/县'],
  ])

/** An address goes with the last line of its project. */
function dropAddressesOf(gone: GoodsItem[], order: PurchaseOrder) {
  // The gone lines must already be out of `order.itemList`, or their addresses still count as
  // served. With two lines for one project, deleting the first keeps the address and deleting the
  // second drops it. An address that served none of the gone lines stays.
  order.receiveAddressList = order.receiveAddressList.filter(
    (address) => isServed(address, order.itemList) || !isServed(address, gone),
  )
}

/** The form starts from what earlier deliveries have left of the order. */
function keepUnpublished(order: PurchaseOrder) {
  // Kept aside because `itemList` is replaced next, and the full list is needed afterwards to tell
  // which addresses lost their lines.
  const ordered = order.itemList ?? []
  order.itemList = publishableLines(order.status, ordered).map((line) => ({
    ...line,
    preWeight: unpublishedWeight(line),
    projectName: projectNameOf(line, order.steelPurchasePlanProject),
  }))
  order.receiveAddressList = shownAddresses(order.receiveAddressList)
  // The full list also contains lines that were kept, which does no harm: an address that a
  // remaining line uses passes the first test.
  dropAddressesOf(ordered, order)
}

/**
 * The region is sent twice, as three fields and as one list in the order province, city, district.
 */
const withAreaInfo = (address: ReceiveAddress) => ({
  ...address,
  publishReceiveAreaInfo: [address.receiveProvince, address.receiveCity, address.receiveDistrict],
})

/**
 * The form that publishes an order's delivery. The order's lines and addresses are edited in
 * place; nothing of that is saved back to the order.
 */
export function usePublication(purchaseId: string) {
  const form = reactive({ ...perLoadingField(() => ''), remark: '' })
  const source = useRecord(() => getPurchaseorder(purchaseId), {
    once: true,
    // This writes over the lines, the addresses and the remark, so it belongs before any editing.
    onRead(order) {
      keepUnpublished(order)
      form.remark = order.remark ?? ''
    },
  })

  const { remove: removeLine } = useFormRows(() => source.record!.itemList, {
    onRemoved(line) {
      dropAddressesOf([line], source.record!)
      toastSuccess('删除成功')
    },
  })

  // The form and the request name several fields differently: `pushTel` goes out as `pushMobile`,
  // and `shipperTel` as `deliverMobile`.
  const delivery = (order: PurchaseOrder) => ({
    externalCode: purchaseId,
    pushCompany: form.pushCompany,
    pushName: form.pushName,
    pushMobile: form.pushTel,
    publishEndTime: form.publishEndTime,
    deliverProvince: form.publishDeliverProvince,
    deliverCity: form.publishDeliverCity,
    deliverDistrict: form.publishDeliverDistrict,
    deliverAddress: form.publishDeliverAddress,
    deliverTime: form.publishDeliverTime,
    deliverName: form.shipperName,
    deliverMobile: form.shipperTel,
    steelItemList: order.itemList,
    receiveAddressList: order.receiveAddressList.map(withAreaInfo),
    remark: form.remark,
  })

  const { save, saving } = useSave({
    checks: (order: PurchaseOrder) => [
      ...loadingChecks(form, {
        shipperName: '请输入装货经办人',
        shipperTel: '请输入装货经办人手机号',
      }),
      ...regionChecks(order),
    ],
    say: messageBar.error,
    send: (order) => withLoading(deliver(delivery(order)), '数据提交中'),
    success: '发布成功',
    after: () => redirectTo('/pages/express/orderneeds/orderneeds'),
  })

  return { source, form, removeLine, publish: save, publishing: saving }
}
