/*
 * Drives the purchase, delivery, sale and payment services with a seeded sequence of user actions
 * and recomputes the stored totals after each one. stepsFrom turns a seed into a table of steps
 * and a weighted draw, and unlessRefused tells a business refusal from a real failure. The steps
 * change data through requests and demo helpers, while the checks read the record stores directly.
 * settleAll then closes the open claims, after which the checks run once more. The records reached
 * through `made` and the map `supplemented` are shared by steps and checks.
 */
import { expect, test, vi } from 'vitest'
import { APPROVAL } from '@common/approval'
import { CONTRACT } from '@common/contract'
import { CREDIT, CREDIT_TYPE } from '@common/credit'
import { timestamp } from '@common/days'
import { roundMoney, roundWeight, sum, sumOf } from '@common/decimal'
import { isBatch, PAYMENT_APPLICATION as STATUS } from '@common/payment-application'
import {
  ORDER_PAYMENT,
  PURCHASE_ORDER,
  PURCHASE_ORDER_DELIVERED,
  PURCHASE_ORDER_UNDER_CONTRACT,
} from '@common/purchase-order'
import { publishableLines, REQUIREMENT, unpublishedWeight } from '@common/requirement'
import { REVIEW, REVIEW_IN_FORCE } from '@common/review'
import { WAYBILL, WAYBILL_STATES, WAYBILL_UNLOADED } from '@common/waybill'
import { seededRandom } from '../../../tests/support/random'
import { approvalOf } from '../approvals/demo'
import { LAPSED } from '../approvals/lapsing'
import { runningOn } from '../approvals/records'
import { agreements, CONTRACT_PATH, contracts } from '../contracts/records'
import { Refusal } from '../core/reply'
import { roomFor } from '../credits/balance'
import { creditOf, credits, creditsOf, type CreditRecord } from '../credits/records'
import { demoOffset } from '../offsets/demo'
import { offsets } from '../offsets/records'
import { PARTNERS } from '../partners/seed'
import { demoOrder, demoOrderLine, demoPayee } from '../purchase/demo'
import { ORDER_PATH, purchaseOrders, type PurchaseOrderRecord } from '../purchase/records'
import { purchaseOrderView } from '../purchase/views'
import { demoEditRefund, demoRefund } from '../refunds/demo'
import { refunds } from '../refunds/records'
import { demoReturn } from '../returns/demo'
import { returns } from '../returns/records'
import { demoSaleForm } from '../sales-orders/demo'
import { SALES_ORDER_PATH, salesOrderLines, salesOrders } from '../sales-orders/records'
import { testService } from '../testing'
import { demoDispatch, demoFinish, demoPublish } from '../transport/demo'
import { requirements, requirementsOf } from '../transport/records'
import { tripOf } from '../waybills/demo'
import { waybills } from '../waybills/records'
import { demoApply, demoEditApplication, demoPaid, demoPay } from './demo'
import {
  paymentApplications,
  PAYABLE_PATH,
  payableOf,
  PAYMENT_PATH,
  payments,
  type PaymentApplicationRecord,
} from './records'

// Random steps on a few orders, many of which are refused. After each, the figures must agree with
// the records behind them; at the end, every credit can still be settled.

const { demo, trader, manager, supplierTrader } = await testService()
const { call } = trader

const STEPS = 500
const SUPPLIERS = [PARTNERS.supplier, PARTNERS.settledSupplier]
/**
 * The plain carrier is listed twice, so it is drawn two times out of three.
 */
const CARRIERS = [PARTNERS.carrier, PARTNERS.carrier, PARTNERS.carrierWithChoices]

/** The records that the run has made. */
const seeded = { id: { above: call.store.nextId() } }
/**
 * These are functions so that each call reads the store afresh. The lower bound on ids is taken
 * once, when the module loads, and keeps records that existed before out of both the steps and the
 * checks.
 */
