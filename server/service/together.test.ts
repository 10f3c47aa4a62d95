/*
 * Plays two people working on the same records against one in-process service, and checks how the
 * later one fares. Entries in the three tables are functions that build their own records inside a
 * test and return a read, a first step and a second step. One actor reads, a colleague does the
 * first step, and the first actor then tries the second step on what was read before. The tables
 * differ in what is expected of that late step: refusal until the read is repeated, an error that
 * names the way out, or plain success. Entries are functions because records made while the module
 * loads would fall outside the transaction that is rolled back after each test.
 */
import { expect, test } from 'vitest'
import { APPROVAL } from '@common/approval'
import { PAYEE_ACCOUNT_FIELDS } from '@common/credit'
import { INVOICING } from '@common/invoicing'
import type { Figure } from '@common/decimal'
import type { GoodsItem } from '@common/goods-line'
import { pick } from '@common/loose'
import type { PurchasePlan } from '@common/plan'
import { OUTDATED } from '@common/protocol'
import { PURCHASE_ORDER } from '@common/purchase-order'
import { SALES_ORDER } from '@common/sales-order'
import { PEOPLE } from './account/seed'
import { approvalOf } from './approvals/demo'
import { demoBillForm } from './bills/demo'
import { BILL_PATH } from './bills/records'
import { demoContract } from './contracts/demo'
import { CONTRACT_PATH } from './contracts/records'
import { CONTRACTS } from './contracts/seed'
import type { Actor } from './core/demo'
import { DRIVER_PATH, TRUCK_PATH, trucks } from './fleet/records'
import { demoClose, demoInvoiceApplication, demoInvoices } from './invoicing/demo'
import { INVOICE_APPLICATION_PATH } from './invoicing/records'
import { demoGroup } from './messages/demo'
import { demoPartner } from './partners/demo'
import { PARTNERS } from './partners/seed'
import { demoApply, demoCredit, demoEditApplication, demoPay } from './payments/demo'
import { PAYABLE_PATH, payableOf } from './payments/records'
import { demoProject, makePlan, planForm } from './plans/demo'
import { PLAN_PATH } from './plans/records'
import { SITES } from './plans/seed'
import { makePriceCheck, pricingForm, type Offer } from './pricing/demo'
import { demoOrder, demoOrderForm, demoPayee } from './purchase/demo'
import { ORDER_PATH, RETURN_GOODS_PATH } from './purchase/records'
import { demoRelay, quoteForm } from './relays/demo'
import { RELAY_PATH } from './relays/records'
import { demoDelivered, demoSaleForm, demoSalesOrder, type Prices } from './sales-orders/demo'
import { SALES_ORDER_PATH } from './sales-orders/records'
import { demoCorrect, demoStatement } from './statements/demo'
import { noticeForm } from './shipping-notices/demo'
import { NOTICE_PATH } from './shipping-notices/records'
import { testService } from './testing'
import { demoDispatch, demoPublish } from './transport/demo'
import { demoInbound, demoWarehouse, inboundRow } from './warehouse/demo'
import { WAREHOUSE_ORDER_PATH, WAREHOUSE_PATH } from './warehouse/records'
import { tripOf } from './waybills/demo'
import { WAYBILL_PATHS, waybills } from './waybills/records'

/**
 * Awaited at module level, because the call registers the hooks that open and roll back a
 * transaction around each test. The tests share this one service and its store, so they have to
 * run one after another: run concurrently, one rollback would take away the writes of another
 * test.
 */
const { demo, trader } = await testService()

/**
 * One supplier only. The steps in priced() work on the first block of the price check and look at
 * no other.
 */
const OFFERS: Offer[] = [[PARTNERS.supplier, 20, 10]]
/**
 * Six equal entries, for a sale over two delivered orders. pricedWith passes only the first three
 * to leave the rest unpriced. fill puts the same inner array in all six places, so changing one
 * entry in place would change them all.
 */
const ALL_PRICED = Array(6).fill([3736, -20, 85]) satisfies Prices
const COMPANY = '/system/tenant/company'
const WORK_ORDER_PATH = '/steel/steel/workorder'

/**
 * Two steps that meet on the same records. The steps take their actor as a parameter because
 * playTogether picks the people: read and second run as one person, first as the other. A step may
 * ignore the actor it is given, for example when a supplier or the approvers have to act.
 */
interface Deal {
  /** What both have on their page. */
  read: (actor: Actor) => Promise<unknown>
  /**
   * Has to succeed, since playTogether awaits it without catching anything. A failure here fails
   * the test before the late step is tried.
   */
  first: (actor: Actor) => Promise<unknown>
  /**
   * Entries in the refused table get this called twice, once to be refused and once after the new
   * read, so it must be repeatable. Where the body is built beforehand, both calls send the same
   * one, and the read between them is what makes the difference.
   */
  second: (actor: Actor) => Promise<unknown>
}

/**
 * A deal whose late step fails with an explanation, together with the step that follows the
 * explanation.
 */
interface Advice extends Deal {
  /**
   * Compared with the message of the error by toThrow: a string has to occur somewhere in it, a
   * regular expression has to match it.
   */
  says: string | RegExp
  /**
   * Done by the person who was refused, with no new read in between. It therefore has to pass for
   * someone whose page is still the old one.
   */
  onward: (actor: Actor) => Promise<unknown>
}

/**
 * The path is fixed while a scenario is built, the actor only when playTogether runs it. The same
 * function can thus read for the first time and again later.
 */
const readAt = (path: string) => (actor: Actor) => actor.get(path)

/**
 * Based on the contract that begunWithContract changes, so a change to that contract concerns the
 * plans made from this.
 */
