/*
 * Tests how a receipt follows its waybill and how long an address for signing holds, and who sees
 * a user's ratings. The tests share one service, so those about receipts begin with `unloaded`,
 * which takes a new order through to an unloaded truck. They then ask for an address, change
 * something or not, and post to the address to see which page comes back.
 */
import { expect, test } from 'vitest'
import type { DeliveryReceiptRow } from '@common/delivery-receipt'
import { PURCHASE_ORDER } from '@common/purchase-order'
import { OPERATION, WAYBILL } from '@common/waybill'
import { removeMember, users } from '../account/people'
import { demoOrder, demoOrderLine } from '../purchase/demo'
import { testService } from '../testing'
import { demoDispatch, demoPublish } from '../transport/demo'
import { REQUIREMENT_PATH } from '../transport/records'
import { tripOf } from './demo'
import { WAYBILL_PATHS as PATHS } from './records'

const { demo, trader, manager, supplierTrader } = await testService()

const receiptsOf = (waybillId: number, filters = {}) =>
  trader.get<DeliveryReceiptRow[]>(`${PATHS.receipt}/list`, { waybillId, ...filters })
/**
 * Returns the address as the user `by` gets it; that user becomes the signer, whoever opens the
 * page later.
 */
const addressFor = async (id: number, by = trader) =>
  (await by.post<{ webviewUrl: string }>(`${PATHS.receipt}/signIn`, { id })).webviewUrl
const signAt = async (address: string) => (await trader.post(address)).content

/**
 * Loads 30 and unloads 29.95, so that a test can tell the two weights apart. On the way it checks
 * that loading alone makes no receipt.
 */
async function unloaded() {
  const itemList = [demoOrderLine('螺纹钢 HRB400E Φ20 北辰钢铁', 30, 3680)]
  const order = await demoOrder(demo, PURCHASE_ORDER.awaitsDelivery, { itemList })
  const [requireId] = await demoPublish(trader, order)
  const trip = tripOf(trader, await demoDispatch(trader, requireId))
  await trip.load([30])
  expect(await receiptsOf(trip.id)).toEqual([])
  await trip.unload([29.95])
  const [{ id }] = await receiptsOf(trip.id)
  return { trip, id, requireId }
}

test('what was unloaded is signed for once, at the latest address alone', async () => {
  const { trip, id } = await unloaded()
  const { expressWaybillAccept } = await trader.get(`${PATHS.receipt}/${id}`)
  // The receipt shows the unloaded 29.95 under `actualWeight`, not the 30 that were loaded.
  expect(expressWaybillAccept.itemList).toMatchObject([{ actualWeight: 29.95 }])

  // The two are awaited in their order, so the manager's address is the later one and replaces the
  // trader's.
  const [earlier, latest] = [await addressFor(id), await addressFor(id, manager)]
  expect(await signAt(earlier)).toContain('已失效')
  // Opening the page must neither sign nor spend the address: the receipt is still unsigned after
  // it.
  await trader.get(latest)
  expect(await receiptsOf(trip.id, { status: 0 })).toHaveLength(1)
  expect(await signAt(latest)).toContain('签收已完成')
  expect(await signAt(latest)).toContain('已失效')

  const { model, trackList } = await trip.read()
  expect(model.status).toBe(WAYBILL.signed)
  // The trader posted to the page, but the manager had asked for the address, so the manager's
  // name is in the track.
  expect(trackList[0]).toMatchObject({
    operation: OPERATION.signed,
    operatorName: manager.call.user.nickName,
  })
  expect(await receiptsOf(trip.id, { status: 0 })).toEqual([])
  await expect(addressFor(id)).rejects.toThrow('该运单已签收')
})

test('whoever has left the firm signs for nothing on a page that is still open', async () => {
  const { id } = await unloaded()
  const address = await addressFor(id, manager)
  const { user, firmId } = manager.call
  // The address was given out before the removal and its key still matches; membership is checked
  // when the page is used.
  removeMember(demo.context, firmId, users.get(demo.context, user.id))
  expect(await signAt(address)).toContain('已失效')
})

// The cases follow `signedFor`: the consignee's telephone and the place of loading are left out of
// it, while the receiving address and company belong to what is signed for.
test.each([
  ['holds', '签收已完成', { consigneeTel: '13600002031', publishDeliverAddress: '港路1号' }],
  ['is spent', '已失效', { publishReceiveAddress: '川沙路9号' }],
  ['is spent', '已失效', { publishReceiveCompany: '海宁建工' }],
])('the address %s (%s) once its requirement is corrected: %j', async (_, text, corrections) => {
  const { id, requireId } = await unloaded()
  const address = await addressFor(id)
  const requirement = await trader.get(`${REQUIREMENT_PATH}/${requireId}`)
  await trader.put(REQUIREMENT_PATH, { ...requirement, ...corrections })
  // Finishing the dispatch moves the requirement once more after its correction, and an address
  // that holds must outlast that too.
  await trader.post(`${REQUIREMENT_PATH}/finishDispatch/${requireId}`)
  expect(await signAt(address)).toContain(text)
})

test('a correction spends the address, and takes the receipt along with the unloading', async () => {
  const { trip, id } = await unloaded()
  const address = await addressFor(id)
  await trip.edit({ status: WAYBILL.awaitsSignature })
  expect(await signAt(address)).toContain('已失效')
  // A departed truck has unloaded nothing, so `keepReceipt` removes the receipt itself and not
  // just its key.
  await trip.edit({ status: WAYBILL.departed })
  expect(await receiptsOf(trip.id)).toEqual([])
})

test("a user's ratings are listed within the firm alone", async () => {
  const ratings = (by: typeof trader, of: typeof trader) =>
    by.get(`${PATHS.rate}/getTenantEvaluate`, { sysUserId: of.call.user.id })
  // No test here rates a waybill, so this rating comes with the service's own data.
  expect(await ratings(trader, trader)).toMatchObject([{ starStatus: 5 }])
  expect(await ratings(trader, manager)).toEqual([])
  expect(await ratings(supplierTrader, trader)).toEqual([])
})