const made = {
  orders: () => purchaseOrders.all(call, { ...seeded, firm: call.firmId }),
  contracts: () => contracts.all(call, seeded),
  credits: () => credits.all(call, { ...seeded, firm: call.firmId }),
  applications: () => paymentApplications.all(call, seeded),
  payments: () => payments.all(call, seeded),
  refunds: () => refunds.all(call, seeded),
  returns: () => returns.all(call, seeded),
  requirements: () => requirements.all(call, seeded),
  waybills: () => waybills.all(call, seeded),
}

/** By the ids of the agreements, the contracts that they were added to. */
const supplemented = new Map<number, number>()

const applicationApproval = ({ id }: { id: number }) =>
  approvalOf(demo, APPROVAL.paymentApplication, id)

/** The amount of a batch is not typed. */
const editAmount = (application: PaymentApplicationRecord, totalPrice: number) =>
  demoEditApplication(trader, application.id, isBatch(application) ? {} : { totalPrice })

/**
 * All choices come from one generator, so a seed repeats its run exactly. An extra or dropped draw
 * anywhere shifts all later ones, and a seed may then no longer reach each step that the test
 * requires.
 */
function stepsFrom(seed: number) {
  const random = seededRandom(seed)
  const between = (least: number, most: number) => least + random() * (most - least)
  function any<Row>(rows: Row[]) {
    // An empty list counts as a refusal, so a step that has nothing to work on yet is skipped by
    // unlessRefused instead of failing the test.
    if (!rows.length) throw new Refusal('Nothing to take this step on')
    return rows[Math.floor(random() * rows.length)]
  }
  /** All of it, some of it, or a cent too much. */
  const about = (amount: number) =>
    roundMoney(any([amount, amount, amount * random(), amount + 0.01]))

  // Weights keep three decimals and prices are rounded as money before they are sent. The checks
  // compare most sums exactly, so the fractional charges and adjustments here would bring out a
  // rounding difference.
  const line = (goods: string) =>
    demoOrderLine(goods, Number(between(5, 40).toFixed(3)), roundMoney(between(3500, 4000)), {
      freight: roundMoney(between(40, 90)),
      sundryCharges: any([0, 12.35]),
      sdjustPrice: any([0, -300.5]),
    })
  const payees = () => ({
    ...demoPayee(trader, 'seller', any(SUPPLIERS)),
    ...demoPayee(trader, 'carrier', any(CARRIERS)),
  })
  // Gives the view of the order, with its item list, where creditAt gives the bare record. Both
  // throw a Refusal through `any` when nothing is in the wanted state.
  const orderAt = (...states: number[]) =>
    purchaseOrderView(call, any(made.orders().filter(({ status }) => states.includes(status))))
  const creditAt = (status: number) => any(made.credits().filter((it) => it.status === status))

  /** Publishes what is left of an order, or half of it. */
  async function publish() {
    const order = orderAt(PURCHASE_ORDER.awaitsDelivery, ...PURCHASE_ORDER_DELIVERED)
    // Two draws in three publish the whole remainder. With a share of 0.5, a line with 10 still
    // unpublished is published for 5, which leaves something for a later call.
    const share = any([1, 1, 0.5])
    const steelItemList = publishableLines(order.status, order.itemList).map((it) => ({
      ...it,
      preWeight: roundWeight(unpublishedWeight(it) * share),
    }))
    // deliver needs this id to dispatch a truck for the requirement and to finish it.
    return (await demoPublish(trader, order, { steelItemList }))[0]
  }

  /** Takes a step of approval that suits the record's state. */
  function review(type: number, record: { id: number; status: number }, approved: number) {
    // The kind of approval and the status that means approved must be passed as a pair, since
    // contracts, applications and the other records take that status from different constants.
    const approval = approvalOf(demo, type, record.id)
    const { approve, adopt, reject, withdraw, submit, requestModification } = approval
    // While an approval is running, two draws in five approve. Otherwise an approved record is
    // reopened for modification, and one in another state is submitted or approved. The list holds
    // functions, and only the one drawn is called.
    if (runningOn(call, record)) return any([approve, approve, adopt, reject, withdraw])()
    return record.status === approved ? requestModification() : any([submit, approve, approve])()
  }

  // A step may make several requests. When a later one is refused, the earlier ones stay in force,
  // and the checks then run on that half-finished state.
  const steps = {
    async buy() {
      // Half of the orders ask for a prepayment of 30,000. Two lines of at least 5 at 3500 or more
      // come to 35,000 before charges and adjustments, so the prepayment stays below the price of
      // the goods.
      const { id } = await demoOrder(demo, PURCHASE_ORDER.awaitsContract, {
        ...payees(),
        ...any([{}, { paymentStatus: ORDER_PAYMENT.prepaid, paymentPrice: 30_000 }]),
        itemList: [line('螺纹钢 HRB400E Φ20 北辰钢铁'), line('盘螺 HRB400E Φ8 北辰钢铁')],
      })
      await trader.post(`${ORDER_PATH}/gentLetsign`, { id })
    },
    pushContract: () =>
      trader.post(`${CONTRACT_PATH}/pushContractToSupplier/${any(made.contracts()).id}`),
    answerContract() {
      const answer = any(['pushContractConfirm', 'pushContractBack'])
      return any([trader, supplierTrader]).post(
        `${CONTRACT_PATH}/${answer}/${any(made.contracts()).id}`,
      )
    },
    reviewContract: () => review(APPROVAL.contract, any(made.contracts()), CONTRACT.approved),
    async supplement() {
      const { id: contractId } = any(made.contracts())
      const terms = { contractName: '补充协议', contractCode: 'BC-1', contractLocation: '杭州' }
      const by = any([trader, supplierTrader])
      const { id } = await by.post(`${CONTRACT_PATH}/addAgreement`, { ...terms, contractId })
      // Noted only once the request has succeeded, so checkContracts does not look for an
      // agreement that was refused.
      supplemented.set(id, contractId)
    },
    async deliver() {
      const requireId = await publish()
      const trip = tripOf(trader, await demoDispatch(trader, requireId))
      const asked = (await trip.read()).itemList.map((it) => it.preWeight)
      // Draws a separate factor for each line: 20 asked with a share of 0.7 gives between 14 and
      // 22, as text with three decimals.
      const around = (share: number) => asked.map((it) => (it * between(share, 1.1)).toFixed(3))
      // Three trucks in ten load a weight that differs from the one asked. The unloaded weight
      // below is also drawn around the asked weight, not the loaded one, so a truck can deliver
      // more than it took on.
      await trip.load(random() < 0.3 ? around(0.2) : asked)
      await trip.unload(around(0.7))
      await demoFinish(trader, requireId)
    },
    publish,
    finishDispatch: () => demoFinish(trader, any(made.requirements()).id),
    async giveUpTruck() {
      const trip = tripOf(trader, any(made.waybills()).id)
      await trip.edit({ status: WAYBILL.irregular })
    },
    /** Into any state, with other weights than before. */
    async correctTruck() {
      const trip = tripOf(trader, any(made.waybills()).id)
      const itemList = (await trip.read()).itemList.map((it) => ({
        ...it,
        dischargeWeight: (it.preWeight * between(0.7, 1.1)).toFixed(3),
      }))
      // Each entry of the list leads with the status, and the rest of it is ignored.
      const [status] = any(WAYBILL_STATES)
      await trip.edit({ status, itemList, dischargeTime: timestamp() })
    },
    setState() {
      // The target may be any state, even one that the order could not reach from where it is.
      // Either the service refuses the jump or the figures must still hold after it.
      const [id, status] = [any(made.orders()).id, any(Object.values(PURCHASE_ORDER))]
      return any([trader, manager]).post(`${ORDER_PATH}/edit`, { id, status })
    },
    async sell() {
      const { id } = orderAt(...PURCHASE_ORDER_DELIVERED)
      const form = await demoSaleForm(trader, [id])
      await trader.post(`${SALES_ORDER_PATH}/multiplePurchaseOrder2Sale`, form)
    },
    unsell() {
      const lines = salesOrders
        .all(call, seeded)
        .flatMap((order) => salesOrderLines.of(call, order))
      return trader.del(`/steel/steel/goodsitem/${any(lines).id}`)
    },
    async modifyOrder() {
      // The view is read before the modification is requested, and its lines are sent back with
      // new prices. The payees are drawn again too, so the edit may try to move a credit that
      // already has a payment application to another payee.
      const order = orderAt(PURCHASE_ORDER.awaitsDelivery, PURCHASE_ORDER.awaitsSale)
      const approval = approvalOf(demo, APPROVAL.purchaseOrder, order.id)
      await approval.requestModification()
      await approval.approve()
      const itemList = order.itemList.map((it) => ({ ...it, unitPrice: about(3800) }))
      await trader.post(`${ORDER_PATH}/purchaseOrderEdit`, { ...order, ...payees(), itemList })
    },
    async contractAgain() {
      const { id, status } = orderAt(PURCHASE_ORDER.reopened, PURCHASE_ORDER.awaitsContract)
      // A reopened order has to be approved before it can take a contract again, while one that
      // awaits its contract goes straight on.
      if (status === PURCHASE_ORDER.reopened) {
        await approvalOf(demo, APPROVAL.purchaseOrder, id).approve()
      }
      const way = any(['gentLetsign', 'gentLetsign', 'purchaseorderLinkContract'])
      // Any contract of the run may be drawn, including one made for another order. checkContracts
      // allows for such links.
      const purchaseContractId = any(made.contracts()).id
      await trader.post(`${ORDER_PATH}/${way}`, { id, purchaseContractId })
    },
    returnGoods: () =>
      trader.post(`/steel/express/waybill/waybillaccept/returnGoods/${any(made.orders()).id}`),
    apply() {
      const credit = creditAt(CREDIT.onAccount)
      return demoApply(trader, credit, about(credit.balancePrice))
    },
    applyForBatch() {
      const { supplierId, status } = creditAt(CREDIT.onAccount)
      // Gathers the credits on account that share the payee of the one drawn. Balances of 100 and
      // 50.50 lead to a request for 150.50, for part of it, or for 150.51.
      const batch = made
        .credits()
        .filter((it) => it.supplierId === supplierId && it.status === status)
      return demoApply(trader, batch, about(sumOf(batch, (it) => it.balancePrice)))
    },
    editApplication() {
      const application = any(made.applications())
      return editAmount(application, about(application.totalPrice * 1.2))
    },
    reviewApplication: () =>
      review(APPROVAL.paymentApplication, any(made.applications()), STATUS.approved),
    pay() {
      // An application without a payable drops out here, and a payable with nothing left to pay
      // drops out on the next line.
      const due = made.applications().flatMap((it) => payableOf(call, it) ?? [])
      const { payapplyId, balancePrice } = any(due.filter((it) => it.balancePrice))
      return demoPay(trader, payapplyId, about(balancePrice))
    },
    // Drawn by way of the payments, so only a payable on which something has been paid can be
    // closed.
    close: () => trader.post(`${PAYABLE_PATH}/payOver/${any(made.payments()).payableId}`),
    deletePayment: () => trader.del(`${PAYMENT_PATH}/dell/${any(made.payments()).id}`),
    makeReturn: () =>
      demoReturn(demo, orderAt(...PURCHASE_ORDER_DELIVERED), REVIEW.draft, [about(900), about(50)]),
    // Offsets, returns and refunds start as drafts, and the review steps below carry them further.
    makeOffset: () => demoOffset(demo, orderAt(...PURCHASE_ORDER_DELIVERED), REVIEW.draft),
    reviewOffset: () => review(APPROVAL.offset, any(offsets.all(call, seeded)), REVIEW.approved),
    reviewReturn: () => review(APPROVAL.purchaseReturn, any(made.returns()), REVIEW.approved),
    askBack() {
      const credit = creditAt(CREDIT.awaitsRefund)
      // A credit that awaits a refund has a negative balance, so the sign is turned: -200 asks for
      // 200, for part of it, or for 200.01.
      return demoRefund(demo, credit, REVIEW.draft, about(-credit.balancePrice))
    },
    reviewRefund: () => review(APPROVAL.refund, any(made.refunds()), REVIEW.approved),
  }

  type Name = keyof typeof steps
  const RARE: Name[] = [
    'buy',
    'returnGoods',
    'modifyOrder',
    'deletePayment',
    'publish',
    'giveUpTruck',
    'setState',
    'sell',
  ]
  const OFTEN: Name[] = ['reviewApplication', 'pay']
  const names = Object.keys(steps) as Name[]
  // Each name goes in once, twice or eight times. That makes 8 rare, 16 frequent and 38 other
  // cards, 62 in all, so 500 draws take a rare step about 8 times and `pay` about 65 times. Cards
  // are not removed when drawn.
  const deck = names.flatMap((name) =>
    Array<Name>(RARE.includes(name) ? 1 : OFTEN.includes(name) ? 8 : 2).fill(name),
  )
  return { steps, names, draw: () => any(deck) }
}

