/*
 * Builds the actions for one order from its id. Editing only navigates; the others send a call
 * through useSave and say what comes after it, which is another page or, for a refund with return,
 * onChanged.
 */
import {
  autoPurchaseOffset,
  autoPurchaseTuiBu,
  checkDeliverGoods,
  returnGoods,
  verifyMultiplePurchaseorderTosale,
} from '@/api/purchaseorder'
import { useSave } from '@/composables/useSave'
import { navigateTo, redirectTo } from '@/kit/navigation'

/** The operations on an order that need no sheet. */
export const useOrderSteps = (id: number, onChanged: () => void) => ({
  edit: () => navigateTo('/pages/purchase/purchase-edit/purchase-edit', { orderId: id }),

  deliver: useSave({
    send: () => checkDeliverGoods(id),
    prepares: true,
    after: () => navigateTo('/pages/purchaseplan/purchase-shipment', { purchaseId: id }),
  }).save,

  sell: useSave({
    send: () => verifyMultiplePurchaseorderTosale([id]),
    prepares: true,
    // The next page gets what the service has answered, whereas deliver passes on the order's own
    // id.
    after: ({ data }) => redirectTo('/pages/purchaseplan/salesOrder', { data }),
  }).save,

  offset: useSave({
    question: { title: '是否确认订单冲抵操作？' },
    send: () => autoPurchaseOffset(id),
    success: '操作成功',
    after: () => redirectTo('/pages/purchase/order/order'),
  }).save,

  retrieve: useSave({
    question: { title: '是否确认订单退货&补货操作？' },
    send: () => autoPurchaseTuiBu(id),
    success: '操作成功',
    after: () => redirectTo('/pages/purchase/purchaseretrieve/purchaseretrieve'),
  }).save,

  returnGoods: useSave({
    question: { title: '是否确认此订单退款并退货?' },
    // This is the imported call, not the property being defined: a key of an object literal is no
    // name in scope.
    send: () => returnGoods(id),
    success: '设置退款退货成功',
    after: onChanged,
  }).save,
})
