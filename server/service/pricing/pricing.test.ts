/*
 * Runs the pricing routes against a test service, from the sent form to the purchase order. Most
 * tests start from `priced`, which makes a plan with two products and a price check with two
 * suppliers, and then read the blocks or the plan's rows back after each step. The service is
 * shared by the tests, so each works on a plan of its own and compares overall counts with what
 * they were before. The expected amounts follow from the plan's prices and `OFFERS`.
 */
import { expect, test } from 'vitest'
import type { PurchasePlan } from '@common/plan'
import type { BlockDraft, SupplierBlock } from '@common/price-check'
import { PEOPLE } from '../account/seed'
import { CONTRACT_PATH } from '../contracts/records'
import { CONTRACTS } from '../contracts/seed'
import { demoPartner } from '../partners/demo'
import { PARTNERS } from '../partners/seed'
import { demoProject, makePlan } from '../plans/demo'
import { PLAN_PATH as PATH } from '../plans/records'
import { SITES } from '../plans/seed'
import { demoOrder } from '../purchase/demo'
import { ORDER_PATH } from '../purchase/records'
import { testService } from '../testing'
import { makePriceCheck, pricingForm, type Offer } from './demo'
import { lines } from './records'

/**
 * `demo` drives the helpers that set up data, `trader` sends most requests, and `supplierTrader`
 * stands for another firm in the last test.
 */
const { demo, trader, supplierTrader } = await testService()

/**
 * The first number comes off the plan's price and the second is the freight: the first supplier
 * asks 3980 - 280 + 85 = 3785 a tonne for the first product.
 */
const OFFERS: Offer[] = [
  [PARTNERS.settledSupplier, 280, 85],
  [PARTNERS.supplier, 190, 40],
]

/** 120 tonnes at 3980 and 45.5 at 4160; 30 % are collected after 30 days, the rest after 60. */
const newPlan = (sites = [SITES.homes, SITES.school]) =>
  makePlan(trader, { name: '核价测试', contractCode: CONTRACTS.rebar, sites })

/**
 * `near` and `far` are the blocks as first read, in the order of `OFFERS`. Later steps do not
 * refresh them, so a test that needs the current state calls `check.blocks()` or `rows()` again.
 */
async function priced() {
  const plan = await newPlan()
  const check = await makePriceCheck(demo, plan, OFFERS)
  const [near, far] = await check.blocks()
  const rows = async () => (await trader.get(`${PATH}/${plan.id}`)).purchasePricingList
  return { plan, check, near, far, rows }
}

const act = (name: string, { id }: { id: number }) => trader.post(`${PATH}/${name}/${id}`)
/**
 * The 0 in the path has no effect, as the route goes by the stored state.
 */
const update = (blocks: BlockDraft[]) => trader.post(`${PATH}/updatePurchasePricing/0`, blocks)
/**
 * Selects the whole block unless told otherwise, whether its lines are in use or not.
 */
const buy = (block: SupplierBlock, selectedItemList = block.itemList) =>
  trader.post(`${PATH}/pricingToPurchase`, { ...block, selectedItemList })

test('figures, goods and flags are the service’s own, whatever is sent', async () => {
  const plan = await newPlan()
  const form = await pricingForm(trader, plan, OFFERS)
  Object.assign(form[0].itemList[0], {
    netProfitPrice: 9e6,
    goodsCate: '黄金',
    status: 1,
    sysUserName: '同事',
  })
  const { id } = await trader.post(`${PATH}/addPurchasePricing`, form)

  const { pricingSupplierList } = await trader.get(`${PATH}/getPricingByPlanId/${plan.id},${id}`)
  expect(pricingSupplierList[0].itemList[0]).toMatchObject({
    goodsCate: '螺纹钢',
    sysUserName: '同事',
    status: 0,
    purchasePrice: 454_200,
    statementPrice: 480_000,
    steelContractPricing: [
      { collectionMoney: '144000.00', collectionCost: '780.00' },
      { collectionMoney: '336000.00', collectionCost: '3640.00' },
    ],
    netProfitPrice: '21380.00',
    averageNetProfit: '178.17',
  })
})