/**
 * Adds up the payment records one by one instead of using paidOn from the records module, so the
 * expected figure does not depend on the store's own sum.
 */
const paidOn = ({ id }: { id: number }) =>
  sumOf(payments.all(call, { payapplyId: id }), (payment) => payment.payPrice)

function checkApplications() {
  for (const application of made.applications()) {
    const { status, examineStatus, totalPrice, shares } = application
    const paid = paidOn(application)
    expect(sumOf(shares, (share) => share.amount)).toBe(totalPrice)
    expect(paid).toBeLessThanOrEqual(totalPrice)

    // Outside these two cases only what has been paid remains payable. With 300 paid on an
    // application for 1000, the payable is 1000 with 700 left when approved, but 300 with 0 left
    // while it is being modified. No payable at all counts as zeros, which is right only if
    // nothing was paid.
    const total = status === STATUS.approved || examineStatus === 0 ? totalPrice : paid
    const { totalPrice: payable = 0, balancePrice = 0 } = payableOf(call, application) ?? {}
    expect([payable, balancePrice]).toEqual([total, sum([total, -paid])])
    // A credit that has a share is neither removed nor handed to another payee.
    for (const { creditId } of shares) {
      expect(credits.get(call, creditId).supplierId).toBe(application.supplierId)
    }
  }
}