const REBAR_PLAN = { name: '补货计划', contractCode: CONTRACTS.rebar, sites: [SITES.homes] }
const newPlan = () => makePlan(trader, REBAR_PLAN)

/**
 * Returns a new list in which only the first line differs, so the caller's snapshot keeps its old
 * weight. The list needs at least one line: from an empty one this would make a line that has a
 * weight and nothing else.
 */
const cut = ([first, ...rest]: { preWeight: Figure }[]) => [{ ...first, preWeight: 21 }, ...rest]

/** A sales contract is modified, which its approvers agree to. */
async function amend(change: (lines: GoodsItem[]) => object[]) {
  // Taken before anything is requested. The put below sends this snapshot back whole, with nothing
  // but the lines replaced.
  const contract = demoContract(trader, CONTRACTS.rebar)
  const approval = approvalOf(demo, APPROVAL.contract, contract.id)
  // Approval is needed twice: the first round agrees to the request to modify, the one after the
  // put agrees to the changed contract. Without the last one the contract would be left in the
  // middle of its modification, and a scenario would test that instead of the changed lines.
  await approval.requestModification()
  await approval.approve()
  const itemList = change(contract.itemList)
  await demo.as(PEOPLE.manager).put(CONTRACT_PATH, { ...contract, itemList })
  await approval.approve()
}

/**
 * Sets a single period of 45 days for the whole 100 percent. Forms priced for 20 days no longer
 * agree with the contract after this. Only the id is used, so a whole contract can be passed as
 * well as an object with just its id.
 */
const setPeriods = (actor: Actor, { id }: { id: number }) => {
  const steelContractPricing = [{ contractDays: 45, contractProportion: 100 }]
  return actor.post(`${CONTRACT_PATH}/updateSteelContractPricing`, { id, steelContractPricing })
}

/** A price check of a plan, collected all at once after so many days. */
const pricedFor = async (plan: PurchasePlan, contractDays: number) =>
  (await pricingForm(trader, plan, OFFERS)).map((block) => ({
    ...block,
    itemList: block.itemList.map((line) => ({
      ...line,
      steelContractPricing: [
        { ...line.steelContractPricing[0], contractDays, contractProportion: 100 },
      ],
    })),
  }))

/** A form begins with a sales contract, and a colleague changes that meanwhile. */
async function begunWithContract(
  form: 'order' | 'plan' | 'price check',
  change: 'weight' | 'periods' | 'project',
): Promise<Deal> {
  // Read before the change, so that the order form below carries the lines as they were.
  const { id, itemList } = demoContract(trader, CONTRACTS.rebar)
  // All three forms are built on every call, whichever is asked for, so a plan is also made for an
  // order scenario. They are finished before the colleague acts, which is what makes them out of
  // date. The price check is written for 20 days, against the 45 that setPeriods brings.
  const begun = {
    order: [`${ORDER_PATH}/purchaseorderAdd`, demoOrderForm(trader, { itemList })],
    plan: [PLAN_PATH, planForm(trader, REBAR_PLAN)],
    'price check': [`${PLAN_PATH}/addPurchasePricing`, await pricedFor(await newPlan(), 20)],
  } satisfies Record<string, [path: string, body: object]>
  const [path, body] = begun[form]
  // The weight goes through amend, which acts as the manager and the approvers and ignores the
  // actor. The other two changes are made by the actor passed in.
  const changes = {
    weight: () => amend(cut),
    periods: (actor: Actor) => setPeriods(actor, { id }),
    project: (actor: Actor) =>
      actor.put(`${CONTRACT_PATH}/updateProjectContract`, { id, project: '二期' }),
  }
  return {
    read: readAt(`${CONTRACT_PATH}/${id}`),
    first: changes[change],
    // Sends the form chosen above, unchanged on each call.
    second: (actor) => actor.post(path, body),
  }
}

/** A colleague changes a plan, while `begin` goes on from what it was. */
async function planChanged(
  changesOf: (plan: PurchasePlan) => object,
  begin: (actor: Actor, plan: PurchasePlan) => Promise<unknown>,
): Promise<Deal> {
  // One snapshot serves both sides: the first step sends it with changes laid over it, the second
  // starts from it untouched.
  const plan = await newPlan()
  return {
    read: readAt(`${PLAN_PATH}/${plan.id}`),
    // The whole plan is sent, not only the changes. changesOf gets the plan so that a change can
    // be derived from it, such as a copy of its lines with the first one cut.
    first: (actor) => actor.put(PLAN_PATH, { ...plan, ...changesOf(plan) }),
    second: (actor) => begin(actor, plan),
  }
}

const notify = (actor: Actor, plan: PurchasePlan) => actor.post(NOTICE_PATH, noticeForm(demo, plan))

/**
 * The form is made when the step runs, but from the plan object that was handed in. A caller who
 * passes an old snapshot prices the plan as it was then.
 */
const priceAnew = async (actor: Actor, plan: PurchasePlan) =>
  actor.post(`${PLAN_PATH}/addPurchasePricing`, await pricingForm(trader, plan, OFFERS))

/**
 * An empty list falls back to the id of the plan, so the page of the plan is read by default. With
 * 'list' the path ends in /list instead, for someone who deletes from the overview without opening
 * the plan.
 */
async function planDeleted({ list = '', first = priceAnew } = {}): Promise<Deal> {
  const plan = await newPlan()
  return {
    read: readAt(`${PLAN_PATH}/${list || plan.id}`),
    first: (actor) => first(actor, plan),
    second: (actor) => actor.del(`${PLAN_PATH}/${plan.id}`),
  }
}

/**
 * Makes a plan with a price check and offers the steps that people take on them. The steps build
 * their bodies from the block and the plan caught here, so they keep sending this state even after
 * another step has changed what is stored.
 */
