/*
 * Runs the contract routes of one test service as members of two firms, the buyer and its
 * supplier, from a saved draft through approval to pushing, signing and answering. The actors go
 * through the routes as a client would, while `context` reaches the records directly to arrange
 * what a test needs. Tests count on finding the seeded contracts as they were: one deletes the
 * draft that later ones look up again. `form` is built once and shared, so a test spreads it into
 * a new body instead of changing it.
 */
import { describe, expect, test } from 'vitest'
import { APPROVAL } from '@common/approval'
import { CONTRACT, type Contract, type ContractRow } from '@common/contract'
import { pick } from '@common/loose'
import { OUTDATED } from '@common/protocol'
import { firms, removeMember, users } from '../account/people'
import { BUYING_FIRM, PEOPLE, TRADERS_SECOND_FIRM } from '../account/seed'
import { startSession } from '../account/sessions'
import { approvalOf } from '../approvals/demo'
import type { Actor } from '../core/demo'
import { demoPartner } from '../partners/demo'
import { accounts, partners } from '../partners/records'
import { PARTNERS } from '../partners/seed'
import { accountsOf } from '../partners/views'
import { testService } from '../testing'
import { contractForm, demoContract } from './demo'
import { CONTRACT_PATH as PATH, contracts } from './records'
import { CONTRACTS, PROJECTS } from './seed'

const { context, demo, dispatch, trader, manager, supplierTrader, supplierManager } =
  await testService()

/**
 * Rejects when the service refuses, so the same helper serves to check that a contract is out of
 * an actor's sight.
 */
const read = (id: number, actor = trader) => actor.get(`${PATH}/${id}`)
/**
 * The lookup is by number within the trader's own firm, also for contracts that are then used by
 * the supplier.
 */
const seeded = (name: keyof typeof CONTRACTS) => demoContract(trader, CONTRACTS[name])
const numbersIn = async (actor: Actor, list: string, query?: object) =>
  (await actor.get<ContractRow[]>(`${PATH}/${list}`, query)).map((row) => row.contractCode)

/**
 * The line comes to 1.5 × 133.333 = 199.9995, so a total of 200 also shows that amounts are
 * rounded.
 */
const form = await contractForm(trader, {
  contractCode: 'XS-NEW',
  contractName: '钢筋供货合同',
  partner: PARTNERS.customer,
  projects: [PROJECTS.homes, PROJECTS.school],
  lines: [['螺纹钢 HRB400E Φ20 北辰钢铁', 1.5, 133.333]],
})

