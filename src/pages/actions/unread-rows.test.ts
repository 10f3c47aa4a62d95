/*
 * Checks that an action which goes by a page's separately loaded rows opens nothing before those
 * rows have arrived. Each scene pairs a page and a record with a pattern for the URL of its rows.
 * The test holds back the matching requests, taps, expects the loading notice, then lets them
 * through and expects the real question.
 */
import { createPinia, setActivePinia } from 'pinia'
import { expect, test, vi } from 'vitest'
import { h } from 'vue'
import { PURCHASE_ORDER } from '@common/purchase-order'
import { WORK_ORDER } from '@common/work-order'
import { purchaseOrders } from '@server/service/purchase/records'
import { testService } from '@server/service/testing'
import { workOrders } from '@server/service/work-orders/records'
import { dismissQuestion } from '@/kit/feedback'
import { callAs, mountInPage } from '../../../tests/support/mount'
import OrderPage from '../purchase/purchase-detail/purchase-detail.vue'
import WorkOrderPage from '../workorder/detail.vue'

const { context, trader } = await testService()

const ofWorkOrder = {
  page: WorkOrderPage,
  record: workOrders.first(context, { status: WORK_ORDER.unassigned })!,
  rows: /workorderitem/,
}
const ofOrder = {
  page: OrderPage,
  record: purchaseOrders.first(context, { status: PURCHASE_ORDER.awaitsDelivery })!,
  rows: /listWaybillByPurchaseOrder/,
}

test.each([
  { ...ofWorkOrder, taps: ['关闭工单'], opens: '是否确认关闭工单？' },
  { ...ofOrder, taps: ['操作', '退款退货'], opens: '是否确认此订单退款并退货?' },
  { ...ofOrder, taps: ['操作', '修改状态'], opens: '部分销售' },
])('$taps waits until the user can see what it goes by', async (scene) => {
  const { page, record, rows, taps, opens } = scene
  setActivePinia(createPinia())
  // A promise runs its callback at once, so this is replaced by resolve before any request is
  // sent.
  let answer = () => {}
  const held = new Promise<void>((resolve) => (answer = resolve))
  callAs({
    async send(method, url, data) {
      if (rows.test(url)) await held
      return trader.send(method, url, data)
    },
  })
  const { screen, tap } = await mountInPage(() => () => h(page), { id: String(record.id) })
  async function act() {
    for (const text of taps) await tap(text)
  }
  // Retried until the taps go through, as the buttons may not be there yet just after mounting.
  await vi.waitFor(act)
  expect(screen.text()).toContain('正在加载，请稍候')
  expect(screen.text()).not.toContain(opens)

  answer()
  // The taps are repeated inside the wait, because a tap made before the rows arrive ends in the
  // loading notice.
  await vi.waitFor(async () => {
    await act()
    expect(screen.text()).toContain(opens)
  })
  dismissQuestion()
})
