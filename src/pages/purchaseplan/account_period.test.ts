/*
 * Puts the stock picker and the plan's lines into one page, over a test service with one new
 * inbound order, and taps the same row twice.
 */
import { expect, test, vi } from 'vitest'
import { h, ref } from 'vue'
import type { PlanLineDraft } from '@common/plan'
import { testService } from '../../../server/service/testing'
import { demoInbound, demoWarehouse, inboundRow } from '../../../server/service/warehouse/demo'
import { callAs, mountInPage } from '../../../tests/support/mount'
import StockPicker from './account_period.vue'
import PlanLines from './plan/PlanLines.vue'

/**
 * vi.mock runs before the imports, so the function that its factory uses has to be hoisted as
 * well.
 */
const navigateBack = vi.hoisted(() => vi.fn())
vi.mock('@/kit/navigation', async (actual) => ({ ...(await actual()), navigateBack }))

const { trader } = await testService()

test('a tapped inbound row becomes one line of the plan below, however often it is tapped', async () => {
  const row = inboundRow(trader, '角钢 Q235B 50×5 北辰钢铁', 6.005, 4000)
  const { orderNo, itemList } = await demoInbound(trader, await demoWarehouse(trader, '新库'), [
    row,
  ])
  callAs(trader)
  const lines = ref<PlanLineDraft[]>([])
  // The picker gets no props: what it picks reaches `lines` through the update event of PlanLines.
  const { screen } = await mountInPage(() => () => [
    h(PlanLines, {
      stored: false,
      modelValue: lines.value,
      'onUpdate:modelValue': (changed) => (lines.value = changed),
    }),
    h(StockPicker),
  ])

  await screen.find('.list-card [aria-expanded]').trigger('click')
  const record = screen.find('.records .list-card')
  expect(record.text()).toContain(orderNo)
  await record.trigger('click')
  await record.trigger('click')

  // On an array toMatchObject compares the length too, so a second line from the second tap would
  // fail here.
  expect(lines.value).toMatchObject([
    { id: null, goodsSkuId: row.goodsSkuId, orderNoId: itemList[0].id, stockWeight: 6.005 },
  ])
  expect(screen.find('.goods-line').text()).toMatch(/库存单价\s*4000.00是否库存\s*是/)
  expect(navigateBack).toHaveBeenCalledOnce()
})