describe('saving', () => {
  test('state, totals, parties and project are the service’s, whatever is sent', async () => {
    // These fields belong to the service. A new contract takes its fields from what `readContract`
    // returns, so values sent under other names have no way into the record.
    const forged = { status: 5, totalPrice: 1, sellerFullName: '别家', buyerCode: '0', project: '' }
    const { id } = await trader.post(PATH, { ...form, ...forged })
    // The school comes before the homes although `form` names them the other way round, because
    // `contractForm` filters the configured list and keeps that list's order.
    expect(await read(id)).toMatchObject({
      status: CONTRACT.draft,
      totalWeight: 1.5,
      totalPrice: 200,
      project: `${PROJECTS.school},${PROJECTS.homes}上海浦东${new Date().getFullYear()}`,
      seller: { entName: '上海申澜钢铁贸易有限公司' },
      buyer: { qualificationNum: demoPartner(trader, PARTNERS.customer).qualificationNum },
      letsignFile: null,
    })
  })

  // The partner has the same name as the trader's customer but is a record of the supplier's firm,
  // so its ids exist and only their owner is wrong.
  const othersCustomer = demoPartner(supplierTrader, PARTNERS.customer)
  // Each fault replaces one field of a form that is accepted otherwise, so the expected message
  // can be traced to that field.
  test.each([
    ['该合同号已存在！', { contractCode: CONTRACTS.draft }],
    ['客商不存在或无权查看', { buyerId: othersCustomer.id }],
    ['该客商不是客户', { buyerId: demoPartner(trader, PARTNERS.supplier).id }],
    ['的银行账户', { buyerBankId: othersCustomer.bankList[0].id }],
    ['项目配置已变更', { configTimeId: demoContract(supplierTrader, 'BC-2401').configTimeId }],
    // As a form shows it in which a name was chosen that a colleague has corrected since.
    ['项目配置已变更', { project: '临港公寓上海浦东2026' }],
    ['签订时间填写有误', { contractTime: '2024-13-01' }],
    // Found only after the contract itself was written.
    ['重量不能小于0', { itemList: [{ preWeight: -1 }] }],
  ])('refused with "%s", it stores nothing', async (message, fault) => {
    const before = await numbersIn(trader, 'listSalesContract')
    await expect(trader.post(PATH, { ...form, ...fault })).rejects.toThrow(message)
    // Comparing the whole list also catches a second entry under a number that was there before.
    // For the negative weight it proves that the contract already written is rolled back.
    expect(await numbersIn(trader, 'listSalesContract')).toEqual(before)
  })

  test('an edit keeps the name of a project that was deleted from the configuration', async () => {
    const contract = seeded('draft')
    await trader.del(`${PATH}projectconfig/${contract.configProjectIds}`)
    // The manager saves a contract that the trader handles, so the unchanged `sysUserId` shows
    // that editing does not hand it over. The empty list takes away the lines, hence the total of
    // 0.
    await manager.put(PATH, { ...contract, contractName: '改名', itemList: [] })
    const { project, sysUserId } = contract
    const edited = { contractName: '改名', totalPrice: 0, project, sysUserId }
    expect(await read(contract.id)).toMatchObject(edited)
  })

  test('periods must total 100 percent, added as decimals', async () => {
    const { id } = seeded('draft')
    const save = (...shares: string[]) =>
      trader.post(`${PATH}/updateSteelContractPricingIn`, {
        id,
        steelContractPricing: shares.map((contractProportion) => ({ contractProportion })),
      })
    await expect(save('30', '60')).rejects.toThrow('100%')
    // These two shares do total 100, so only the check on negative figures can refuse them.
    await expect(save('120', '-20')).rejects.toThrow('不能小于0')
    // Added as binary floats, 70.1 + 19.8 + 10.1 gives 99.99999999999999, and a plain comparison
    // with 100 would refuse a correct split.
    await save('70.1', '19.8', '10.1')
    const { steelContractPricing } = await read(id)
    // The number 3 comes from the position in the list, as none was sent, and the share sent as
    // text is read back as a number.
    expect(steelContractPricing[2]).toMatchObject({ contractNumber: 3, contractProportion: 10.1 })
  })

  test('an edit fills in what its own firm had not registered, and keeps the rest', async () => {
    const { id } = seeded('draft')
    const { sellerAddress, sellerBankNum } = contracts.get(context, id)
    // Written straight to the record, this leaves the contract without a bank account and with a
    // tax code that is not the firm's. The address is the opposite case: there the contract is
    // complete and the firm's entry changes.
    const unregistered = { sellerBankId: undefined, sellerBankName: '', sellerBankNum: '' }
    const stored = { ...unregistered, sellerBankDeposit: '', sellerCode: '91310113MA1KS0001X' }
    contracts.update(context, { id }, stored)
    firms.update(context, { id: trader.call.firmId }, { address: '新街1号' })
    // The form sends back just what was read, gaps included, so whatever is filled in afterwards
    // comes from the service.
    await trader.put(PATH, await read(id))
    const { qualificationNum: sellerCode } = BUYING_FIRM
    expect(await read(id)).toMatchObject({ sellerAddress, sellerBankNum, sellerCode })
  })

  test("an edit brings its own firm's corrected name, and another account only for one that was closed", async () => {
    const { id } = seeded('draft')
    const [first, second] = accountsOf(context, trader.call.firmId)
    // Saves the contract as it stands and returns the name and account it holds afterwards, so
    // that both steps below are compared in the same way.
    const edited = async () => {
      await trader.put(PATH, await read(id))
      const { sellerFullName, sellerBankNum } = await read(id)
      return [sellerFullName, sellerBankNum]
    }
    const { entName } = BUYING_FIRM
    // The first account still exists here, so the contract must stay with it whatever this does to
    // the second one.
    accounts.update(context, second, { firstId: first.id - 1 })
    expect(await edited()).toEqual([entName, first.tenantBankNum])
    // Now the account on the contract is gone, and the next save has to move to the one that is
    // left.
    accounts.update(context, first, { removed: true })
    firms.update(context, { id: trader.call.firmId }, { entName: '申澜钢铁' })
    expect(await edited()).toEqual(['申澜钢铁', second.tenantBankNum])
  })

  // A single period with the full 100 percent passes the check on shares, which leaves the days
  // and the actor's rights as grounds for a refusal.
  const setPeriod = (actor: Actor, id: number, contractDays = 30) =>
    actor.post(`${PATH}/updateSteelContractPricing`, {
      id,
      steelContractPricing: [{ contractDays, contractProportion: 100 }],
    })

  test('days and tonnes that no deal reaches are refused', async () => {
    await expect(setPeriod(trader, seeded('draft').id, 999_999_999)).rejects.toThrow('3650天')
    // With a price of 0 the amount stays 0 however large the weight is, so it is the limit on
    // weight that answers.
    const itemList = [{ preWeight: 1e12, unitPrice: 0 }]
    await expect(trader.post(PATH, { ...form, itemList })).rejects.toThrow('重量不能超过')
  })

  // Both calls make the same move for the contract's own firm, `annotate`, which the flow refuses
  // in these three states.
  test.each(['inApproval', 'pushed', 'confirmed'] as const)(
    '%s, its firm changes neither periods nor project',
    async (name) => {
      const { id } = seeded(name)
      await expect(setPeriod(trader, id)).rejects.toThrow('不能修改')
      await expect(
        trader.put(`${PATH}/updateProjectContract`, { id, project: '别处' }),
      ).rejects.toThrow('不能修改')
    },
  )

  // The route is the one refused to the buyer in this same state. `savePeriods` picks the step
  // `setOwnPeriods` when the caller's firm is not the one the contract belongs to.
  test('the firm that a contract was pushed to sets its periods', async () => {
    const { id } = seeded('confirmed')
    await setPeriod(supplierTrader, id, 45)
    expect((await read(id, supplierTrader)).steelContractPricing).toMatchObject([
      { contractDays: 45 },
    ])
  })

  test('a contract with an approved agreement is not deleted', async () => {
    const { id } = seeded('draft')
    const agreement = await trader.post(`${PATH}/addAgreement`, { ...form, contractId: id })
    // Only the agreement is approved. The contract remains a draft, which could be deleted
    // otherwise.
    await approvalOf(demo, APPROVAL.agreement, agreement.id).approve()
    await expect(trader.del(`${PATH}/${id}`)).rejects.toThrow('补充协议')
  })

  test('an agreement counts goods that are given for free, but none without a price', async () => {
    const { id } = seeded('draft')
    // Three lines of 10 tonnes each: without a price, for free, and at 20 yuan. The first is kept
    // in the list but not counted, so the totals are 10 + 10 = 20 tonnes and 10 × 0 + 10 × 20 =
    // 200 yuan.
    const itemList = ['', '0', 20].map((unitPrice) => ({
      ...form.itemList![0],
      preWeight: 10,
      unitPrice,
    }))
    const body = { ...form, itemList, contractId: id }
    const agreement = await trader.post(`${PATH}/addAgreement`, body)
    expect(await trader.get(`${PATH}/getInfoAgreement/${agreement.id}`)).toMatchObject({
      totalWeight: 20,
      totalPrice: 200,
      itemList: [{ unitPrice: null }, { unitPrice: 0 }, { unitPrice: 20 }],
    })
  })

  test("the two firms of a pushed contract do not see each other's agreements", async () => {
    const { id, steelContractList: ours } = seeded('confirmed')
    const theirs = await supplierTrader.post(`${PATH}/addAgreement`, { ...form, contractId: id })
    // The match on an array also fixes its length, so the supplier sees its own agreement and no
    // other.
    expect((await read(id, supplierTrader)).steelContractList).toMatchObject([theirs])
    expect((await read(id)).steelContractList).toEqual(ours)
  })

  test("an agreement of one firm is not in the way of the other's answer", async () => {
    const { id } = seeded('pushed')
    // This actor stands for a page left open: what it has read is what its next call is judged by.
    // An agreement added by the buyer in between must not make that page count as outdated.
    const page = demo.as(PEOPLE.supplierTrader, undefined, {})
    await read(id, page)
    await trader.post(`${PATH}/addAgreement`, { ...form, contractId: id })
    await page.post(`${PATH}/pushContractConfirm/${id}`)
  })

  test('a deleted contract takes its agreements along', async () => {
    const { id } = seeded('draft')
    const agreement = await trader.post(`${PATH}/addAgreement`, { ...form, contractId: id })
    const address = `${PATH}/getInfoAgreement/${agreement.id}`
    expect(await trader.get(address)).toMatchObject({ parentId: id, totalPrice: 200 })
    expect(await read(id)).toMatchObject({ parentId: 1, steelContractList: [agreement] })
    // Taken while the contract still exists, so that submitting after the deletion goes out with
    // the id of a contract that is gone.
    const { submit } = approvalOf(demo, APPROVAL.contract, id)
    await trader.del(`${PATH}/${id}`)
    await expect(trader.get(address)).rejects.toThrow('已被删除')
    await expect(submit()).rejects.toThrow('已被删除')
  })
})