async function priced() {
  const plan = await newPlan()
  const check = await makePriceCheck(demo, plan, OFFERS)
  const [block] = await check.blocks()
  return {
    ...check,
    read: readAt(`${PLAN_PATH}/getPricingByPlanId/${check.key}`),
    /** The price checks are listed, and deleted, on the page of their plan. */
    readPlan: readAt(`${PLAN_PATH}/${plan.id}`),
    // Gives every line of the block the same new price and leaves its other values and ids alone,
    // so existing lines are changed and none is added.
    reprice(actor: Actor) {
      const itemList = block.itemList.map((line) => ({ ...line, selfLiftPrice: 4400 }))
      return actor.post(`${PLAN_PATH}/updatePurchasePricing/1`, [{ ...block, itemList }])
    },
    use: (actor: Actor) => actor.post(`${PLAN_PATH}/pricingSupplierSure/${block.id}`),
    // The first line is missing from the body, while the block keeps its id. The omission is what
    // asks for the removal.
    takeOutLine(actor: Actor) {
      const itemList = block.itemList.slice(1)
      return actor.post(`${PLAN_PATH}/updatePurchasePricing/1`, [{ ...block, itemList }])
    },
    remove: (actor: Actor) => actor.del(`${PLAN_PATH}/deletePricingByIds/${check.id}`),
    removePlan: (actor: Actor) => actor.del(`${PLAN_PATH}/${plan.id}`),
    // Takes the changes first and the actor later, so that a scenario can use the result directly
    // as a step. Only the first line of the plan is changed, for example to a weight of 21.
    correctPlan: (changes: object) => (actor: Actor) => {
      const [first, ...rest] = plan.itemList
      return actor.put(PLAN_PATH, { ...plan, itemList: [{ ...first, ...changes }, ...rest] })
    },
    // The word item is joined to the plan path without a slash, so this addresses a path beside
    // that of the plans, not one below it.
    dropProduct: (actor: Actor) => actor.del(`${PLAN_PATH}item/${plan.itemList[0].id}`),
    // Sends the original block along with its copy. The copy and its lines have null for an id,
    // which sets them apart from the stored ones.
    copyBlock(actor: Actor) {
      const itemList = block.itemList.map((line) => ({ ...line, id: null }))
      const copy = { ...block, id: null, itemList }
      return actor.post(`${PLAN_PATH}/updatePurchasePricing/1`, [block, copy])
    },
  }
}

/**
 * An approved application over one statement, with the upload of an invoice as the first step. The
 * id is returned beside the deal because the callers need it for their own second step, and take
 * it out before they spread the rest.
 */
async function invoiced() {
  const { id } = await demoInvoiceApplication(demo, INVOICING.approved, [await demoStatement(demo)])
  return {
    id,
    read: readAt(`${INVOICE_APPLICATION_PATH}/${id}`),
    first: (actor: Actor) => demoInvoices(actor, { id }, { 26310001: 100 }),
  }
}

/**
 * Publishes the delivery of an order and keeps the first requireId that comes back. Whoever calls
 * dispatch does so on that same requireId, which lets two people dispatch for one delivery.
 */
async function published() {
  const order = await demoOrder(demo, PURCHASE_ORDER.awaitsDelivery)
  const [requireId] = await demoPublish(trader, order)
  return {
    order,
    read: readAt(`${ORDER_PATH}/${order.id}`),
    dispatch: (actor: Actor) => demoDispatch(actor, requireId),
  }
}

/**
 * The next stage after published(). loaded() and unloaded() build on this in turn, so a change
 * here reaches the scenarios of all three.
 */
async function dispatched() {
  const trip = tripOf(trader, await (await published()).dispatch(trader))
  return { trip, read: readAt(`${WAYBILL_PATHS.detail}/${trip.id}`) }
}

/**
 * Reads the waybill itself right before it saves, and changes nothing but deliveryTime. The model
 * it sends is therefore current when the step runs, unlike a model that a scenario has read
 * beforehand.
 */
const setLoadingTime = (id: number) => async (actor: Actor) => {
  const { model } = await tripOf(actor, id).read()
  await actor.post(WAYBILL_PATHS.edit, { ...model, deliveryTime: '2026-01-02' })
}

async function loaded() {
  const { trip, read } = await dispatched()
  await trip.load([10, 10])
  return { trip, read }
}

/**
 * The receipt is fetched once the goods are unloaded, and askToSign sends that copy each time.
 * After a correction of the weights it still carries the earlier ones.
 */
async function unloaded() {
  const { trip, read } = await loaded()
  await trip.unload([10, 10])
  const [receipt] = await trader.get(`${WAYBILL_PATHS.receipt}/list`, { waybillId: trip.id })
  return {
    trip,
    read,
    readReceipt: readAt(`${WAYBILL_PATHS.receipt}/${receipt.id}`),
    askToSign: (actor: Actor) => actor.post(`${WAYBILL_PATHS.receipt}/signIn`, receipt),
  }
}

