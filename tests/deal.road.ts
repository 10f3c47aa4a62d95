/*
 * Takes one purchase through its whole course: plan, price check, order, contract, transport and
 * arrival. It is a single test whose steps share the trader's phone, the plan's name, the order's
 * number and the home page figures read at the start, so each step needs those before it. The
 * figures are checked twice, first by the ordered weights and then by the weights unloaded.
 */
import { sum } from '@common/decimal'
import { CONTRACTS } from '@server/service/contracts/seed'
import { TRUCKS } from '@server/service/fleet/seed'
import { PARTNERS } from '@server/service/partners/seed'
import { SITES } from '@server/service/plans/seed'
import {
  approveOrder,
  openOrder,
  ORDER_LIST,
  orderIs,
  pushToSupplier,
  submitOrder,
  uploadContract,
} from './support/deal/order'
import { makePlan } from './support/deal/plan'
import {
  approvePriceCheck,
  buyFrom,
  openPriceCheck,
  pricePlan,
  submitPriceCheck,
  supplierCard,
  takeIntoUse,
} from './support/deal/pricing'
import {
  dispatchTruck,
  finishDispatching,
  openRequirement,
  publishDelivery,
} from './support/deal/transport'
import { loadTruck, openWaybill, unloadTruck } from './support/deal/waybill'
import type { Phone } from './support/phone'
import { expect, PEOPLE, test } from './support/road'
import { goToTab, openFromWorkbench, pickPartner, readFigure } from './support/steps'

// Every figure below was worked out by hand. The contract sells rebar at 3980 and coil at 4160;
// the customer pays 30% after 30 days and 70% after 60.

// The other roads meet the embedded service; this one meets a service as loose as a real one.
test.use({ loose: true })

/**
 * The later steps find the plan and its price check by this name.
 */
const PLAN = '交通枢纽二标段及滨江实验学校教学楼冬季钢筋采购计划'
const { settledSupplier: cheaper, longNamedSupplier: dearer } = PARTNERS
/**
 * The floating price is added to the selling price, so the rebar earns (3980 + 20 - 3700.55 -
 * 85.5) × 61.337 = 13123.05. Payment comes after 51 days on average (30% × 30 + 70% × 60), so
 * financing costs 4000 × 6.5% × 51 / 360 = 36.83 a tonne, or 2259.25 for the line.
 */
const TERMS = { 运费: '85.5', 浮动价格: '20', 年利率: '6.5' }

/**
 * The first line is rebar, the second coil. The weights are typed for the first supplier alone,
 * yet both cards show a total of 94.672.
 */
const OFFERS = [
  {
    supplier: cheaper,
    lines: [
      { 采购重量: '61.337', 自提价格: '3700.55', ...TERMS },
      { 采购重量: '33.335', 自提价格: '3895.05', ...TERMS },
    ],
  },
  {
    supplier: dearer,
    lines: [
      { 自提价格: '3820.5', 运费: '42.35' },
      { 自提价格: '3990', 运费: '42.35' },
    ],
  },
]

/** What the home page says that the firm has bought, and how many orders wait to be sold. */
const homeFigures = async (phone: Phone) => ({
  bought: await readFigure(phone, '总采购 (元)'),
  toSell: await readFigure(phone, '待销售'),
})

/** The newest waybill of a truck that carries one goods line. */
async function carry(phone: Phone, truckNum: string, loaded: string, unloaded: string) {
  await openFromWorkbench(phone, '运单列表')
  await openWaybill(phone, truckNum)
  await loadTruck(phone, [loaded])
  await unloadTruck(phone, [unloaded])
  await phone.sees(`装车总量：${loaded}吨`, `卸车总量：${unloaded}吨`, '装货凭证', '卸货凭证')
}

