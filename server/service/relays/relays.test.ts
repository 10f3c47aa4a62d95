/*
 * Follows relays from the push to the price check, as the buying trader and as the supplier's.
 * Rejections are matched by their message, so a case fails if another check refuses first. The
 * service is shared by the whole file, and the tests make plans of their own to stay apart.
 */
import { describe, expect, test } from 'vitest'
import { pricingKey } from '@common/price-check'
import { RELAY } from '@common/relay'
import { APPROVAL } from '@common/approval'
import { PLAN, type PlanLine } from '@common/plan'
import { approvalOf } from '../approvals/demo'
import { CONTRACTS } from '../contracts/seed'
import { demoPartner } from '../partners/demo'
import { PARTNERS } from '../partners/seed'
import { demoProject, makePlan } from '../plans/demo'
import { PLAN_PATH } from '../plans/records'
import { SITES } from '../plans/seed'
import { testService } from '../testing'
import { demoRelay, quoteForm } from './demo'
import { RELAY_PATH as PATH } from './records'

const { demo, trader, manager, supplierTrader } = await testService()

/** 120 t sold at 3980, and 45.5 t at 4160. */
const newPlan = () =>
  makePlan(trader, { name: '测试计划', contractCode: CONTRACTS.rebar, sites: [SITES.homes] })
/**
 * The promise is returned unawaited, so a test can expect either its success or its refusal; `by`
 * lets the buyer try it too.
 */
const send = ({ relayId }: { relayId: number }, by = supplierTrader) =>
  by.post(`${PATH}/confirmPlanrelay/${relayId}`)

/**
 * Reads as the buyer, and only the plan's first price check; the plans here have at most one.
 */
async function priceCheckOf(plan: { id: number }) {
  const [check] = (await trader.get(`${PLAN_PATH}/${plan.id}`)).purchasePricingList
  const key = pricingKey(check)
  const { pricingSupplierList: blocks } = await trader.get(`${PLAN_PATH}/getPricingByPlanId/${key}`)
  return { check, key, blocks }
}

describe('pushing a plan', () => {
  test('tells the supplier the goods, but neither their selling price nor the customer', async () => {
    const relay = await demoRelay(demo, await newPlan())
    expect(relay.itemList.map((line) => line.weight)).toEqual([120, 45.5])
    // The whole reply is searched as text, so a forbidden field is found however deeply it is
    // nested, in the relay and in the supplier's list alike.
    const told = JSON.stringify([relay, await supplierTrader.get(`${PATH}/receivelist`)])
    expect(told).not.toMatch(new RegExp(`unitPrice|netPrice|${PARTNERS.customer}`))
  })

  test.each([
    [PARTNERS.supplier, undefined, '该供应商尚未入驻'],
    [PARTNERS.customer, undefined, '该客商不是供应商'],
    [PARTNERS.settledSupplier, manager.call.user.id, '请重新选择该供应商的联系人'],
  ])('to %s is refused', async (supplier, userId, text) => {
    // Posted directly, since `demoRelay` can only push to the settled supplier.
    const push = {
      planId: (await newPlan()).id,
      supplierId: demoPartner(trader, supplier).id,
      userId,
    }
    await expect(trader.post(`${PLAN_PATH}/pushPlan`, push)).rejects.toThrow(text)
  })
})