describe('rights', () => {
  test.each(['inApproval', 'rebar'] as const)('%s cannot be changed or deleted', async (name) => {
    const contract = seeded(name)
    // Lines have a route of their own, which has to obey the contract's state as well. Otherwise
    // the goods under approval could change without the contract being edited.
    const line = `/steel/steel/goodsitem/${contract.itemList[0].id}`
    await expect(trader.put(PATH, contract)).rejects.toThrow('不可修改')
    await expect(trader.del(line)).rejects.toThrow('不可修改')
    await expect(trader.del(`${PATH}/${contract.id}`)).rejects.toThrow('状态已变动')
  })

  test('a contract that was once approved stays, even as a draft again', async () => {
    const { id } = seeded('reopened')
    const approval = approvalOf(demo, APPROVAL.contract, id)
    // Submitting and withdrawing leads to a draft, a state in which the flow lets a contract be
    // removed. The refusal then rests on the earlier approval alone.
    await approval.submit()
    await approval.withdraw()
    await expect(trader.del(`${PATH}/${id}`)).rejects.toThrow('曾审批通过')
  })

  // The manager belongs to the firm but handles none of these contracts, so the difference comes
  // from the approval rule: `handler` for sales, `firm` for purchases.
  test('the handler submits and withdraws a sales contract, anybody a purchase contract', async () => {
    const approval = (name: keyof typeof CONTRACTS) =>
      approvalOf(demo, APPROVAL.contract, seeded(name).id)
    await expect(approval('draft').submit(manager)).rejects.toThrow('仅经办人')
    await expect(approval('inApproval').withdraw(manager)).rejects.toThrow('仅经办人')
    await approval('purchaseDraft').submit(manager)
    await approval('purchaseDraft').withdraw(manager)
  })

  test('advance collection cannot be submitted without periods', async () => {
    // Saving is allowed, because a new contract starts without periods and they are added by a
    // separate call. The check therefore waits until the contract is submitted.
    const { id } = await trader.post(PATH, { ...form, presellStatus: 1 })
    await expect(approvalOf(demo, APPROVAL.contract, id).submit()).rejects.toThrow(
      '按账期预收但未添加账期',
    )
  })

  test('another firm reaches a contract by no call', async () => {
    const contract = seeded('draft')
    const { id, itemList } = contract
    // A route that takes a contract's id from outside belongs in this list. The id may come in the
    // path, the query or the body, and a line or an agreement leads to its contract too.
    const calls: [string, string, object?][] = [
      ['get', `${PATH}/${id}`],
      ['get', `${PATH}/getPurConAndPurList/${id}`],
      ['get', `${PATH}/getConfigProjectById/${id}`],
      ['get', `${PATH}/getInfoAgreement/${id}`],
      ['get', `${PATH}/getInfoAgreement/${seeded('rebar').steelContractList[0].id}`],
      ['get', '/steel/steel/goodsitem/list', { bissinessType: 1, bissinessId: id }],
      ['put', PATH, contract],
      ['put', `${PATH}/updateProjectContract`, contract],
      ['post', `${PATH}/updateSteelContractPricingIn`, contract],
      ['post', `${PATH}/addAgreement`, { ...contract, contractId: id }],
      ['post', `${PATH}/pushContractConfirm/${id}`],
      ['post', '/oa/oa/task/submitTask', { examineType: 1, bissinessId: id }],
      ['delete', `/steel/steel/goodsitem/${itemList[0].id}`],
      ['delete', `${PATH}/${id}`],
    ]
    for (const call of calls) {
      // `send` hands back the refusal instead of throwing it, and the path given as second
      // argument tells which call failed the check.
      expect((await supplierTrader.send(...call)).msg, call[1]).toContain('不存在或无权查看')
    }
    expect(await numbersIn(supplierTrader, 'listSalesContract')).not.toContain(CONTRACTS.draft)
  })
})