test('a deal goes from plan to delivery, and its figures agree to the cent', async ({
  phoneOf,
}) => {
  test.slow()
  const trader = await phoneOf(PEOPLE.trader)
  const manager = await phoneOf(PEOPLE.manager)
  // A figure that still reads 0 is taken as not loaded yet; as a baseline it would spoil the later
  // comparisons. Both figures must therefore be above 0 before the deal starts.
  await expect.poll(async () => Object.values(await homeFigures(trader))).not.toContain(0)
  const before = await homeFigures(trader)

  // Both amounts count from the start of the test, not from the previous call. The comparison is
  // exact, hence `sum` for the money.
  async function homeHasRisenBy(money: number, toSell: number) {
    await goToTab(trader, '首页')
    await expect
      .poll(() => homeFigures(trader))
      .toEqual({ bought: sum([before.bought, money]), toSell: before.toSell + toSell })
  }

  await test.step('a plan is made from a sales contract, and priced against two suppliers', async () => {
    await openFromWorkbench(trader, '采购计划')
    const sites = [SITES.longNamed, SITES.school]
    await makePlan(trader, { name: PLAN, contractCode: CONTRACTS.rebar, sites })
    await pricePlan(trader, PLAN, OFFERS)
    await submitPriceCheck(trader, PLAN)
  })

  await test.step('the manager and the director approve the price check', async () => {
    await approvePriceCheck(manager, '利润可以')
    await approvePriceCheck(await phoneOf(PEOPLE.director), '同意，选价低的一家')
  })

  await test.step('the lines of the cheaper supplier become an order', async () => {
    await openPriceCheck(trader, PLAN)
    const [chosen, rival] = [cheaper, dearer].map((name) => supplierCard(trader, name))
    // Profits of 13123.05 and 6648.67, less financing costs of 2259.25 and 1283.09.
    await expect(chosen).toContainText('总重量94.672吨总利润16229.38元平均净利润171.43元')
    await expect(rival).toContainText('总重量94.672吨总利润9791.94元平均净利润103.43元')
    await takeIntoUse(trader, cheaper)
    await expect(chosen).toContainText('总进价364916.58元')

    await buyFrom(trader, cheaper)
    // Freight is rounded line by line: 5244.31 + 2850.14 = 8094.45, where 94.672 × 85.5 in one go
    // would give 8094.46. With the goods at 226980.64 + 129841.49 this makes 364916.58.
    await trader.sees('226980.64', '129841.49', '运费合计：8094.45', '364916.58')
    await trader.type('收货经办人', '欧阳志明')
    await pickPartner(trader, '请选择承运商', PARTNERS.carrier)
    await trader.tap('发货后结算')
    await trader.tap('保存提交')
    await trader.isAt(ORDER_LIST)
  })

  // A locator looks anew at each use, so after the deliveries `card` stands for the first order on
  // the list as it is then.
  const card = trader.screen.locator('.list-card').first()
  await expect(card).toContainText(/待提交.*356822\.13.*94\.672/)
  const order = (await card.getByRole('heading').innerText()).trim()

  await test.step('the order is approved, put under contract and pushed', async () => {
    await openOrder(trader, order)
    await submitOrder(trader)
    await approveOrder(manager)

    // The home page counts the goods without their freight, and nothing can be sold before it
    // arrives.
    await homeHasRisenBy(356822.13, 0)
    await openFromWorkbench(trader, '采购订单')
    await openOrder(trader, order)
    await uploadContract(trader)
    await orderIs(trader, '待发货')
    await trader.sees(/货款.*挂账金额356822\.13/, /运费.*挂账金额8094\.45/)
    await pushToSupplier(trader, '赵强')
  })

  await test.step('the supplier sees its own side of the order', async () => {
    const supplier = await phoneOf(PEOPLE.supplierTrader)
    await openFromWorkbench(supplier, '采购订单')
    await openOrder(supplier, `商 ${order}`)
    await supplier.sees('356822.13', '已推送，待确认')
    // An absence would also hold on a page that is still empty, so the line above first waits for
    // the content.
    await expect(supplier.screen).not.toContainText(/操作|审批|承运商|挂账|销售合同/)
  })

  await test.step('one truck takes the coil to the school', async () => {
    await publishDelivery(trader)
    // Publishing makes one requirement for each site; the coil for the school comes first on the
    // list, the rebar second.
    await openRequirement(trader, 0)
    await trader.sees(SITES.school, '总重量：33.335')
    await dispatchTruck(trader, TRUCKS.usual)
    await finishDispatching(trader)
    await carry(trader, TRUCKS.usual.truckNum, '33.342', '33.319')
  })

  await test.step('two trucks take the rebar to the other site', async () => {
    await openFromWorkbench(trader, '运输需求')
    await openRequirement(trader, 1)
    await trader.sees(SITES.longNamed, '欧阳志明', '总重量：61.337')
    await dispatchTruck(trader, TRUCKS.usual)
    await dispatchTruck(trader, TRUCKS.second)
    await finishDispatching(trader)
    await carry(trader, TRUCKS.usual.truckNum, '30.701', '30.688')
    await carry(trader, TRUCKS.second.truckNum, '30.636', '30.605')
  })

  await test.step('the order waits to be sold, valued by what has arrived', async () => {
    // The 356596.98 replaces the ordered 356822.13 and is not added to it. The unloaded weights
    // count: 30.688 + 30.605 = 61.293 t of rebar and 33.319 t of coil, not the slightly higher
    // loaded ones.
    await homeHasRisenBy(356596.98, 1)
    await openFromWorkbench(trader, '采购订单')
    await expect(card).toContainText(/待销售.*356596\.98.*94\.612/)
    await openOrder(trader, order)
    await orderIs(trader, '待销售')
    await trader.sees(
      '实际重量：61.293吨实际金额：226817.81',
      '实际重量：33.319吨实际金额：129779.17',
      '实际总量：94.612吨实际总额：356596.98',
      /货款.*挂账金额356596\.98/,
      /运费.*挂账金额8089\.32/,
    )
  })
})