// Each case spoils one line and names a part of the expected message, since `toThrow` looks for
// the text anywhere in it. A weight of 0.0004 gets the message for an empty or zero weight.
test.each([
  [{ rate: 51 }, '年利率过大'],
  [{ freightPrice: -1 }, '运费不能小于0'],
  [{ steelContractPricing: [] }, '账期不能为空'],
  [
    {
      steelContractPricing: [
        { contractDays: 5000, contractProportion: 100, collectionTime: '2040-01-31' },
      ],
    },
    '盘螺 Φ8：账期天数不能超过3650天',
  ],
  [{ weight: 0.0004 }, '采购重量不能为空或者为0'],
  [{ weight: 1e6, netPrice: 1e9, selfLiftPrice: 1e9 }, '金额过大'],
  [{ planItemId: 1 }, '已不在采购计划中'],
])('a line with %j is refused, and nothing is stored', async (fault, text) => {
  const plan = await newPlan()
  const form = await pricingForm(trader, plan, OFFERS)
  // The last line of the last block carries the fault, so the first block is fine by itself. The
  // empty list below shows that it was not stored either.
  Object.assign(form[1].itemList[1], fault)
  await expect(trader.post(`${PATH}/addPurchasePricing`, form)).rejects.toThrow(text)
  expect((await trader.get(`${PATH}/${plan.id}`)).purchasePricingList).toEqual([])
})

test('a plan line is in use with one supplier at a time', async () => {
  const { check, near, far, rows } = await priced()
  // Gives one text for each block: its status, then status and `gray` of each line. In "0 11 00"
  // the first line is in use, and the second is neither in use nor gray.
  const flags = async () =>
    (await check.blocks()).map(({ status, itemList }) =>
      [status, ...itemList.map((line) => `${line.status}${line.gray}`)].join(' '),
    )

  await act('pricingItemSure', near.itemList[0])
  expect(await flags()).toEqual(['0 11 00', '0 01 00'])
  await expect(act('pricingItemSure', far.itemList[0])).rejects.toThrow('其他供应商')

  // The first product is already in use with `near`, so the whole block of `far` gets just its
  // second one. Together they cover the plan: 120 + 45.5 = 165.5.
  await act('pricingSupplierSure', far)
  expect(await flags()).toEqual(['1 11 01', '1 01 11'])
  expect(await rows()).toMatchObject([{ okWeight: 165.5 }])

  // Once `near` is out of use, `far` can take the first product too. Both lines of `near` are then
  // gray without being in use, and its block status changes to 4.
  await act('pricingSupplierCancel', near)
  await act('pricingItemSure', far.itemList[0])
  expect(await flags()).toEqual(['4 01 01', '1 11 11'])
})

test('a change keeps lines in use, drops hidden blocks unchecked and adds new ones', async () => {
  const { check, near, far, rows } = await priced()
  await act('pricingSupplierSure', near)
  const kept = { ...near.itemList[0], weight: '100.25' }
  // Three fates in one save: `near` loses its second line, `far` is hidden, and a block without an
  // id is added. A rate of 99 would be refused in a live block, but the lines of a hidden one are
  // not read.
  await update([
    { ...near, itemList: [kept] },
    { ...far, removed: 1, itemList: [{ ...kept, rate: 99 }] },
    { ...far, id: undefined, newsAdd: true, itemList: [kept] },
  ])

  const [first, added] = await check.blocks()
  // The weight has changed, yet the line stays in use because the same user made the choice and
  // knows of it. The added block sent the same line id, but that id belongs to `near`, so its line
  // is new and unused.
  expect(first.itemList).toMatchObject([{ id: kept.id, status: 1, weight: 100.25 }])
  expect(added.itemList).toMatchObject([{ status: 0, gray: 1 }])
  expect(await rows()).toMatchObject([{ supplierNum: 2, okWeight: 100.25 }])
  // The hidden block was removed by the save above, so its id no longer finds a stored one.
  await expect(update([far])).rejects.toThrow('已被修改')
})