/** The later of two people is refused, and can go on once their page has read again. */
const refused: Record<string, () => Promise<Deal>> = {
  'a plan is deleted that has got a price check': () => planDeleted(),
  'a plan is deleted from the list': () => planDeleted({ list: 'list' }),
  'a plan is deleted that was sent to a supplier': () =>
    planDeleted({ first: (_, plan) => demoRelay(demo, plan) }),
  async 'a plan is deleted for which a supplier has saved a quote'() {
    const plan = await newPlan()
    const relay = await demoRelay(demo, plan)
    return {
      read: readAt(`${PLAN_PATH}/${plan.id}`),
      // The supplier does this, whichever colleague playTogether passes in.
      first: () => demo.as(PEOPLE.supplierTrader).put(RELAY_PATH, quoteForm(relay)),
      second: (actor) => actor.del(`${PLAN_PATH}/${plan.id}`),
    }
  },
  'an order is made of a contract that was cut': () => begunWithContract('order', 'weight'),
  'a plan is made of a contract that was cut': () => begunWithContract('plan', 'weight'),
  'a plan is priced whose contract has got other periods': () =>
    begunWithContract('price check', 'periods'),
  async 'a plan is priced that has another contract by now'() {
    const other = demoContract(trader, CONTRACTS.sections)
    // Done before the deal begins, so it belongs to the starting state. The change under test is
    // that the plan moves to this contract.
    await setPeriods(trader, other)
    return planChanged(() => ({ salesContractId: other.id }), priceAnew)
  },
  'a plan is priced that was cut': () =>
    planChanged(({ itemList }) => ({ itemList: cut(itemList) }), priceAnew),
  'a shipping notice is written for a plan that was cut': () =>
    planChanged(({ itemList }) => ({ itemList: cut(itemList) }), notify),
  async 'a price check is submitted at a new price'() {
    const { read, reprice, approval } = await priced()
    // Nothing but the actor is passed on submitting, no price. That the prices are old can only be
    // told from what this actor has read.
    return { read, first: reprice, second: (actor) => approval.submit(actor) }
  },
  async 'a price check is changed whose plan was cut'() {
    const { read, correctPlan, reprice } = await priced()
    return { read, first: correctPlan({ preWeight: 21 }), second: reprice }
  },
  async 'a price check is deleted after its prices changed'() {
    const { readPlan, reprice, remove } = await priced()
    return { read: readPlan, first: reprice, second: remove }
  },
  async 'a line is taken out of a price check that was chosen'() {
    const { read, use, takeOutLine } = await priced()
    return { read, first: use, second: takeOutLine }
  },
  async 'a price check is deleted of which a supplier was chosen'() {
    const { readPlan, use, remove } = await priced()
    return { read: readPlan, first: use, second: remove }
  },
  async 'a plan is deleted for which a supplier was chosen'() {
    const { readPlan, use, removePlan } = await priced()
    return { read: readPlan, first: use, second: removePlan }
  },
  async 'an invoice application is closed after an invoice was uploaded'() {
    const { id, ...deal } = await invoiced()
    return { ...deal, second: (actor) => demoClose(actor, { id }) }
  },
  async 'an invoice application is submitted after its statement was corrected'() {
    const statement = await demoStatement(demo)
    const { id } = await demoInvoiceApplication(demo, INVOICING.draft, [statement])
    return {
      read: readAt(`${INVOICE_APPLICATION_PATH}/${id}`),
      first: (actor) => demoCorrect(actor, statement, { statementBasicprice: 4000 }),
      second: (actor) => approvalOf(demo, APPROVAL.invoiceApplication, id).submit(actor),
    }
  },
  async 'the invoiced amount is typed after an invoice was uploaded'() {
    const { id, ...deal } = await invoiced()
    const body = { id, invoiceAlreadyAmount: 150 }
    const path = `${INVOICE_APPLICATION_PATH}/editResidue`
    return { ...deal, second: (actor) => actor.post(path, body) }
  },
  async 'a sales order is billed after its prices changed'() {
    const order = await demoSalesOrder(demo, SALES_ORDER.approved)
    const form = await demoBillForm(trader, [order.id])
    return {
      // This page is fetched with a post, so readAt, which uses get, does not fit.
      read: (actor) => actor.post(`${SALES_ORDER_PATH}/getSalesBillInfo/${form.uuid}`),
      // The order ends up approved again, as it was when the bill form was made. What differs by
      // then is its prices, not its status.
      async first(actor) {
        const approval = approvalOf(demo, APPROVAL.salesOrder, order.id)
        await approval.requestModification()
        await approval.approve()
        const itemList = order.itemList.map((line) => ({ ...line, statementBasicprice: 4000 }))
        await actor.post(`${SALES_ORDER_PATH}/salesorderEdit`, { ...order, itemList })
        await approval.approve()
      },
      second: (actor) => actor.post(`${BILL_PATH}/salesOrderStatement`, form),
    }
  },
  async 'an order is put on sale after its goods went back'() {
    const { id } = await demoDelivered(demo)
    const body = { id, status: PURCHASE_ORDER.awaitsSale }
    return {
      read: readAt(`${ORDER_PATH}/${id}`),
      first: (actor) => actor.post(`${RETURN_GOODS_PATH}/${id}`),
      second: (actor) => actor.post(`${ORDER_PATH}/edit`, body),
    }
  },
  async 'an order is returned after a truck was dispatched for it'() {
    const { order, read, dispatch } = await published()
    const second = (actor: Actor) => actor.post(`${RETURN_GOODS_PATH}/${order.id}`)
    return { read, first: dispatch, second }
  },
  async 'an order is returned after its supplier has confirmed the contract'() {
    const { id } = await demoOrder(demo, PURCHASE_ORDER.awaitsContract)
    await trader.post(`${ORDER_PATH}/gentLetsign`, { id })
    // Read only after gentLetsign, because the push and the confirmation both need the
    // purchaseContractId of the order.
    const { purchaseContractId } = await trader.get(`${ORDER_PATH}/${id}`)
    await trader.post(`${CONTRACT_PATH}/pushContractToSupplier/${purchaseContractId}`)
    const supplier = demo.as(PEOPLE.supplierTrader)
    return {
      read: readAt(`${ORDER_PATH}/${id}`),
      first: () => supplier.post(`${CONTRACT_PATH}/pushContractConfirm/${purchaseContractId}`),
      second: (actor) => actor.post(`${RETURN_GOODS_PATH}/${id}`),
    }
  },
  async 'an order is set by hand after its delivery was published'() {
    const order = await demoOrder(demo, PURCHASE_ORDER.awaitsDelivery)
    const body = { id: order.id, status: PURCHASE_ORDER.awaitsSale }
    return {
      read: readAt(`${ORDER_PATH}/${order.id}`),
      first: (actor) => demoPublish(actor, order),
      second: (actor) => actor.post(`${ORDER_PATH}/edit`, body),
    }
  },
  async 'a truck is saved with a driver whose number was corrected'() {
    // Needs a truck in the demo data that has at least one driver. Without one, find gives
    // undefined and the destructuring throws.
    const { id, driverIds } = trucks.all(trader.call).find((truck) => truck.driverIds.length)!
    const driver = await trader.get(`${DRIVER_PATH}/${driverIds[0]}`)
    // Filled by read and sent back by second. The new read replaces it, so here the repeated step
    // sends fresh data, not the body that was refused.
    let truck: object
    return {
      read: async (actor) => (truck = await actor.get(`${TRUCK_PATH}/${id}`)),
      first: (actor) =>
        actor.put(`${DRIVER_PATH}/editDriverWithTruck`, { ...driver, phonenumber: '13612340000' }),
      second: (actor) => actor.put(`${TRUCK_PATH}/editTruckWithDriver`, truck),
    }
  },
  async 'a driver’s loading is passed after a colleague has rejected it'() {
    const { trip, read } = await dispatched()
    await trip.reportLoading([10, 10])
    return {
      read,
      first: (actor) => tripOf(actor, trip.id).rejectLoading('磅单缺少盖章'),
      // The test expects this to pass after the new read, so a rejection does not rule out passing
      // the loading. It only has to have been seen.
      second: (actor) => tripOf(actor, trip.id).passLoading([10, 10]),
    }
  },
  async 'a waybill is corrected after the receiver has signed'() {
    const { trip, read, askToSign } = await unloaded()
    // Read before the signature and sent back afterwards. Using setLoadingTime here would read the
    // waybill anew and so miss the conflict.
    const { model } = await trip.read()
    return {
      read,
      async first(actor) {
        const { webviewUrl } = await askToSign(actor)
        // Asking for the signature only yields an address. The post to it is what signs.
        await actor.send('POST', webviewUrl)
      },
      second: (actor) => actor.post(WAYBILL_PATHS.edit, { ...model, deliveryTime: '2026-01-02' }),
    }
  },
  async 'a receipt is signed after its weight was corrected'() {
    const { trip, readReceipt, askToSign } = await unloaded()
    const { model } = await trip.read()
    // The goods were unloaded at 10 and 10, and the correction makes that 9 and 9, while the
    // receipt to be signed still dates from before.
    const itemList = model.itemList.map((line) => ({ ...line, dischargeWeight: 9 }))
    return {
      read: readReceipt,
      first: (actor) => actor.post(WAYBILL_PATHS.edit, { ...model, itemList }),
      second: askToSign,
    }
  },
  async 'a partner is saved after both have removed the same contact'() {
    const partner = demoPartner(trader, PARTNERS.customer)
    // The id comes from the partner as first read, so both people remove the very same contact.
    const removeContact = (actor: Actor) =>
      actor.post(`${COMPANY}/removeCompanyContacts/${partner.contactsList[0].id}`)
    const save = (actor: Actor, changes: object) =>
      actor.post(`${COMPANY}/editMallCompany`, { ...partner, contactsList: [], ...changes })
    return {
      read: readAt(`${COMPANY}/${partner.id}`),
      async first(actor) {
        await removeContact(actor)
        await save(actor, { address: '新址' })
      },
      // The contact is already gone when this runs, and the test runs it twice. Removing it once
      // more must therefore not fail after the new read.
      async second(actor) {
        await removeContact(actor)
        await save(actor, { tel: '021-58000000' })
      },
    }
  },
  async 'the former default warehouse is saved'() {
    const id = await demoWarehouse(trader, '东库', { isDefault: 1 })
    // Read while this warehouse is still the default, then sent back whole under a new name after
    // another one has become the default.
    const stored = await trader.get(`${WAREHOUSE_PATH}/${id}`)
    return {
      read: readAt(`${WAREHOUSE_PATH}/${id}`),
      first: (actor) => demoWarehouse(actor, '西库', { isDefault: 1 }),
      second: (actor) => actor.put(WAREHOUSE_PATH, { ...stored, name: '东一库' }),
    }
  },
  async 'a work order is closed over an unread reply'() {
    const fields = { title: '缺质保书', orderLever: 1, accepStatus: 2, content: '请补' }
    const { id } = await trader.post(WORK_ORDER_PATH, { ...fields, userNameVos: [] })
    return {
      read: readAt(`${WORK_ORDER_PATH}/${id}`),
      first: (actor) => actor.post(`${WORK_ORDER_PATH}/relayWorkorder`, { id, content: '已补' }),
      second: (actor) => actor.post(`${WORK_ORDER_PATH}/closeWorkorder/${id}`),
    }
  },
}

