/*
 * Tests offsets from a delivery whose unloaded weights differ from the loaded ones, through
 * editing and approval, to the weights that its waybill then offers for sale. Each case makes an
 * order and a trip of its own, so the cases do not touch each other although they share one
 * service. The expected figures follow from the loaded weights below and from what a case unloads
 * or types.
 */
import { expect, test } from 'vitest'
import { APPROVAL } from '@common/approval'
import type { Offset, OffsetLine } from '@common/offset'
import { PURCHASE_ORDER } from '@common/purchase-order'
import { REVIEW } from '@common/review'
import { approvalOf } from '../approvals/demo'
import { demoCredit } from '../payments/demo'
import { demoOrder } from '../purchase/demo'
import { ORDER_PATH } from '../purchase/records'
import { demoUnevenDelivery } from '../returns/demo'
import { testService } from '../testing'
import type { Trip } from '../waybills/demo'
import { demoOffset } from './demo'
import { OFFSET_PATHS } from './records'

const { demo, trader, manager } = await testService()

const LOADED = [32.4, 18.3]

/**
 * By default the first line lost 0.3 on the way, from 32.4 to 32.1, and the second gained 0.05,
 * from 18.3 to 18.35. That gives one line to return and one to replenish.
 */
async function delivered(unloaded = [32.1, 18.35]) {
  const order = await demoOrder(demo, PURCHASE_ORDER.awaitsDelivery)
  return { order, trip: await demoUnevenDelivery(trader, order, unloaded, LOADED) }
}

const read = (id: number) => trader.get<Offset>(`${OFFSET_PATHS.record}/${id}`)
/**
 * Read from the waybill and not from the offset, since this is where an approval must show.
 */
const agreedWeights = async (trip: Trip) =>
  (await trip.read()).itemList.map((line) => line.salesWeightNew)

/**
 * All lines go back even though just the first is changed, because leaving one out is refused.
 */
async function edit(id: number, typed: Partial<OffsetLine>) {
  const [first, ...others] = await trader.get<OffsetLine[]>(`${ORDER_PATH}/rejectOffset/${id}`)
  await trader.post(`${ORDER_PATH}/updateOffset`, [{ ...first, ...typed }, ...others])
}

test('an offset holds the difference between loading and unloading', async () => {
  const { order } = await delivered()
  const { id } = await demoOffset(demo, order, REVIEW.draft)
  // 32.4 + 18.3 = 50.7 was loaded and 32.1 + 18.35 = 50.45 is left to sell.
  expect(await read(id)).toMatchObject({
    actualWeight: 50.7,
    salesWeight: 50.45,
    returnList: [{ totalWeight: 0.3, steelItemList: [{ purchaseWeight: 32.4 }] }],
    replenishList: [{ totalWeight: 0.05, steelItemList: [{ purchaseWeight: 18.3 }] }],
  })
  await expect(demoOffset(demo, order, REVIEW.draft)).rejects.toThrow('请勿重复操作')

  // Where loading and unloading agree, both totals are zero and there is nothing to offset.
  const even = await delivered(LOADED)
  await expect(demoOffset(demo, even.order, REVIEW.draft)).rejects.toThrow('无需冲抵')
})