test('a line goes out of use when a form that did not know of its use changes its price or supplier', async () => {
  const { check, near, far } = await priced()
  // A second session, which reads the price check before `trader` takes the lines into use. Its
  // saves therefore come from a form that does not know of the choice.
  const page = demo.as(PEOPLE.manager, undefined, {})
  const read = () => page.get(`${PATH}/getPricingByPlanId/${check.key}`)
  await read()
  await act('pricingSupplierSure', near)

  const [repriced, kept] = near.itemList
  const save = () =>
    page.post(`${PATH}/updatePurchasePricing/0`, [
      {
        ...near,
        itemList: [
          { ...repriced, selfLiftPrice: 4400 },
          { ...kept, remark: '现货' },
        ],
      },
      far,
    ])
  const states = async () => (await check.blocks())[0].itemList.map((line) => line.status)
  // The first line has another `selfLiftPrice` and goes out of use. The second differs in its
  // remark alone, which is no term anybody agreed to, and stays.
  await save()
  expect(await states()).toEqual([0, 1])
  // A new supplier touches every line of the block, so the second line now goes out of use as
  // well, though its own terms are the same.
  near.supplierId = demoPartner(trader, PARTNERS.supplierWithChoices).id
  await save()
  expect(await states()).toEqual([0, 0])

  await act('pricingSupplierSure', near)
  // Reading again after the choice is what makes the difference: the new freight price is now a
  // change by somebody who knows, and both lines stay in use.
  await read()
  repriced.freightPrice = 90
  await save()
  expect(await states()).toEqual([1, 1])
})

/** The first product of a plan gets these, and its sales contract one period of so many days. */
const correct = (plan: PurchasePlan, { itemList: [first, ...rest] } = plan) => ({
  // Sends the whole plan with its other products as they were given, because a save replaces the
  // list. The changes build on the `plan` passed in, not on what is stored by then.
  plan: (changes: object) =>
    trader.put(PATH, { ...plan, itemList: [{ ...first, ...changes }, ...rest] }),
  periods: (contractDays: number, ...more: object[]) =>
    trader.post(`${CONTRACT_PATH}/updateSteelContractPricing`, {
      id: plan.salesContractId,
      steelContractPricing: [{ contractDays, contractProportion: 100 }, ...more],
    }),
})

test('until it is submitted, a price check follows its plan and contract, except where others were typed', async () => {
  const { plan, check, near, far, rows } = await priced()
  const { id: projectId } = demoProject(trader, SITES.school)
  await act('pricingSupplierSure', near)
  const [typed] = far.itemList
  // A weight of 100 instead of the plan's 120, and 20 days instead of the contract's 30, mark this
  // line as typed. It must keep both below, while its site still follows the plan.
  typed.weight = 100
  typed.steelContractPricing[0].contractDays = 20
  await update([near, far])

  await correct(plan).plan({ projectId, preWeight: 12 })
  await correct(plan).periods(180)
  const goods = async () => (await check.blocks()).map(({ itemList: [line] }) => line)
  const followed = [
    {
      projectName: SITES.school,
      weight: 12,
      steelContractPricing: [{ contractDays: 180, collectionMoney: '48000.00' }],
      netProfitPrice: '1020.00',
    },
    { projectName: SITES.school, weight: 100, steelContractPricing: [{ contractDays: 20 }, {}] },
  ]
  expect(await goods()).toMatchObject(followed)
  // The first product now counts 12 instead of 120 tonnes: 12 + 45.5 = 57.5. The total has to be
  // counted again when a line in use gets a new weight.
  expect(await rows()).toMatchObject([{ okWeight: 57.5 }])
  // Saving what was just read must not change a single stored line; otherwise opening and saving a
  // form would alter prices.
  const stored = lines.all(trader.call)
  await update(await check.blocks())
  expect(lines.all(trader.call)).toEqual(stored)

  await check.approval.submit()
  // Two changes during approval, because the price check must go on remembering the periods its
  // lines have, those of 180 days. If the second change replaced them with those of 90 days, no
  // line would match after the rejection.
  for (const days of [90, 30]) await correct(plan).periods(days)
  expect(await goods()).toMatchObject(followed)
  // Rejection makes the price check editable and lets it catch up with the last periods. The line
  // with typed periods stays as it was.
  await check.approval.reject()
  const followsAgain = { steelContractPricing: [{ contractDays: 30 }], netProfitPrice: '2320.00' }
  expect(await goods()).toMatchObject([followsAgain, followed[1]])
})