/**
 * Accepts one waybill or two, as in 采购单12 … 请清空运单3、4的网价. The anchor makes sure that the message
 * begins with the order concerned.
 */
const CLEAR_PRICE = /^采购单\d+.*请清空运单\d+(、\d+)?的网价/
const UNTICK = /^销售单\d+.*请取消勾选其产品/

/** Two delivered orders are priced on one sale, when `first` does something about the second. */
async function pricedWith(first: (actor: Actor, order: { id: number }) => Promise<unknown>) {
  // The order of the two matters: first acts on the second one, and the one kept has to come first
  // for the shortened price list below.
  const [kept, order] = [await demoDelivered(demo), await demoDelivered(demo)]
  const form = await demoSaleForm(trader, [kept.id, order.id], ALL_PRICED)
  // Only the first three places have prices, which leaves out those that the message asks to
  // clear. This form is also made before the colleague acts, so going on needs no new form from
  // the server, only fewer prices.
  const rest = await demoSaleForm(trader, [kept.id, order.id], ALL_PRICED.slice(0, 3))
  const sell = (body: object) => (actor: Actor) =>
    actor.post(`${SALES_ORDER_PATH}/multiplePurchaseOrder2Sale`, body)
  return {
    read: readAt(`${ORDER_PATH}/${order.id}`),
    first: (actor: Actor) => first(actor, order),
    second: sell(form),
    says: CLEAR_PRICE,
    onward: sell(rest),
  }
}