/**
 * A rejected or lapsed record claims nothing more, though money already paid on an application
 * still counts.
 */
const isVoid = ({ status }: { status: number }) => [REVIEW.rejected, LAPSED].includes(status)

function checkCredit(credit: CreditRecord) {
  const shares = made.applications().flatMap((application) => {
    const share = application.shares.find(({ creditId }) => creditId === credit.id)
    if (!share) return []
    // A batch is paid whole or not at all.
    const paid = Math.min(paidOn(application), share.amount)
    return { paid, applied: isVoid(application) ? paid : share.amount }
  })
  const own = refunds.all(call, { creditId: credit.id })
  const paid = sumOf(shares, (share) => share.paid)
  const applied = sumOf(shares, (share) => share.applied)
  // A refund takes up its amount from the draft on, unless it is void, but counts as refunded only
  // while its review is in force.
  const asked = sumOf(own, (it) => (isVoid(it) ? 0 : it.totalPrice))
  const refunded = sumOf(own, (it) => (REVIEW_IN_FORCE.includes(it.status) ? it.totalPrice : 0))

  expect([credit.applyPrice, credit.payedPrice, credit.refundPrice]).toEqual([applied, paid, asked])
  expect(credit.actualPrice).toBeGreaterThanOrEqual(0)
  expect(refunded <= paid && paid <= applied).toBe(true)
  // A credit can be overpaid by no more than the money still with the payee: with 500 paid and 200
  // refunded, the balance may not fall below -300.
  expect(credit.balancePrice).toBeGreaterThanOrEqual(sum([refunded, -paid]))
}

