/*
 * These tests correct an order after its delivery was published and check where its trucks then go
 * and whom their papers name. Each starts from onTheRoad, which publishes an order for two sites,
 * sends a truck to each, and returns helpers that change the order (correct) or the requirement
 * (type). The results are read back from the waybills. What matters is the sequence of corrections
 * and typed changes, since each is judged against what the requirement followed before.
 */
import { expect, test } from 'vitest'
import { timestamp } from '@common/days'
import type { DeliveryReceipt, DeliveryReceiptRow } from '@common/delivery-receipt'
import { pick } from '@common/loose'
import { PURCHASE_ORDER, type PurchaseOrder, type ReceiveAddress } from '@common/purchase-order'
import { loadingAddress, unloadingAddress, type Requirement } from '@common/requirement'
import { WAYBILL } from '@common/waybill'
import { ORDER_PATH } from '../purchase/records'
import { testService } from '../testing'
import { demoDispatch, demoFinish, demoPublish, orderForTwoSites } from '../transport/demo'
import { REQUIREMENT_PATH, requirements } from '../transport/records'
import { tripOf, type Trip } from './demo'
import { WAYBILL_PATHS as PATHS, waybills } from './records'

const { demo, trader } = await testService()

/**
 * The sites' project ids. The requirements and trucks in onTheRoad stand in this order, East
 * first.
 */
const EAST = 1
const WEST = 2

/** Two sites, and a truck on its way to each. */
async function onTheRoad() {
  const order = await orderForTwoSites(demo)
  const requireIds = await demoPublish(trader, order)
  const trips: Trip[] = []
  // The trucks are dispatched one by one, so that each trip stands at the place of its
  // requirement.
  for (const id of requireIds) trips.push(tripOf(trader, await demoDispatch(trader, id)))
  const [toEast, toWest] = trips

  /** Saves the order with its lines' sites, and with what is corrected of each site's address. */
  async function correct(sites: number[], addresses: Record<number, Partial<ReceiveAddress>> = {}) {
    // The order is reopened first and read again, so that the edit starts from its present state,
    // earlier corrections included.
    await trader.post(`${ORDER_PATH}/edit`, { id: order.id, status: PURCHASE_ORDER.reopened })
    const now = await trader.get<PurchaseOrder>(`${ORDER_PATH}/${order.id}`)
    // Sites are given to the lines by position. Both addresses are sent even if no line goes to
    // one of them: the order's present one, else the one first ordered, with the corrections laid
    // over it.
    await trader.post(`${ORDER_PATH}/purchaseOrderEdit`, {
      ...now,
      itemList: now.itemList.map((line, at) => ({ ...line, projectId: sites[at] })),
      receiveAddressList: order.receiveAddressList.map((address) => ({
        ...(now.receiveAddressList.find((one) => one.projectId === address.projectId) ?? address),
        ...addresses[address.projectId!],
      })),
    })
  }
  const type = async (id: number, changes: Partial<Requirement>) =>
    trader.put(REQUIREMENT_PATH, {
      ...(await trader.get<Requirement>(`${REQUIREMENT_PATH}/${id}`)),
      ...changes,
    })
  /** Where the trucks go, by their waybills. */
  const destinations = async () => {
    // The district that both sites share is cut off, so an address in another town would still
    // show in full.
    const details = await Promise.all(trips.map((trip) => trip.read()))
    return details.map(({ model }) => model.receiveAddress.replace('上海市浦东新区', ''))
  }
  return { order, requireIds, toEast, toWest, correct, type, destinations }
}