/** Two sales orders are ticked on one bill, when the second is modified. */
async function tickedWhileModified({ isApproved }: { isApproved: boolean }) {
  const kept = await demoSalesOrder(demo, SALES_ORDER.approved)
  const order = await demoSalesOrder(demo, SALES_ORDER.approved)
  const form = await demoBillForm(trader, [kept.id, order.id])
  // Keeps the rest of the form and swaps its lines, so that the refused bill and the one without
  // the second order differ in nothing else.
  const bill = (itemList: object[]) => (actor: Actor) =>
    actor.post(`${BILL_PATH}/salesOrderStatement`, { ...form, itemList })
  return {
    read: (actor: Actor) => actor.post(`${SALES_ORDER_PATH}/getSalesBillInfo/${form.uuid}`),
    async first(actor: Actor) {
      const approval = approvalOf(demo, APPROVAL.salesOrder, order.id)
      await approval.requestModification()
      await approval.approve()
      // Just the remark changes, no price. The order is still expected to be named as one to
      // untick.
      const itemList = order.itemList.map((line) => ({ ...line, remark: '含税' }))
      await actor.post(`${SALES_ORDER_PATH}/salesorderEdit`, { ...order, itemList })
      // Without this the order stays open for modification, with it the order is approved again in
      // its new form. The same message is expected either way.
      if (isApproved) await approval.approve()
    },
    second: bill(form.itemList),
    says: UNTICK,
    onward: bill(form.itemList.filter((line) => line.bissinessId === kept.id)),
  }
}

/** A payable that nothing was paid on is gone while its application is modified. */
async function accountChanged({ paid = 0 } = {}): Promise<Advice> {
  const payee = demoPayee(trader, 'seller', PARTNERS.supplierWithChoices)
  const order = await demoOrder(demo, PURCHASE_ORDER.awaitsDelivery, payee)
  const id = await demoApply(trader, demoCredit(trader, order), 1000)
  const approval = approvalOf(demo, APPROVAL.paymentApplication, id)
  await approval.approve()
  if (paid) await demoPay(trader, id, paid)
  // Looks the payable up on each call. before keeps the account from ahead of the change, while
  // the call in onward picks up the new one.
  const shown = () => pick(payableOf(trader.call, { id })!, PAYEE_ACCOUNT_FIELDS)
  const before = shown()
  const payableId = payableOf(trader.call, { id })!.id
  const { bankList } = demoPartner(trader, PARTNERS.supplierWithChoices)
  // The supplier has to have a second bank account, because the change needs a number other than
  // the one on the payable.
  const other = bankList.find((it) => it.tenantBankNum !== before.supplierBankNum)!
  return {
    read: readAt(`${PAYABLE_PATH}/${payableId}`),
    async first() {
      await approval.requestModification()
      await approval.approve()
      await demoEditApplication(trader, id, { supplierBankId: other.id })
      await approval.approve()
    },
    // Pays with the account as it was before the change. The amount is no obstacle: of the 1000
    // applied for, 900 are still open even after a first payment of 100.
    second: (actor) => demoPay(actor, id, 200, { payableId, ...before }),
    says: `${other.tenantBankNum}，请核对后再付款`,
    onward: (actor) => demoPay(actor, id, 200, { payableId, ...shown() }),
  }
}