/** Its trucks decide what an order has taken in, and it never waits for nothing. */
function checkDelivery(order: PurchaseOrderRecord) {
  const trips = waybills.all(call, { purchaseOrderId: order.id })
  // Goods are still expected while a requirement is unfinished or a truck is neither unloaded nor
  // given up as irregular.
  const isOnItsWay =
    requirementsOf(call, order).some((it) => it.status !== REQUIREMENT.finished) ||
    trips.some(({ status }) => ![...WAYBILL_UNLOADED, WAYBILL.irregular].includes(status))
  const unloaded = trips.filter(({ status }) => WAYBILL_UNLOADED.includes(status))
  // Without an unloaded weight, an order that awaits delivery and has nothing on its way must
  // still have a line to publish, or it could never move on.
  if (order.actualWeight) {
    expect(order.actualWeight).toBe(sumOf(unloaded, (trip) => trip.dischargeWeight))
  } else if (order.status === PURCHASE_ORDER.awaitsDelivery && !isOnItsWay) {
    expect(publishableLines(order.status, purchaseOrderView(call, order).itemList)).not.toEqual([])
  }
}

/** No agreement is lost, and the supplier is asked to confirm only what an order stands by. */
function checkContracts() {
  for (const [id, contractId] of supplemented) {
    expect(agreements.get(call, id).contractId).toBe(contractId)
    contracts.get(call, contractId)
  }
  for (const { id, status, purchaseOrderId, totalPrice } of made.contracts()) {
    // A contract may be linked to an order other than the one it was made for. Its price then need
    // not follow its own order, so it is passed over.
    const isOthers = made
      .orders()
      .some((order) => order.purchaseContractId === id && order.id !== purchaseOrderId)
    if (status !== CONTRACT.pushed || isOthers) continue
    const order = purchaseOrders.get(call, purchaseOrderId)
    // The order either holds this very contract or holds none yet. Another id would mean that the
    // supplier is asked to confirm a contract that the order has replaced.
    expect([id, undefined]).toContain(order.purchaseContractId)
    expect(totalPrice).toBe(order.totalPrice)
  }
}