test('periods that its contract got too late for a price check are those of its copy', async () => {
  const { plan, check } = await priced()
  // An approved price check no longer follows its contract, so the 180 days reach only the copy.
  // Its first line then earns 10,200 instead of 21,380, as the money comes in later.
  await check.approval.approve()
  await correct(plan).periods(180)
  const copy = await trader.post(`${PATH}/copyRowPricing/${check.id}`)
  const { pricingSupplierList } = await trader.get(
    `${PATH}/getPricingByPlanId/${plan.id},${copy.id}`,
  )
  expect(pricingSupplierList[0].itemList[0].netProfitPrice).toBe('10200.00')
})

test('what is to be collected follows even the smallest correction of a plan', async () => {
  const { plan, check } = await priced()
  // 120.004 tonnes at 4000 make 480,016, of which 30 % is 144,004.80 and 70 % is 336,011.20. The
  // few extra kilos must show in both amounts.
  await correct(plan).plan({ preWeight: 120.004 })
  const [{ itemList }] = await check.blocks()
  expect(itemList[0].steelContractPricing).toMatchObject([
    { collectionMoney: '144004.80' },
    { collectionMoney: '336011.20' },
  ])
})

test('a period that was left blank on the contract keeps no price check from being saved', async () => {
  const { plan, check } = await priced()
  await correct(plan).periods(180, { contractDays: null, contractProportion: null })
  // Nothing is expected explicitly: a refused save would reject the awaited call and fail the
  // test.
  await update(await check.blocks())
})

test('a plan of 100 products can be corrected with all that was priced for it', async () => {
  const { itemList, ...plan } = await newPlan()
  // Without ids these are stored as new products. Four blocks of 100 lines then give 400 priced
  // lines, which one save of the plan has to bring up to date.
  const many = Array.from({ length: 100 }, () => ({ ...itemList[0], id: null }))
  await trader.put(PATH, { ...plan, itemList: many })
  const large = await trader.get(`${PATH}/${plan.id}`)
  const check = await makePriceCheck(demo, large, [...OFFERS, ...OFFERS])
  await act('pricingSupplierSure', (await check.blocks())[0])
  const cut = large.itemList.map((line: object) => ({ ...line, preWeight: 1 }))
  await trader.put(PATH, { ...large, itemList: cut })
  // Each of the 100 lines in use had the plan's weight and follows it down to 1 tonne.
  expect((await trader.get(`${PATH}/${plan.id}`)).purchasePricingList).toMatchObject([
    { okWeight: 100 },
  ])
})

test('a copy starts undecided; a deleted price check or plan leaves no lines', async () => {
  const before = lines.count(trader.call)
  const { plan, check, near, rows } = await priced()
  await act('pricingSupplierSure', near)
  await act('copyRowPricing', check)
  await trader.del(`${PATH}/deletePricingByIds/${check.id}`)
  // One row is left, that of the copy: its two suppliers are there, but nothing is in use although
  // the source had a whole block chosen.
  expect(await rows()).toMatchObject([{ status: 0, supplierNum: 2, okWeight: 0 }])

  await trader.del(`${PATH}/${plan.id}`)
  // The count from before the test returns only if the lines of the deleted price check and those
  // of the copy are both gone.
  expect(lines.count(trader.call)).toBe(before)
})

test('the stored state decides what can be done', async () => {
  const { check, near } = await priced()
  await act('pricingSupplierSure', near)
  await check.approval.submit()
  await expect(update([near])).rejects.toThrow('不能修改')
  await expect(trader.del(`${PATH}/deletePricingByIds/${check.id}`)).rejects.toThrow('不能删除')
  await expect(buy(near)).rejects.toThrow('审批通过后才能采购')

  await check.approval.reject()
  // After a rejection lines can still be taken out of use, but not into use.
  await act('pricingSupplierCancel', near)
  await expect(act('pricingSupplierSure', near)).rejects.toThrow('已被驳回')
})