test('its typed weights are for sale while it stands approved, and move no money', async () => {
  const { order, trip } = await delivered()
  // Taken before the offset exists, to be compared once it has been approved.
  const credit = demoCredit(trader, order)
  const { itemList } = await trader.post(`${ORDER_PATH}/getPurchaseOffsetItem/${order.id}`)
  const [first, second] = itemList
  const post = (...steelItemList: object[]) =>
    trader.post(`${ORDER_PATH}/addPurchaseOffset`, { steelItemList })
  // The 99 is there to be ignored: the approved weight below is 32.4 - 2.5 = 29.9.
  const typed = { ...first, ruturnWeight: '2.5', salesWeightNew: '99' }
  // One side may be empty, but not both: a line without any change needs a typed zero.
  const emptied = { ...second, ruturnWeight: '', replenishWeight: '' }
  await expect(post(typed)).rejects.toThrow(`${second.truckNum}的盘螺 Φ8不能删除`)
  await expect(post(typed, emptied)).rejects.toThrow('请输入')
  const { id } = await post(typed, second)
  const approval = approvalOf(demo, APPROVAL.offset, id)
  await expect(approval.submit(manager)).rejects.toThrow('仅经办人')
  await approval.submit()
  // Submitting alone puts nothing on sale; the weights wait for the approval.
  expect(await agreedWeights(trip)).toEqual([undefined, undefined])
  await expect(edit(id, { ruturnWeight: 1 })).rejects.toThrow('不能修改')

  await approval.approve()
  expect(await agreedWeights(trip)).toEqual([29.9, 18.35])
  expect(demoCredit(trader, order)).toEqual(credit)

  // The request is approved in its turn. The offset then no longer counts as in force, so its
  // weights leave the waybill and it can be edited again.
  await approval.requestModification()
  await approval.approve()
  expect(await agreedWeights(trip)).toEqual([undefined, undefined])

  // Emptying the return and replenishing 0.1 gives 32.4 + 0.1 = 32.5. The second line keeps its
  // 18.35.
  await edit(id, { ruturnWeight: '', replenishWeight: '0.1' })
  await approval.approve()
  expect(await agreedWeights(trip)).toEqual([32.5, 18.35])
})

// A return of 32.401 is just 0.001 more than the 32.4 loaded, which tests the lower limit closely.
// The id 1 belongs to none of the offset's lines, so it counts as a change in them.
test.each([
  [{ ruturnWeight: -1 }, '重量不能小于0'],
  [{ ruturnWeight: 32.401 }, '冲抵后销售重量不能小于0'],
  [{ replenishWeight: 32_000 }, '重量不能超过200吨'],
  [{ id: 1 }, '已有变动'],
])('the line %j is refused', async (typed, refusal) => {
  const { id } = await demoOffset(demo, (await delivered()).order, REVIEW.draft)
  await expect(edit(id, typed)).rejects.toThrow(refusal)
})

test('a corrected loading outdates a draft, and is refused under a submitted offset', async () => {
  const { order, trip } = await delivered()
  // Reads the trip anew each time, so a second correction starts from the first.
  async function correctLoading(actualWeight: number) {
    const [first, second] = (await trip.read()).itemList
    await trip.edit({ itemList: [{ ...first, actualWeight }, second] })
  }
  const draft = await demoOffset(demo, order, REVIEW.draft)
  const [first, second] = await trader.get<OffsetLine[]>(`${ORDER_PATH}/rejectOffset/${draft.id}`)
  // Types 0.02 in place of the proposed 0.05, so that a weight kept can be told from one worked
  // out again.
  await trader.post(`${ORDER_PATH}/updateOffset`, [first, { ...second, replenishWeight: 0.02 }])
  await correctLoading(32.2)
  // The draft still rests on the old loading of 32.4, so it has to be made again before it can be
  // submitted.
  await expect(draft.submit()).rejects.toThrow('重新操作“冲抵”')

  // Made again, it keeps what was typed for the line whose weights stand.
  await demoOffset(demo, order, REVIEW.inApproval)
  // The corrected line is worked out afresh, 32.2 - 32.1 = 0.1, while the untouched one keeps the
  // typed 0.02. Both are read under the draft's id, as making it again renews the same offset.
  const kept = { totalReturnWeight: 0.1, replenishList: [{ totalWeight: 0.02 }] }
  expect(await read(draft.id)).toMatchObject(kept)
  // Once the offset is submitted the order of things turns round: the correction is refused until
  // the offset is withdrawn.
  await expect(correctLoading(32.3)).rejects.toThrow('冲抵订单已提交，请先在“冲抵订单”中撤回')
})