/** The order works out its own totals, and without a return its credits must come to the same. */
function checkOrder(order: PurchaseOrderRecord) {
  const owed = (type: number) =>
    sumOf(creditsOf(call, order), (it) => (it.type === type ? it.actualPrice : 0))
  if (order.status === PURCHASE_ORDER.returned) expect(owed(CREDIT_TYPE.seller)).toBe(0)
  if (!PURCHASE_ORDER_UNDER_CONTRACT.includes(order.status)) return

  // The carrier is owed the planned price until goods have been unloaded, and the actual price
  // from then on.
  const carriage = order.actualWeight ? order.carrierActualPrice : order.carrierPrice
  expect(owed(CREDIT_TYPE.carrier)).toBe(carriage)
  // A return in force changes what the seller is owed, so the comparison with the goods' value
  // holds only without one.
  if (!returns.count(call, { purchaseOrderId: order.id, status: REVIEW_IN_FORCE })) {
    expect(owed(CREDIT_TYPE.seller)).toBe(order.goodsValue)
  }
  const isPrepaid = order.paymentStatus === ORDER_PAYMENT.prepaid
  if (isPrepaid && order.status === PURCHASE_ORDER.awaitsPrepayment) {
    // An order may wait for its prepayment only while the net payment falls short: with 30,000
    // asked, 29,999.99 still waits, but 30,000 must have moved it on. Money refunded does not
    // count as paid.
    const { payedPrice, refundPrice } = creditOf(call, order, 'seller')!
    expect(sum([payedPrice, -refundPrice])).toBeLessThan(order.paymentPrice)
  }
}