test('trucks go where the order sends their goods, once these all have another site', async () => {
  const { requireIds, correct, type, destinations } = await onTheRoad()
  const [eastId] = requireIds

  // Half of the goods stay, and so does the truck.
  await correct([WEST, WEST, EAST], { [EAST]: { receiveAddress: '东区2号' } })
  expect(await destinations()).toEqual(['东区2号', '西区工地'])

  // The typed gate differs from the address last followed, so the next correction of the same site
  // passes it by.
  await type(eastId, { publishReceiveAddress: '东区东门', consigneeName: '门卫' })
  await correct([EAST, WEST, EAST], { [EAST]: { receiveAddress: '东区3号' } })
  expect(await destinations()).toEqual(['东区东门', '西区工地'])

  // Now all goods of each requirement change sites, so the trucks swap. The gate and the person
  // typed for the old site are dropped, and the correction that the gate held back shows on the
  // other truck.
  await correct([WEST, EAST, WEST])
  expect(await destinations()).toEqual(['西区工地', '东区3号'])
  expect(await trader.get(`${REQUIREMENT_PATH}/${eastId}`)).toMatchObject({
    projectName: '西区',
    consigneeName: '周海',
  })

  await correct([EAST, WEST, EAST])
  expect(await destinations()).toEqual(['东区3号', '西区工地'])
  // One truck moves here, while the other stays with its site and only follows the new address.
  await correct([WEST, WEST, WEST], { [WEST]: { receiveAddress: '西区2号' } })
  expect(await destinations()).toEqual(['西区2号', '西区2号'])
})

const GATE = { publishReceiveAddress: '东门', consigneeName: '门卫' }
/**
 * An order may name just a province. Districts are compared by their beginnings, so a full
 * district still lies within it.
 */
const PROVINCE_ONLY = { receiveCity: '', receiveDistrict: '' }
const NEW_SITE = ['江苏省苏州市昆山市东区2号', '周海']

// Each row gives a label, what the order says first, what is typed, and the address and receiver
// expected. Only a place typed in a third district survives, since it was never within the old
// site's district.
test.each([
  ['a gate', {}, GATE, NEW_SITE],
  ['a person', {}, { consigneeName: '门卫' }, NEW_SITE],
  ['the missing district', PROVINCE_ONLY, { publishReceiveDistrict: '浦东新区' }, NEW_SITE],
  [
    'a place in a third district',
    {},
    { ...GATE, publishReceiveDistrict: '闵行区' },
    ['上海市闵行区东门', '门卫'],
  ],
])('a site moves to another town after somebody typed %s', async (...row) => {
  const [, ordered, typed, destination] = row
  const { requireIds, toEast, correct, type } = await onTheRoad()
  const correctEast = (address: Partial<ReceiveAddress>) =>
    correct([EAST, WEST, EAST], { [EAST]: address })
  await correctEast(ordered)
  await type(requireIds[0], typed)
  // A correction within the district comes first. Typed entries must outlast it, and the move to
  // another town must then be judged against this newer address.
  await correctEast({ receiveAddress: '东区2号' })
  await correctEast({ receiveProvince: '江苏省', receiveCity: '苏州市', receiveDistrict: '昆山市' })
  const { model, require } = await toEast.read()
  expect([model.receiveAddress, require.consigneeName]).toEqual(destination)
})

test('an order that leaves the district out sends the goods to no other town', async () => {
  const { requireIds, correct, type, destinations } = await onTheRoad()
  await type(requireIds[0], GATE)
  // The province alone contains the former district, so this counts as the same place and the
  // typed gate holds.
  await correct([EAST, WEST, EAST], { [EAST]: PROVINCE_ONLY })
  expect((await destinations())[0]).toBe('东门')
})

test.each([
  ['signed for', WAYBILL.signed, {}, '东区2号'],
  ['irregular', WAYBILL.irregular, {}, '东区2号'],
  ['irregular, to a typed address', WAYBILL.irregular, { publishReceiveAddress: '东门' }, '东门'],
])('a truck that was %s by mistake goes where the order sends it by now', async (...row) => {
  const [, status, typed, destination] = row
  const { requireIds, toEast, correct, type, destinations } = await onTheRoad()
  await type(requireIds[0], typed)
  // Corrections pass a requirement by only once its dispatch is finished and no truck of it is
  // under way, so the test needs both.
  await demoFinish(trader, requireIds[0])
  await toEast.load([0.7, 0.1])
  await toEast.edit({
    status,
    dischargeTime: timestamp(),
    itemList: (await toEast.read()).itemList.map((line) => ({ ...line, dischargeWeight: 0.1 })),
  })
  const [before] = await destinations()
  // After two corrections the requirement's address matches neither the order's present address
  // nor the one before it. Only the noted address it last followed can tell that nobody typed it.
  await correct([EAST, WEST, EAST], { [EAST]: { receiveAddress: '东区1号' } })
  await correct([EAST, WEST, EAST], { [EAST]: { receiveAddress: '东区2号' } })
  expect((await destinations())[0]).toBe(before)
  // With the truck under way again, its requirement has to catch up with both corrections at once;
  // a typed address still wins.
  await toEast.edit({ status: WAYBILL.departed })
  expect((await destinations())[0]).toBe(destination)
})

