import { reactive } from 'vue'
import { isServed } from '@common/purchase-order'
import { perLoadingField } from '@common/requirement'
import { deliver } from '@/api/express/require'
import type { GoodsItem } from '@/api/goodsitem'
import { getPurchaseorder, type PurchaseOrder } from '@/api/purchaseorder'
import { loadingChecks } from '@/components/transport/loading-checks'
import { useRecord } from '@/composables/useRecord'
import { useSave, type Check } from '@/composables/useSave'
import { messageBar, toastSuccess, withLoading } from '@/kit/feedback'
import { redirectTo } from '@/kit/navigation'

const regionChecks = ({ receiveAddressList }: PurchaseOrder) =>
  receiveAddressList.flatMap((address): Check[] => [
    [address.receiveProvince, '请选择收货地址省份'],
    [address.receiveCity, '请选择收货地址市/区/县'],
    [address.receiveDistrict, '请选择收货地址区/县'],
  ])

/**
 * The form that publishes an order's delivery. The order's lines and addresses are edited in
 * place; nothing of that is saved back to the order.
 */
export function usePublication(purchaseId: string) {
  const source = useRecord(() => getPurchaseorder(purchaseId), { once: true })
  const form = reactive({ ...perLoadingField(() => ''), remark: '' })

  /** An address goes with the last line of its project. */
  function removeLine(order: PurchaseOrder, line: GoodsItem) {
    order.itemList = order.itemList.filter((other) => other !== line)
    order.receiveAddressList = order.receiveAddressList.filter((address) =>
      isServed(address, order.itemList),
    )
    toastSuccess('删除成功')
  }

  const delivery = (order: PurchaseOrder) => ({
    externalCode: order.id,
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
    receiveAddressList: order.receiveAddressList,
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