describe('a quote', () => {
  test('becomes a price check that the buyer completes and has approved', async () => {
    const plan = await newPlan()
    const relay = await demoRelay(demo, plan)
    // The weight, the goods and the status are not among the fields a quote may set. They are
    // dropped: the line stays at 120 t of its own goods, and the relay is merely quoted, or the
    // sending below would be refused.
    await supplierTrader.put(PATH, {
      ...quoteForm(relay, { weight: 1, goodsCate: '废钢' }),
      status: RELAY.sent,
    })
    await send(relay)

    const { check, key, blocks } = await priceCheckOf(plan)
    expect(check).toMatchObject({ isOffer: 1, isUpdate: 1, status: PLAN.draft })
    expect(blocks).toMatchObject([{ memberFullname: PARTNERS.settledSupplier }])
    // Bought at 3720 + 65 = 3785 a tonne, 120 t cost 454200; sold at 3980 they bring 477600.
    expect(blocks[0].itemList[0]).toMatchObject({
      goodsCate: '螺纹钢',
      weight: 120,
      purchasePrice: 120 * (3720 + 65),
      statementPrice: 120 * 3980,
    })
    await expect(supplierTrader.get(`${PLAN_PATH}/getPricingByPlanId/${key}`)).rejects.toThrow(
      '无权查看',
    )

    const approval = approvalOf(demo, APPROVAL.priceCheck, key)
    // The check cannot be submitted as the quote left it. Once the buyer has saved the blocks,
    // even just as they were read, it can.
    await expect(approval.submit()).rejects.toThrow('请完善核价单信息')
    await trader.post(`${PLAN_PATH}/updatePurchasePricing/0`, blocks)
    await approval.approve()
    expect((await priceCheckOf(plan)).check.status).toBe(PLAN.approved)
  })

  // The changes go into each line of the quote. An unknown `removed` does not excuse a missing
  // freight, and a null id matches no line of the relay, so that line counts as unquoted.
  test.each([
    [{ goodsSteelmill: '' }, '请选择产地'],
    [{ selfLiftPrice: '0' }, '自提价格不能为空或者为0'],
    [{ freightPrice: '', removed: 1 }, '请输入运费'],
    [{ freightPrice: -1 }, '价格不能小于0'],
    [{ selfLiftPrice: 1e11 }, '金额过大'],
    [{ id: null }, '请为每项产品报价'],
  ])('with %j is refused', async (changes, text) => {
    const relay = await demoRelay(demo, await newPlan())
    await expect(supplierTrader.put(PATH, quoteForm(relay, changes))).rejects.toThrow(text)
  })

  test("is the supplier's alone, and is sent once", async () => {
    const relay = await demoRelay(demo, await newPlan())
    // Still open, so there is nothing to send yet.
    await expect(send(relay)).rejects.toThrow('没有待发送的报价')
    // A freight of 0 is a valid quote, unlike an empty one.
    await supplierTrader.put(PATH, quoteForm(relay, { freightPrice: 0 }))
    // The relay is quoted by now, so the state would allow these steps; the buyer is refused for
    // not being the receiver.
    await expect(trader.get(`${PATH}/${relay.relayId}`)).rejects.toThrow('仅接收方')
    await expect(trader.put(PATH, quoteForm(relay))).rejects.toThrow('仅接收方')
    await expect(send(relay, trader)).rejects.toThrow('仅接收方')
    await send(relay)
    await expect(send(relay)).rejects.toThrow('没有待发送的报价')
    await expect(supplierTrader.put(PATH, quoteForm(relay))).rejects.toThrow('不能修改')
  })

  // The first plan line is removed, or keeps its id with one change. Either way it no longer
  // matches the goods and town that were quoted.
  test.each<[string, Partial<PlanLine>[]]>([
    ['no more', []],
    ['in another material', [{ goodsMaterial: 'HRB500E' }]],
    ['in another town', [{ projectId: demoProject(trader, SITES.bridge).id }]],
  ])(
    'leaves out a line that the plan wants %s, and takes the new weight of others',
    async (_, now) => {
      const plan = await newPlan()
      const relay = await demoRelay(demo, plan, RELAY.quoted)
      const [changed, cut] = plan.itemList
      const itemList = [
        ...now.map((change) => ({ ...changed, ...change })),
        { ...cut, preWeight: 40 },
      ]
      await trader.put(PLAN_PATH, { ...plan, itemList })
      await send(relay)
      // The second line was pushed at 45.5 t but is priced at the plan's present 40 t: 40 × 3785 =
      // 151400. The list must match in length too, which shows that the first line was left out.
      expect((await priceCheckOf(plan)).blocks[0].itemList).toMatchObject([
        { goodsCate: cut.goodsCate, weight: 40, purchasePrice: 40 * (3720 + 65) },
      ])
    },
  )

  test('goes with a deleted plan, and its supplier reads that', async () => {
    const plan = await newPlan()
    const second = await demoRelay(demo, plan, RELAY.quoted)
    await trader.del(`${PLAN_PATH}/${plan.id}`)
    await expect(send(second)).rejects.toThrow('关联计划已被对方删除')
  })
})