test('a waybill keeps the people who sent and got its goods', async () => {
  const { requireIds, toEast, correct, type } = await onTheRoad()
  const [eastId] = requireIds
  // A second truck keeps the requirement open to corrections after the first has unloaded.
  const later = tripOf(trader, await demoDispatch(trader, eastId))
  const readAll = async () => {
    const { model, require, orderInfo } = await toEast.read()
    const ofWaybill = { waybillId: toEast.id }
    const [row] = await trader.get<DeliveryReceiptRow[]>(`${PATHS.receipt}/list`, ofWaybill)
    const receipt = await trader.get<DeliveryReceipt>(`${PATHS.receipt}/${row.id}`)
    const signedFor = receipt.expressWaybillAccept.expressOrder!
    // The people and places are compared on the waybill's requirement and on the delivery receipt,
    // which must agree.
    const sides = [require, signedFor].map((side) => ({
      ...pick(side, ['pushCompany', 'shipperName', 'consigneeName', 'consigneeTel']),
      places: [loadingAddress(side), unloadingAddress(side)],
    }))
    return { sides, orderInfo, deliveredBy: row.pushCompany, addresses: model.receiveAddress }
  }
  await toEast.load([0.3, 0])
  await toEast.unload([0.3, 0])
  // A number typed after unloading, but before the order is corrected, still shows on both papers.
  await type(eastId, { consigneeTel: '13600002031' })
  const arrived = await readAll()
  const receiver = { consigneeName: '周海', consigneeTel: '13600002031' }
  expect(arrived.sides).toMatchObject([receiver, receiver])

  const corrected = { receiveCompany: '海宁建工', receiveName: '沈洁' }
  await correct([EAST, WEST, EAST], { [EAST]: corrected })
  await type(eastId, { remark: '走东门' })
  // Neither the corrected receiver nor the requirement saved anew with it may reach the truck that
  // has arrived.
  expect(await readAll()).toEqual(arrived)
  toEast.sign()
  const loading = { pushCompany: '丰港仓储', shipperName: '田雨', publishDeliverAddress: '港路1号' }
  await type(eastId, loading)
  expect(await readAll()).toEqual(arrived)
  // The truck still to come takes the new sender and the corrected receiver, but keeps the typed
  // number, which the correction did not touch.
  expect((await later.read()).require).toMatchObject({
    ...loading,
    publishReceiveCompany: '海宁建工',
    consigneeName: '沈洁',
    consigneeTel: '13600002031',
  })
})

test('what an older version of the program has changed meanwhile holds', async () => {
  const { requireIds, toWest, correct, destinations } = await onTheRoad()
  const [eastId, westId] = requireIds
  await toWest.load([20])
  await toWest.unload([20])
  // Kept from before the move, to be put back below as if the requirement had never been taken to
  // the new site.
  const published = requirements.get(trader.call, eastId)
  await correct([WEST, WEST, WEST])

  // It took no truck along to the new site, so the address was typed.
  const typed = { publishReceiveAddress: '西门', receiveFullAddress: '上海市浦东新区西门' }
  // These updates go straight to the records, so no correction rule runs on them.
  requirements.update(trader.call, { id: eastId }, { ...published, ...typed })
  requirements.update(trader.call, { id: westId }, { ...typed, consigneeName: '沈洁' })
  waybills.update(trader.call, toWest, { receiveAddress: typed.receiveFullAddress })

  // The first requirement still names East while all its goods go West, so it moves only now. The
  // address typed meanwhile was meant for the new site and must hold, unlike one typed for the
  // old.
  await correct([WEST, WEST, WEST], { [WEST]: { receiveAddress: '西区2号' } })
  expect(await destinations()).toEqual(['西门', '西门'])
  expect((await toWest.read()).require.consigneeName).toBe('沈洁')
})
