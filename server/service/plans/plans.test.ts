/*
 * Tests purchase plans and their delivery projects through the service's routes, as users of two
 * firms. The tests share one seeded service, so each makes the plans it needs from `SKETCH` and
 * leaves the seeded ones alone. Price checks are put straight into their store, since only their
 * status matters here. The last test changes a seeded project, which stays changed for whatever
 * would run after it.
 */
import { describe, expect, test } from 'vitest'
import { PLAN } from '@common/plan'
import { demoContract } from '../contracts/demo'
import { CONTRACTS } from '../contracts/seed'
import { PARTNERS } from '../partners/seed'
import { testService } from '../testing'
import { demoProject, makePlan, planForm } from './demo'
import { PLAN_PATH, priceChecks } from './records'
import { SITES } from './seed'

/**
 * Awaited at the top level because the tables of `test.each` below already read demo contracts
 * while the tests are being collected.
 */
const { trader, manager, supplierTrader } = await testService()

const PROJECT = '/steel/purchase/project'
/**
 * This contract has two goods lines, so the first goes to `homes` and the second to `school`.
 */
const SKETCH = {
  name: '测试计划',
  contractCode: CONTRACTS.rebar,
  sites: [SITES.homes, SITES.school],
}
const { draft, withdrawn, running, approved, rejected } = PLAN

const read = (id: number) => trader.get(`${PLAN_PATH}/${id}`)

/**
 * Skips the pricing routes, so any status can be set at once. The plan still follows, because the
 * area runs `keepPlanStatus` when a price check changes.
 */
function addPriceCheck(planId: number, status: number) {
  const counts = { isOffer: 0, isUpdate: 0, supplierNum: 0, purchaseWeight: 0, okWeight: 0 }
  return priceChecks.create(trader.call, { ...counts, planId, status, createBy: '' })
}

describe('a plan', () => {
  test("gets lines of its own, and a state and total that are not the client's", async () => {
    const form = planForm(trader, SKETCH)
    // Weights arrive as text, as a form may send them. 0.1 and 0.2004 must give a total of 0.3,
    // which neither the plain sum of 0.3004 nor the client's 9 would match.
    const itemList = form.itemList.map((line, at) => ({
      ...line,
      preWeight: ['0.1', '0.2004'][at],
    }))
    const { id } = await trader.post(PLAN_PATH, {
      ...form,
      itemList,
      status: approved,
      totalWeight: 9,
    })
    const plan = await read(id)
    expect(plan).toMatchObject({
      status: draft,
      totalWeight: 0.3,
      buyerFullName: PARTNERS.customer,
    })
    expect(plan.itemList[1]).toMatchObject({ projectName: SITES.school, receivePerson: '许婷' })

    await trader.del(`${PLAN_PATH}item/${plan.itemList[0].id}`)
    expect((await read(id)).totalWeight).toBe(0.2)
    // The plan's lines are copies: deleting one leaves both lines of the contract in place.
    expect(demoContract(trader, CONTRACTS.rebar).itemList).toHaveLength(2)
  })

  const contract = (code: string) => ({ salesContractId: demoContract(trader, code).id })
  const line = (changes: object) => ({
    itemList: [{ ...planForm(trader, SKETCH).itemList[0], ...changes }],
  })

  // Each row spoils one part of a form that is otherwise accepted, so the message can only come
  // from that part. A weight of 0.0004 is refused with the same words as a negative one.
  test.each([
    [{ name: ' ' }, '请输入采购计划名称'],
    [contract(CONTRACTS.inApproval), '请选择审批通过的销售合同'],
    [contract(CONTRACTS.purchaseApproved), '请选择销售合同'],
    [{ itemList: [] }, '请新增产品'],
    [line({ preWeight: '' }), '请输入下单重量'],
    [line({ preWeight: -1 }), '下单重量不能为0'],
    [line({ preWeight: 0.0004 }), '下单重量不能为0'],
    [line({ unitPrice: -1 }), '单价不能小于0'],
    [{ filesListContent: '' }, '请上传附件'],
  ])('is refused: %#', async (changes, text) => {
    await expect(
      trader.post(PLAN_PATH, { ...planForm(trader, SKETCH), ...changes }),
    ).rejects.toThrow(text)
  })

  test("takes no other firm's project, and is out of other firms' reach", async () => {
    // The copy has the same name and address but belongs to the other firm, so only ownership can
    // make the trader's plan refuse it.
    const { id: projectId } = await supplierTrader.post(PROJECT, demoProject(trader, SITES.homes))
    const plan = await makePlan(trader, SKETCH)
    // Functions rather than promises, so that each request starts only when its own expectation is
    // there to catch the rejection. The one message does not tell whether the record exists.
    const attempts = [
      () => trader.put(PLAN_PATH, { ...plan, ...line({ projectId }) }),
      () => supplierTrader.get(`${PLAN_PATH}/${plan.id}`),
      () => supplierTrader.put(PLAN_PATH, plan),
      () => supplierTrader.del(`${PLAN_PATH}/${plan.id}`),
      () => supplierTrader.del(`${PLAN_PATH}item/${plan.itemList[0].id}`),
      () => supplierTrader.post(`${PLAN_PATH}/pushPlan`, { planId: plan.id }),
    ]
    for (const attempt of attempts) await expect(attempt()).rejects.toThrow('不存在或无权查看')
  })

  // The most advanced state wins, whatever the order of creation: approved, running, draft,
  // rejected, withdrawn. A draft added after a rejected check therefore brings the plan back to
  // draft.
  test.each([
    [[withdrawn], withdrawn],
    [[withdrawn, rejected], rejected],
    [[rejected, draft], draft],
    [[running, draft], running],
    [[approved, running, rejected], approved],
  ])('with price checks at %j stands at %i', async (states, status) => {
    const { id } = await makePlan(trader, SKETCH)
    for (const state of states) addPriceCheck(id, state)
    expect((await read(id)).status).toBe(status)
  })

  test('is locked while a price check is in approval, and takes its checks along when deleted', async () => {
    const plan = await makePlan(trader, SKETCH)
    const check = addPriceCheck(plan.id, running)
    await expect(trader.put(PLAN_PATH, plan)).rejects.toThrow('不能修改')
    await expect(trader.del(`${PLAN_PATH}item/${plan.itemList[0].id}`)).rejects.toThrow('不能修改')
    await expect(trader.del(`${PLAN_PATH}/${plan.id}`)).rejects.toThrow('不能删除')

    // Once its only check is rejected, the plan is rejected too, which unlocks it for deletion.
    priceChecks.update(trader.call, check, { status: rejected })
    await manager.del(`${PLAN_PATH}/${plan.id}`)
    expect(priceChecks.find(trader.call, check.id)).toBeUndefined()
  })
})

test('shows a changed delivery project on the plans that use it, and keeps it for them', async () => {
  const plan = await makePlan(trader, SKETCH)
  const project = demoProject(trader, SITES.homes)
  await expect(
    trader.put(PROJECT, { ...project, receivePersonTel: '+13800001111' }),
  ).rejects.toThrow('手机号格式不正确')
  await trader.put(PROJECT, { ...project, receivePerson: '白杨' })
  // Plan lines store just the project's id, and the receiver is read from the project each time,
  // so the plan shows the change without being saved again.
  expect((await read(plan.id)).itemList[0].receivePerson).toBe('白杨')
  await expect(trader.del(`${PROJECT}/${project.id}`)).rejects.toThrow('不能删除')
})