test('a priced line outlives its plan line and its project, up to the order', async () => {
  const site = { ...demoProject(trader, SITES.school), projectName: '临时堆场' }
  const { id: projectId } = await trader.post('/steel/purchase/project', site)
  const plan = await newPlan([SITES.homes, site.projectName])
  const check = await makePriceCheck(demo, plan, OFFERS)
  // The product goes before its project, and both before the price check is saved, approved and
  // bought. From here on the priced line is what still holds the goods and the project name.
  await trader.del(`${PATH}item/${plan.itemList[1].id}`)
  await trader.del(`/steel/purchase/project/${projectId}`)

  const [near] = await check.blocks()
  // The save works because `goodsOfPlan` looks at the stored lines first. The order below shows
  // the project's name, taken from the line, but an empty receiver, since the project is gone.
  await update([near])
  await check.approval.approve()
  await act('pricingSupplierSure', near)
  const { uuid } = await buy(near)
  const { purchaseOrder } = await trader.post(`${ORDER_PATH}/getPurchaseOrderByUuid/${uuid}`)
  expect(purchaseOrder).toMatchObject({
    steelPurchasePlanProject: [{ projectName: SITES.homes }, { projectName: site.projectName }],
    receiveAddressList: [{ receiveName: '钱进' }, { receiveName: '' }],
  })
})

test('lines in use become an order at the approved prices, and then count as bought', async () => {
  const { check, near, far, rows } = await priced()
  const toBeBought = async () => (await trader.post('/steel/steel/getIndexInfo')).HJDCGAmount
  // Other price checks may be waiting to be bought too, so the test looks at the difference.
  const others = await toBeBought()
  await check.approval.approve()
  await act('pricingItemSure', near.itemList[1])
  // `near` has one line in use, and selecting its unused one as well refuses the whole request. A
  // line of another block is refused in the same way, even though it is in use.
  await expect(buy(near)).rejects.toThrow('只能采购已确认使用的产品')
  await expect(buy(far, [near.itemList[1]])).rejects.toThrow('只能采购已确认使用的产品')

  // The sent price of 1 is ignored; the order gets the stored 4160 - 280 = 3880.
  const { uuid } = await buy(near, [{ ...near.itemList[1], selfLiftPrice: 1 }])
  const { purchaseOrder } = await trader.post(`${ORDER_PATH}/getPurchaseOrderByUuid/${uuid}`)
  expect(purchaseOrder).toMatchObject({
    sellerId: near.supplierId,
    itemList: [{ goodsCate: '盘螺', preWeight: 45.5, unitPrice: 3880, freight: 85 }],
    steelPurchasePlanProject: [{ projectName: SITES.school }],
    receiveAddressList: [{ receiveName: '许婷', receiveDistrict: '浦东新区' }],
  })
  // Opening an order form buys nothing yet, so the price check still counts. It drops out once
  // `demoOrder` has stored the order.
  expect(await toBeBought()).toBe(others + 1)

  await demoOrder(demo, 1, purchaseOrder)
  expect(await rows()).toMatchObject([{ purchaseWeight: 45.5 }])
  expect(await toBeBought()).toBe(others)
})

test('an order form ends once its own line is out of use, and with no other line', async () => {
  const { check, near } = await priced()
  await check.approval.approve()
  await act('pricingSupplierSure', near)
  const [bought, other] = near.itemList
  const { uuid } = await buy(near, [bought])
  const open = () => trader.post(`${ORDER_PATH}/getPurchaseOrderByUuid/${uuid}`)
  // This line was not selected for the form, so taking it out of use leaves the form open.
  await act('pricingItemCancel', other)
  await open()
  await act('pricingItemCancel', bought)
  await expect(open()).rejects.toThrow('请返回重新发起')
})

test('no other firm reaches a price check', async () => {
  const { check, near } = await priced()
  // Covers reading, saving, copying, removing, choosing and buying, with real ids, so that the
  // refusal comes from ownership and not from a missing record.
  const attempts: [method: string, path: string, body?: object][] = [
    ['get', `getPricingByPlanId/${check.key}`],
    ['post', 'addPurchasePricing', [near]],
    ['post', 'updatePurchasePricing/0', [near]],
    ['post', `copyRowPricing/${check.id}`],
    ['delete', `deletePricingByIds/${check.id}`],
    ['post', `pricingItemSure/${near.itemList[0].id}`],
    ['post', `pricingSupplierCancel/${near.id}`],
    ['post', 'pricingToPurchase', { ...near, selectedItemList: near.itemList }],
  ]
  for (const [method, path, body] of attempts) {
    // `send` hands back the reply instead of throwing, so the message is compared directly.
    expect((await supplierTrader.send(method, `${PATH}/${path}`, body)).msg).toMatch('无权查看')
  }
})