/** The later of two people is told what has changed, and what to leave out or to look at. */
const advised: Record<string, () => Promise<Advice>> = {
  async 'a line of a contract is deleted that is ordered'() {
    // Only the read and the old order form are borrowed from this deal. Its own first step, which
    // cuts a weight, is replaced below by one that deletes the line.
    const { read, second } = await begunWithContract('order', 'weight')
    const itemList = demoContract(trader, CONTRACTS.rebar).itemList.slice(1)
    const rest = demoOrderForm(trader, { itemList })
    return {
      read,
      first: () => amend(() => itemList),
      second,
      says: /^合同中的.+已有变动，请删除该产品/,
      onward: (actor) => actor.post(`${ORDER_PATH}/purchaseorderAdd`, rest),
    }
  },
  async 'a line of a plan is deleted that is priced'() {
    let rest: PurchasePlan
    // Also keeps the shortened plan for onward. It is set when the first step runs, so onward may
    // not be called before that.
    const drop = (plan: PurchasePlan) => (rest = { ...plan, itemList: plan.itemList.slice(1) })
    return {
      ...(await planChanged(drop, priceAnew)),
      says: '已不在采购计划中，请删除后再保存',
      onward: (actor) => priceAnew(actor, rest),
    }
  },
  async 'a plan is priced for other periods than its contract has by now'() {
    const plan = await newPlan()
    const contract = { id: plan.salesContractId }
    // Builds the form for the given number of days each time. With the contract at 45 days, 20 are
    // refused and 45 pass, from the same plan.
    const price = (days: number) => async (actor: Actor) =>
      actor.post(`${PLAN_PATH}/addPurchasePricing`, await pricedFor(plan, days))
    return {
      read: readAt(`${CONTRACT_PATH}/${contract.id}`),
      first: (actor) => setPeriods(actor, contract),
      second: price(20),
      says: '账期现在是45天100%',
      onward: price(45),
    }
  },
  async 'one of two orders is sold that are ticked for a sale'() {
    const [kept, sold] = [await demoDelivered(demo), await demoDelivered(demo)]
    const sell = (ids: number[]) => (actor: Actor) =>
      actor.post(`${ORDER_PATH}/verifyMultiplePurchaseorderTosale`, ids)
    return {
      read: readAt(`${ORDER_PATH}/list`),
      // A draft is enough for the purchase order to count as sold out.
      first: () =>
        demoSalesOrder(demo, SALES_ORDER.draft, { purchases: [sold], prices: ALL_PRICED }),
      second: sell([kept.id, sold.id]),
      says: `采购单${sold.id}已售完`,
      onward: sell([kept.id]),
    }
  },
  'one of two priced orders is sold': () =>
    pricedWith((_, order) => demoSalesOrder(demo, SALES_ORDER.draft, { purchases: [order] })),
  'one of two priced orders is reopened': () =>
    pricedWith(async (_, { id }) => {
      const approval = approvalOf(demo, APPROVAL.purchaseOrder, id)
      await approval.requestModification()
      await approval.approve()
    }),
  'a truck of one of two priced orders is weighed anew': () =>
    pricedWith(async (actor, { id }) => {
      const trip = tripOf(actor, waybills.first(actor.call, { purchaseOrderId: id })!.id)
      const { itemList } = await trip.read()
      await trip.edit({ itemList: itemList.map((line) => ({ ...line, dischargeWeight: 9 })) })
    }),
  'one of two ticked orders is reopened': () => tickedWhileModified({ isApproved: false }),
  'one of two ticked orders is modified': () => tickedWhileModified({ isApproved: true }),
  async 'one credit of a batch is applied for'() {
    const orders = [
      await demoOrder(demo, PURCHASE_ORDER.awaitsDelivery),
      await demoOrder(demo, PURCHASE_ORDER.awaitsDelivery),
    ]
    const [kept, taken] = orders.map((order) => demoCredit(trader, order))
    return {
      // There is no page to read here, so the refusal has to come from the credits themselves and
      // not from an outdated read.
      read: async () => {},
      first: (actor) => demoApply(actor, taken),
      second: (actor) => demoApply(actor, [kept, taken]),
      says: `采购单${orders[1].id}已没有可申请的挂账金额`,
      onward: (actor) => demoApply(actor, [kept]),
    }
  },
  'the account of a payable is changed': () => accountChanged(),
  'the account of a payable is changed that was paid in part': () => accountChanged({ paid: 100 }),
}

/**
 * Runs the first half of a scenario and leaves the late step to the caller, who decides whether to
 * read again before it. The people are made anew for each scenario, apart from the trader who
 * prepared the records.
 */
async function playTogether({ read, first, second }: Deal) {
  const [mine, theirs] = [PEOPLE.trader, PEOPLE.manager].map((phone) =>
    demo.as(phone, undefined, {}),
  )
  // Has to come before the first step. Read afterwards, the page would already show the change and
  // nothing would be left to conflict.
  await read(mine)
  await first(theirs)
  return { mine, readAgain: () => read(mine), late: () => second(mine) }
}

// The second call of late proves as much as the first: once the page has been read again, the step
// itself is allowed, so the refusal was about the missing read alone.
test.each(Object.entries(refused))('%s: only once the page has read that', async (_, start) => {
  const { readAgain, late } = await playTogether(await start())
  await expect(late()).rejects.toMatchObject({ code: OUTDATED })
  await readAgain()
  await late()
})

// The extra fields are split off, and what remains is a plain deal. No read stands between the
// refusal and onward, because the message alone should be enough to go on.
test.each(Object.entries(advised))('%s: the other can go on as told', async (_, start) => {
  const { says, onward, ...deal } = await start()
  const { mine, late } = await playTogether(deal)
  await expect(late()).rejects.toThrow(says)
  await onward(mine)
})