describe('pushing', () => {
  const step = (actor: Actor, name: string, id: number) => actor.post(`${PATH}/${name}/${id}`)

  test('the supplier’s firm sees a contract once it is pushed, and alone answers it', async () => {
    // Without `lines` the sketch becomes a purchase contract, with the partner as its seller.
    const sketch = {
      contractCode: 'CG-NEW',
      contractName: '采购钢管',
      partner: PARTNERS.settledSupplier,
    }
    const { id } = await trader.post(PATH, await contractForm(trader, sketch))
    await approvalOf(demo, APPROVAL.contract, id).approve()
    // Approval alone shows the supplier nothing; the contract must be pushed first.
    await expect(read(id, supplierTrader)).rejects.toThrow('无权查看')
    await expect(step(manager, 'pushContractToSupplier', id)).rejects.toThrow('仅经办人')

    await step(trader, 'pushContractToSupplier', id)
    for (const searchName of ['申澜', '钢管', id]) {
      const found = await numbersIn(supplierTrader, 'listSalesContract', { searchName })
      expect(found).toContain('CG-NEW')
    }
    // Each firm looks for the other, whose name is not on all of its contracts.
    const bySupplier = { searchName: PARTNERS.settledSupplier }
    expect(await numbersIn(supplierTrader, 'listSalesContract', bySupplier)).not.toContain('CG-NEW')
    expect(await numbersIn(trader, 'listPurchaseContract', bySupplier)).toContain('CG-NEW')
    const byBuyer = { searchName: BUYING_FIRM.entName }
    expect(await numbersIn(trader, 'listPurchaseContract', byBuyer)).toEqual([])
    expect(await numbersIn(trader, 'listSalesContract')).not.toContain('CG-NEW')
    await expect(step(trader, 'pushContractConfirm', id)).rejects.toThrow('须由供应商')
    const renaming = supplierTrader.put(`${PATH}/updateProjectContract`, { id, project: '别处' })
    await expect(renaming).rejects.toThrow('无权')

    // Sent back by the supplier, the contract goes out again without a new approval, since nothing
    // in it has changed.
    await step(supplierTrader, 'pushContractBack', id)
    await step(trader, 'pushContractToSupplier', id)
    await step(supplierTrader, 'pushContractConfirm', id)
    // Both firms read the same record, yet each is shown a handler of its own.
    expect(await read(id, supplierTrader)).toMatchObject({ source: 1, sysUserName: '赵强' })
    expect(await read(id)).toMatchObject({ status: CONTRACT.confirmed, sysUserName: '陈立' })
  })

  test.each([
    ['purchaseUnsigned', '电子合同未签署'],
    ['rebar', '请选择采购合同'],
  ] as const)('%s is not pushed: %s', async (name, message) => {
    await expect(step(trader, 'pushContractToSupplier', seeded(name).id)).rejects.toThrow(message)
  })

  test('a contract that comes back is pushed again as it was, or changed and approved anew', async () => {
    const { id } = seeded('pushed')
    await step(manager, 'pushContractBack', id)
    const contract = await read(id)
    // Saving without a change must leave the state alone. `update` reopens a contract only if the
    // store differs afterwards, so the supplier still sees this one as returned.
    await manager.put(PATH, contract)
    expect(await read(id, supplierTrader)).toMatchObject({ status: CONTRACT.returned })
    await step(trader, 'pushContractToSupplier', id)
    await step(supplierTrader, 'pushContractBack', id)

    // 1.5 tonnes at 4000 make the 6000 expected below. This is a real change, so the contract
    // leaves the supplier's sight and cannot be pushed before it is approved again.
    const itemList = [{ ...form.itemList![0], unitPrice: 4000 }]
    await manager.put(PATH, { ...contract, itemList })
    expect(await read(id)).toMatchObject({ status: CONTRACT.reopened, totalPrice: 6000 })
    await expect(read(id, supplierTrader)).rejects.toThrow('已被对方收回')
    await expect(step(trader, 'pushContractToSupplier', id)).rejects.toThrow('状态已变动')
    await approvalOf(demo, APPROVAL.contract, id).approve()
    await step(trader, 'pushContractToSupplier', id)
    await step(supplierTrader, 'pushContractBack', id)

    const [line] = (await read(id)).itemList
    // Deleting a line changes the terms as much as an edit does, so it has to reopen the contract
    // and bring the total down as well.
    await trader.del(`/steel/steel/goodsitem/${line.id}`)
    expect(await read(id)).toMatchObject({ status: CONTRACT.reopened, totalPrice: 0 })
  })

  test('the buyer notes the answer of a supplier who is not on the service', async () => {
    const { id } = seeded('purchaseApproved')
    await step(trader, 'pushContractToSupplier', id)
    // Nobody at the supplier can answer, so the buyer's firm may, and not just the handler. Once
    // noted, the answer is final: the contract can no longer be called back.
    await step(manager, 'pushContractConfirm', id)
    expect(await read(id)).toMatchObject({ status: CONTRACT.confirmed })
    await expect(step(trader, 'pushContractBack', id)).rejects.toThrow('状态已变动')
  })

  test('a push goes by the copied tax number, unless that is no firm’s and the partner’s is', async () => {
    const push = (id: number) => step(trader, 'pushContractToSupplier', id)
    const { qualificationNum } = firms.get(context, supplierTrader.call.firmId)
    const [mistyped, right] = [seeded('purchaseApproved'), seeded('returned')]
    expect(await push(mistyped.id)).toEqual({ isReached: false })

    // Only the partner's entry is corrected; the contract keeps the number copied into it. The
    // second push reaches the supplier because the copied number still leads to no firm.
    partners.update(context, { id: mistyped.sellerId! }, { qualificationNum })
    await step(trader, 'pushContractBack', mistyped.id)
    expect(await push(mistyped.id)).toEqual({ isReached: true })
    await step(supplierTrader, 'pushContractConfirm', mistyped.id)

    // Here both numbers lead to a firm, the contract's copy to the supplier and the partner's
    // entry to another one. The copy must win, which the supplier's confirmation proves.
    const otherFirm = firms.first(context, { entName: TRADERS_SECOND_FIRM.entName })!
    firms.update(context, otherFirm, { isAuth: 1 })
    partners.update(context, { id: right.sellerId! }, pick(otherFirm, ['qualificationNum']))
    await push(right.id)
    await step(supplierTrader, 'pushContractConfirm', right.id)
  })

  // Uses `send`, so a refusal arrives as a `code` to compare and an invitation as `data.signUrl`.
  const invite = (actor: Actor, { letsignCode }: Pick<Contract, 'letsignCode'>) =>
    actor.send('post', `/system/contract/letsigncontract/signConrtactByType/${letsignCode}`)

  // The order is forced by the flow: a pushed contract must come back before it can be edited, and
  // changed terms need approval before the next push. The contract ends up pushed again, with new
  // terms.
  async function changeTerms(id: number) {
    await step(trader, 'pushContractBack', id)
    await manager.put(PATH, { ...(await read(id)), contractContent: '逾期付款须付违约金' })
    await approvalOf(demo, APPROVAL.contract, id).approve()
    await step(trader, 'pushContractToSupplier', id)
  }

  test('an electronic contract is confirmed only once signed, at its latest address', async () => {
    const contract = seeded('pushedToSign')
    const confirm = () => step(supplierTrader, 'pushContractConfirm', contract.id)
    expect((await invite(trader, contract)).code).not.toBe(0)

    const earlier = await invite(supplierTrader, contract)
    // A second invitation replaces the first. Posting to the earlier address leaves the contract
    // unsigned, and only the latest one makes the confirmation go through.
    const latest = await invite(supplierTrader, contract)
    await dispatch({ method: 'post', url: earlier.data.signUrl })
    await expect(confirm()).rejects.toThrow('请先签署')
    await dispatch({ method: 'post', url: latest.data.signUrl })
    await confirm()
  })

  test('whoever has left the supplier signs nothing for it on a page that is still open', async () => {
    const { id, letsignCode } = seeded('pushedToSign')
    const { data } = await invite(supplierTrader, { letsignCode })
    const { user, firmId } = supplierTrader.call
    removeMember(context, firmId, users.get(context, user.id))
    await dispatch({ method: 'post', url: data.signUrl })
    // The manager has to try the confirmation, as the trader is no longer a member of the
    // supplier's firm.
    await expect(step(supplierManager, 'pushContractConfirm', id)).rejects.toThrow('请先签署')
  })

  test('nobody signs other terms than their page has shown', async () => {
    const contract = seeded('pushedToSign')
    const page = demo.as(PEOPLE.supplierTrader, undefined, {})
    await read(contract.id, page)
    const { data } = await invite(page, contract)

    await changeTerms(contract.id)
    // The address was given out for the former terms, so using it now must not count as a
    // signature under the new ones.
    await dispatch({ method: 'post', url: data.signUrl })
    await expect(step(supplierTrader, 'pushContractConfirm', contract.id)).rejects.toThrow(
      '请先签署',
    )
    expect(await invite(page, contract)).toMatchObject({ code: OUTDATED })
    // Reading the contract again brings the page up to date, and the same invitation that was
    // refused a moment ago is granted.
    await read(contract.id, page)
    expect(await invite(page, contract)).toMatchObject({ code: 0 })
  })

  test('changed terms are signed anew, and not confirmed by a page that shows the former ones', async () => {
    const contract = seeded('pushedToSign')
    const { id } = contract
    async function sign() {
      const { data } = await invite(supplierTrader, contract)
      await dispatch({ method: 'post', url: data.signUrl })
    }
    await sign()
    // `saves` tells which state of the data this reply was based on. Handed back as `seen` below,
    // it makes the last call look like one from a page opened before the change.
    const { saves: seen } = await supplierTrader.send('get', `${PATH}/${id}`)

    await changeTerms(id)
    await expect(step(supplierTrader, 'pushContractConfirm', id)).rejects.toThrow('请先签署')

    // Signed again, the contract could be confirmed, so the refusal at the end is owed to the
    // outdated page and not to a lacking signature.
    await sign()
    const { user, firmId } = supplierTrader.call
    // `dispatch` sends a bare request without an actor's session, so the call needs a session of
    // its own to count as the supplier's.
    const header = { Authorization: `Bearer ${startSession(context, user.id, firmId)}` }
    const url = `${PATH}/pushContractConfirm/${id}`
    expect(await dispatch({ method: 'post', url, header, seen })).toMatchObject({ code: OUTDATED })
  })
})