function checkAll() {
  checkApplications()
  made.credits().forEach(checkCredit)
  made.orders().forEach(checkOrder)
  made.orders().forEach(checkDelivery)
  checkContracts()
  // checkCredit caps what it counts at each share, so this total also catches money that was paid
  // but reached no credit, or was counted on two.
  expect(sumOf(made.credits(), (credit) => credit.payedPrice)).toBe(
    sumOf(made.payments(), (payment) => payment.payPrice),
  )
}

const unlessRefused = (step: () => Promise<unknown>) =>
  Promise.resolve()
    .then(step)
    .then(
      () => true,
      (error) => (error instanceof Refusal ? false : Promise.reject(error)),
    )

/** What users would do to clear their desk: pay what is approved, and have the rest rejected. */
async function settleAll() {
  // Withdrawing comes first, and the payable is looked up after it, so that the payment goes by
  // the state in which the withdrawal leaves the application.
  for (const it of made.applications()) {
    if (runningOn(call, it)) await applicationApproval(it).withdraw()
    if (payableOf(call, it)?.balancePrice) await demoPay(trader, it.id)
  }
  for (const { id } of made.refunds().filter((it) => runningOn(call, it))) {
    await approvalOf(demo, APPROVAL.refund, id).withdraw()
  }
  for (const it of made.applications().filter(({ status }) => status !== STATUS.approved)) {
    await unlessRefused(async () => {
      // Cuts the application down to what was paid on it, or to one cent if nothing was, so that
      // its rejection gives up the whole unpaid rest.
      await editAmount(it, paidOn(it) || 0.01)
      await applicationApproval(it).submit()
      await applicationApproval(it).reject()
    })
  }
  for (const { id, creditId } of made.refunds().filter((it) => it.status !== REVIEW.approved)) {
    // The refund is set to the amount that its credit still has room for. Without room it is left
    // as it stands, and the test's last checks still require that no draft remains.
    const totalPrice = roomFor(credits.get(call, creditId), 'refund', id)
    if (!totalPrice) continue
    await demoEditRefund(trader, id, { totalPrice })
    await approvalOf(demo, APPROVAL.refund, id).approve()
  }
  // Runs last, on the balances that the closed claims have left. A negative one is refunded, a
  // positive one is paid, and zero needs nothing.
  for (const credit of made.credits()) {
    if (credit.balancePrice < 0) await demoRefund(demo, credit, REVIEW.approved)
    if (credit.balancePrice > 0) await demoPaid(demo, credit)
  }
}

test.each([103, 108])(
  'the figures hold through the random steps of seed %d',
  async (seed) => {
    // Anything logged as an error during the run fails the test at its end, even if no step threw.
    const crashes = vi.spyOn(console, 'error')
    const { steps, names, draw } = stepsFrom(seed)
    supplemented.clear()
    const taken = new Set<string>()
    // These purchases run outside unlessRefused, so a refusal here fails the test at once. They
    // run one after another, which keeps the order of the random draws fixed.
    for (const first of [steps.buy, steps.buy, steps.buy]) await first()
    for (let at = 0; at < STEPS; at++) {
      const name = draw()
      if (await unlessRefused(steps[name])) taken.add(name)
      // Checked after refused steps too, since a refusal must leave the figures consistent as
      // well.
      checkAll()
    }
    // Guards against a run that proves little because a step was refused each time. A failure
    // lists the names of those steps. `buy` is left out because it already ran above.
    expect(names.filter((name) => name !== 'buy' && !taken.has(name))).toEqual([])

    await settleAll()
    checkAll()
    expect(made.credits().filter(({ status }) => status !== CREDIT.settled)).toEqual([])
    const unsubmitted: number[] = [REVIEW.draft, REVIEW.reopened]
    const claimants = [...made.applications(), ...made.refunds()]
    expect(claimants.filter(({ status }) => unsubmitted.includes(status))).toEqual([])
    expect(crashes).not.toHaveBeenCalled()
  },
  120_000,
)
