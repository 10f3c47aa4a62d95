/*
 * Drives the picker through carrier, truck and driver, once for an order with freight and once for
 * one without. The helper openPicker stores a draft order whose single line has the given freight,
 * mounts the picker for it as the trader, and returns functions that tap, search and read the
 * names on screen.
 */
import { expect, test, vi } from 'vitest'
import { h } from 'vue'
import { PURCHASE_ORDER } from '@common/purchase-order'
import { TRUCKS } from '../../../../server/service/fleet/seed'
import { demoPartner } from '../../../../server/service/partners/demo'
import { PARTNERS } from '../../../../server/service/partners/seed'
import { demoOrder, demoOrderLine } from '../../../../server/service/purchase/demo'
import { testService } from '../../../../server/service/testing'
import { callAs, mountInPage } from '../../../../tests/support/mount'
import GysCarlist from './GysCarlist.vue'

const { demo, trader } = await testService()

async function openPicker(freight: number) {
  const itemList = [demoOrderLine('螺纹钢 HRB400E Φ20 北辰钢铁', 30, 3680, { freight })]
  const order = await demoOrder(demo, PURCHASE_ORDER.draft, { itemList })
  const onCustomerPicked = vi.fn()
  callAs(trader)
  const { screen, tap } = await mountInPage(
    () => () => h(GysCarlist, { modelValue: true, purchaseOrderId: order.id, onCustomerPicked }),
  )
  return {
    tap,
    picked: onCustomerPicked,
    // Reads the first text of each row, so the same helper gives carriers, trucks or drivers,
    // whichever step is showing.
    names: () => screen.findAll('.badge-row .texts > :first-child').map((name) => name.text()),
    async search(text: string) {
      await screen.find('input').setValue(text)
      await tap('搜索')
    },
  }
}

test('an order that pays freight offers its own carrier alone', async () => {
  const { id, entName, tel } = demoPartner(trader, PARTNERS.carrier)
  const { truckNum, drivers } = TRUCKS.usual
  const picker = await openPicker(85)
  expect(picker.names()).toEqual([entName])

  // One tap for each step. The picker must then have reported its choice exactly once, as the
  // match below also compares the number of calls.
  for (const name of [entName, truckNum, drivers[1]]) await picker.tap(name)
  expect(picker.picked.mock.calls).toMatchObject([
    [
      {
        carrierTenantId: id,
        entId: id,
        transportContactTel: tel,
        truckNum,
        driverName: drivers[1],
      },
    ],
  ])
})

test('otherwise all carriers are offered, and a plate is searched across them', async () => {
  const { carrier, truckNum } = TRUCKS.ofOtherCarrier
  const picker = await openPicker(0)
  expect(picker.names()).toEqual(expect.arrayContaining([PARTNERS.carrier, carrier]))

  await picker.tap(PARTNERS.carrier)
  // Leaves out the first two characters of the plate, so a part of it must be enough to find the
  // truck, even with another carrier chosen.
  await picker.search(truckNum.slice(2))
  await picker.tap(truckNum)
  // Its drivers work for the other carrier.
  expect(picker.names()).toEqual([])
  // Stepping back from the drivers must show the plate's search result again, not the chosen
  // carrier's own trucks.
  await picker.tap('上一步')
  expect(picker.names()).toEqual([truckNum])
  await picker.search('')
  expect(picker.names()).toContain(carrier)
})