/** Nobody waits for the other. */
const sideBySide: Record<string, () => Promise<Deal>> = {
  async 'two people price one plan'() {
    const plan = await newPlan()
    const price = (actor: Actor) => priceAnew(actor, plan)
    return { read: readAt(`${PLAN_PATH}/${plan.id}`), first: price, second: price }
  },
  'a plan is priced while it is renamed': () => planChanged(() => ({ name: '改名' }), priceAnew),
  'a shipping notice is written while its plan is renamed': () =>
    planChanged(() => ({ name: '改名' }), notify),
  'a plan is priced while the project of its contract is renamed': () =>
    begunWithContract('price check', 'project'),
  'an order is made of a contract that gets other periods': () =>
    begunWithContract('order', 'periods'),
  'a plan is made of a contract whose project is renamed': () =>
    begunWithContract('plan', 'project'),
  async 'a plan is edited while it gets a price check'() {
    const plan = await newPlan()
    return {
      read: readAt(`${PLAN_PATH}/${plan.id}`),
      first: (actor) => priceAnew(actor, plan),
      // Sends the plan as it was before it had a price check. Unlike deleting it, renaming it does
      // not call for a new read.
      second: (actor) => actor.put(PLAN_PATH, { ...plan, name: '改名' }),
    }
  },
  async 'two people upload invoices'() {
    const { id, ...deal } = await invoiced()
    // The key differs from the 26310001 in invoiced(), so the two uploads have no entry in common.
    return { ...deal, second: (actor) => demoInvoices(actor, { id }, { 26310002: 100 }) }
  },
  async 'the yard loads while the office sets the loading time'() {
    const { trip, read } = await dispatched()
    // Looked up again for the actor, because the trip from dispatched() acts as the trader.
    const load = (actor: Actor) => tripOf(actor, trip.id).load([10, 10])
    return { read, first: setLoadingTime(trip.id), second: load }
  },
  async 'the yard loads again while the office sets the loading time'() {
    const { trip, read } = await dispatched()
    await trip.reportLoading([10, 10])
    // After the rejection the loading is still open, and the office then changes the loading time
    // before the yard passes it.
    await trip.rejectLoading()
    const load = (actor: Actor) => tripOf(actor, trip.id).passLoading([10, 10])
    return { read, first: setLoadingTime(trip.id), second: load }
  },
  async 'two people pay on one payable'() {
    const order = await demoOrder(demo, PURCHASE_ORDER.awaitsDelivery)
    const id = await demoApply(trader, demoCredit(trader, order), 1000)
    await approvalOf(demo, APPROVAL.paymentApplication, id).approve()
    // Two payments of 400 make 800, which stays within the 1000 applied for, so the second has no
    // reason to fail.
    const pay = (actor: Actor) => demoPay(actor, id, 400)
    return {
      read: readAt(`${PAYABLE_PATH}/${payableOf(trader.call, { id })!.id}`),
      first: pay,
      second: pay,
    }
  },
  async 'a chat group is renamed while it gets a notice'() {
    const _Id = await demoGroup(trader, demo.as(PEOPLE.manager))
    return {
      read: readAt(`/system/group/${_Id}`),
      first: (actor) => actor.post('/system/group/modifyGroupName', { _Id, updateName: '甲' }),
      second: (actor) => actor.post('/system/group/publishNotice', { _Id, notification: '乙' }),
    }
  },
  async 'a truck is saved while its driver gets another one'() {
    const { id, driverIds } = trucks.all(trader.call).find((truck) => truck.driverIds.length)!
    const [truck, driver] = [
      await trader.get(`${TRUCK_PATH}/${id}`),
      await trader.get(`${DRIVER_PATH}/${driverIds[0]}`),
    ]
    // The driver gets one more truck and keeps the others. The truck saved in the second step was
    // read before that.
    const truckList = [...driver.truckList, { truckNum: '津A12345' }]
    return {
      read: readAt(`${TRUCK_PATH}/${id}`),
      first: (actor) => actor.put(`${DRIVER_PATH}/editDriverWithTruck`, { ...driver, truckList }),
      second: (actor) =>
        actor.put(`${TRUCK_PATH}/editTruckWithDriver`, { ...truck, truckLoadWeight: '31.5' }),
    }
  },
  async 'the yard unloads while the office corrects the loading time'() {
    const { trip, read } = await loaded()
    const unload = (actor: Actor) => tripOf(actor, trip.id).unload([10, 10])
    return { read, first: setLoadingTime(trip.id), second: unload }
  },
  async 'two people ask to sign one receipt'() {
    const { readReceipt, askToSign } = await unloaded()
    return { read: readReceipt, first: askToSign, second: askToSign }
  },
  async 'two people dispatch trucks for one order'() {
    const { read, dispatch } = await published()
    return { read, first: dispatch, second: dispatch }
  },
  async 'a price check is changed while its plan gets another site'() {
    const { read, correctPlan, reprice } = await priced()
    const { id: projectId } = demoProject(trader, SITES.school)
    // Another site does not stand in the way of the new prices, whereas a changed weight on the
    // same line does, as the refused table shows.
    return { read, first: correctPlan({ projectId }), second: reprice }
  },
  async 'two people choose the suppliers of two products'() {
    const { read, blocks } = await priced()
    const [{ itemList }] = await blocks()
    // The two people choose for different lines of one block, so the check needs at least two
    // products.
    const choose = (at: number) => (actor: Actor) =>
      actor.post(`${PLAN_PATH}/pricingItemSure/${itemList[at].id}`)
    return { read, first: choose(0), second: choose(1) }
  },
  async 'a supplier’s prices are copied, one of them for a product that the plan has dropped'() {
    const { readPlan, dropProduct, copyBlock } = await priced()
    return { read: readPlan, first: dropProduct, second: copyBlock }
  },
  async 'two people send one plan to suppliers'() {
    const plan = await newPlan()
    const supplierId = demoPartner(trader, PARTNERS.settledSupplier).id
    const push = (actor: Actor) =>
      actor.post(`${PLAN_PATH}/pushPlan`, { planId: plan.id, supplierId })
    return { read: readAt(`${PLAN_PATH}/${plan.id}`), first: push, second: push }
  },
  async 'a warehouse order gets its scans while it is edited'() {
    const row = inboundRow(trader, '螺纹钢 HRB400E Φ20 北辰钢铁', 10, 3500)
    const order = await demoInbound(trader, await demoWarehouse(trader, '东库'), [row])
    const scans = { id: order.id, warehouseUrl: '/cloud/files/a.png' }
    return {
      read: readAt(`${WAREHOUSE_ORDER_PATH}/${order.id}`),
      // The edit sends the whole order with its row doubled. The scans carry only the id and the
      // file, so they bring no old lines that could undo it.
      first: (actor) => actor.put(WAREHOUSE_ORDER_PATH, { ...order, itemList: [row, row] }),
      second: (actor) => actor.post(`${WAREHOUSE_ORDER_PATH}/editUrl`, scans),
    }
  },
}

// There is no new read before the late step, so it has to pass at the first attempt in spite of
// the colleague's change.
test.each(Object.entries(sideBySide))('%s: both are stored', async (_, start) => {
  const { late } = await playTogether(await start())
  await late()
})
