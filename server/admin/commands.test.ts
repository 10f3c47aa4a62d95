/*
 * Runs admin commands on a demo service and checks their effect mostly through the requests that
 * the app makes. Commands and actors share one context, so what a command stores shows in the next
 * request. Several tests add the same member or account, which would be refused as a duplicate if
 * changes outlasted a test, so each relies on starting from the demo records. A refused command
 * throws, so a bare admin call also asserts that the command went through.
 */
import {
  mkdirSync,
  mkdtempSync,
  readdirSync,
  renameSync,
  rmSync,
  statSync,
  symlinkSync,
  writeFileSync,
} from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { expect, onTestFinished, test, vi } from 'vitest'
import { APPROVAL, OFFICE_APPROVAL } from '@common/approval'
import { CONTRACT } from '@common/contract'
import { OFFICE } from '@common/office'
import { PAYMENT_APPLICATION } from '@common/payment-application'
import { PURCHASE_ORDER } from '@common/purchase-order'
import { copyDemoDatabase } from '../../tests/support/demo-database'
import { FileStore } from '../cloud/file-store'
import { passwordMatches } from '../service/account/passwords'
import { membersOf, removeMember, users } from '../service/account/people'
import { BUYING_FIRM, PEOPLE, SUPPLYING_FIRM, TRADERS_SECOND_FIRM } from '../service/account/seed'
import { identify, startSession } from '../service/account/sessions'
import { approvalOf } from '../service/approvals/demo'
import { mills } from '../service/catalogue/records'
import { contractForm } from '../service/contracts/demo'
import type { Actor } from '../service/core/demo'
import { Store } from '../service/core/store'
import { conversationsOf, demoChat, demoGroup, say } from '../service/messages/demo'
import { chainOf, demoOfficeForm } from '../service/office/demo'
import { officeOf } from '../service/office/records'
import { ownCompany } from '../service/partners/views'
import { demoApply, demoCredit } from '../service/payments/demo'
import { PAYMENT_APPLICATION_PATH } from '../service/payments/records'
import { demoOrder } from '../service/purchase/demo'
import { statements } from '../service/statements/records'
import { testService } from '../service/testing'
import { runCommand } from './commands'

/**
 * `frames` gathers what is pushed to users, each with its userId; a test that cares about later
 * ones empties it first.
 */
const {
  context,
  dispatch,
  demo,
  frames,
  trader,
  manager,
  director,
  supplierTrader,
  supplierManager,
} = await testService()
/**
 * Commands take a firm's tax number or its name, and the tests use both.
 */
const FIRM = SUPPLYING_FIRM.qualificationNum

/**
 * Splits at every space, so no value can hold one: "origin 钱塘 钢铁" passes two values, and "origin "
 * passes an empty one.
 */
const admin = (line: string) => runCommand(context, line.split(' '))
const namesOf = (rows: { name: string }[]) => rows.map(({ name }) => name)

/**
 * The approvers that this actor may choose for a contract; the answer depends on who asks.
 */
async function templatesOf(actor: Actor) {
  const { temp } = await actor.post('/oa/oa/config/getApprovalByBis', { typeId: APPROVAL.contract })
  return namesOf(temp)
}

/**
 * The user's id is part of the code, so drafts by two actors in one test do not share a contract
 * code.
 */
async function draftContract(actor: Actor) {
  const form = await contractForm(actor, {
    contractCode: `XS-${actor.call.user.id}`,
    contractName: '供货合同',
    partner: BUYING_FIRM.entName,
    lines: [['螺纹钢 HRB400E Φ12 北辰钢铁', 10, 4000]],
  })
  return actor.post('/steel/steel/contract', form)
}

// One person is added by the firm's tax number and one by its name. Both become contacts, but only
// the certified one becomes an approver.
test('a new member works for the firm, and is one of its contacts and approvers', async () => {
  expect(await templatesOf(supplierManager)).toEqual(['负责人审批', '赵强审批'])
  admin(`member ${FIRM} ${PEOPLE.manager}`)
  admin(`member ${SUPPLYING_FIRM.entName} ${PEOPLE.newcomer}`)

  // The manager now belongs to two firms, so the actor must say for which of them they act.
  const member = demo.as(PEOPLE.manager, supplierTrader.call.firmId)
  const contacts = await member.get('/system/company/contacts/steelContlist')
  expect(namesOf(contacts)).toEqual(['赵强', '刘海峰', '李敏', '孙晓'])
  const address = `/system/company/contacts/${contacts[0].id}`
  expect(await member.get(address)).toMatchObject({ tel: PEOPLE.supplierTrader })
  // The trader works for the other firm, and the same address is refused to them.
  await expect(trader.get(address)).rejects.toThrow('无权查看')

  // Who is not certified could not decide; and only the head may choose who does.
  expect(await templatesOf(supplierManager)).toEqual(['负责人审批', '赵强审批', '李敏审批'])
  expect(await templatesOf(member)).toEqual(['负责人审批'])
})

// The same choice of approver is made twice: by the head, for whom it holds, and by an ordinary
// member, for whom it is refused.
test('the head may leave a record to a colleague, but nobody else may choose who decides', async () => {
  admin(`member ${FIRM} ${PEOPLE.manager}`)
  const member = demo.as(PEOPLE.manager, supplierTrader.call.firmId)
  const { id } = await draftContract(supplierManager)
  const task = { examineType: APPROVAL.contract, bissinessId: id }
  // The template's id is the user id of whoever is to decide.
  const submit = (actor: Actor, bissinessId: number) =>
    actor.post('/oa/oa/task/submitTask', {
      ...task,
      bissinessId,
      approvalTempId: member.call.user.id,
    })

  await submit(supplierManager, id)
  // The id of the waiting turn has to be asked for by the person whose turn it is; adoptTask then
  // needs it.
  const { waitId } = await member.post('/oa/oa/task/hasExamineWait', task)
  await member.post('/oa/oa/task/adoptTask', { waitId })
  expect(await member.get(`/steel/steel/contract/${id}`)).toMatchObject({
    status: CONTRACT.approved,
  })

  // Here the member names themselves as approver of their own contract.
  const own = await draftContract(member)
  await expect(submit(member, own.id)).rejects.toThrow('请选择审批模板')
})

// The last value is the optional branch number.
test("an account is the named firm's alone", async () => {
  admin(`account ${FIRM} 招商银行 唐山分行 315900001234 308124`)
  const account = { tenantBankNum: '315900001234', tenantName: SUPPLYING_FIRM.entName }

  expect((await supplierTrader.get('/system/tenant/bank/list')).at(-1)).toMatchObject(account)
  // Searches the whole reply as text, so the number would be noticed in whichever field it turned
  // up.
  expect(JSON.stringify(await trader.get('/system/tenant/bank/list'))).not.toContain('315900001234')
})

// Follows the order of the list through each command, since contracts name its first entry.
test('the account that contracts name can be changed, and a wrong one retired', async () => {
  const accountsNow = async () => {
    const rows = await supplierTrader.get('/system/tenant/bank/list')
    return rows.map((row: { tenantBankNum: string }) => row.tenantBankNum)
  }
  const [first, ...others] = await accountsNow()
  admin(`account ${FIRM} 招商银行 唐山分行 315900001234`)
  admin(`account first ${FIRM} 315900001234`)
  expect(await accountsNow()).toEqual(['315900001234', first, ...others])
  admin(`account remove ${FIRM} ${first}`)
  expect(await accountsNow()).toEqual(['315900001234', ...others])
  // A retired number is free again: this passes only if the command does not refuse it as a
  // duplicate.
  admin(`account ${FIRM} 招商银行 唐山分行 ${first}`)
})

// Each command finds the firm by what the one before it stored: first by the corrected number,
// then by the corrected name. The number is typed in small letters and kept in capitals.
test('a slip at the certification can be corrected, but never into what another firm has', () => {
  admin(`company number ${FIRM} 91130208ma0ks00023`)
  admin('company name 91130208MA0KS00023 唐山北辰钢贸有限公司')
  admin('company phone 唐山北辰钢贸有限公司 0315-5100003')
  expect(ownCompany(context, supplierTrader.call.firmId)).toMatchObject({
    entName: '唐山北辰钢贸有限公司',
    qualificationNum: '91130208MA0KS00023',
    tel: '0315-5100003',
  })
})

// Covers a group and a chat inside the firm, and a chat in the leaver's other firm that must
// survive.
test('who is taken out of a firm works for it no longer, and leaves its conversations', async () => {
  admin(`member ${FIRM} ${PEOPLE.manager}`)
  const member = demo.as(PEOPLE.manager, supplierTrader.call.firmId)
  const group = await demoGroup(supplierTrader, member, supplierManager)
  const chat = await demoChat(supplierTrader, member)
  const withOldColleague = await demoChat(manager, trader)
  admin(`member remove ${FIRM} ${PEOPLE.manager} ${PEOPLE.supplierTrader}`)
  // The actor still names the firm they were taken out of, and is asked to choose one.
  await expect(member.get('/system/tenant/bank/list')).rejects.toThrow('请先选择企业')
  const { userList } = await supplierTrader.get(`/system/group/${group}`)
  // Three were in the group, and two remain.
  expect(userList).toHaveLength(2)

  // The two sides get different answers: for the leaver the chat no longer exists, while the
  // colleague who stays is told why it is closed.
  await expect(say(manager, chat, '报价发我一份')).rejects.toThrow('不存在或无权查看')
  await expect(say(supplierTrader, chat, '在吗')).rejects.toThrow('对方已离开企业')
  const idsOf = async (actor: Actor) => (await conversationsOf(actor)).map(({ id }) => id)
  expect(await idsOf(manager)).not.toContain(chat)
  expect(await conversationsOf(supplierTrader)).toContainEqual(
    expect.objectContaining({ id: chat, lastMsgNote: '李敏已离开企业' }),
  )
  // The chat with a colleague of the other firm still takes messages.
  await say(manager, withOldColleague, '回来了')

  // Joining again reopens the same chat for both sides. The last removal shows that a chat which
  // was left once before can be left again.
  admin(`member ${FIRM} ${PEOPLE.manager}`)
  await say(supplierTrader, chat, '回来了吗')
  await say(manager, chat, '又见面了')
  admin(`member remove ${FIRM} ${PEOPLE.manager} ${PEOPLE.supplierTrader}`)
})

// Whoever loses their last firm gets another in which they are the sole member, so firmIds is not
// left empty.
test('who has left their only firm can build up one of their own', async () => {
  admin(`member remove ${FIRM} ${PEOPLE.supplierTrader} ${PEOPLE.supplierManager}`)
  const { firmIds } = users.get(context, supplierTrader.call.user.id)
  expect(membersOf(context, firmIds[0]).map(({ id }) => id)).toEqual([supplierTrader.call.user.id])
})

// The same submission by the manager is refused before the removal and accepted after it, since
// the record has changed hands in between.
test('a colleague takes over what somebody who leaves has recorded', async () => {
  const order = await demoOrder(demo, PURCHASE_ORDER.awaitsDelivery)
  const id = await demoApply(trader, demoCredit(trader, order))
  const approval = approvalOf(demo, APPROVAL.paymentApplication, id)
  await expect(approval.submit(manager)).rejects.toThrow('仅经办人')
  admin(`member remove ${BUYING_FIRM.entName} ${PEOPLE.trader} ${PEOPLE.manager}`)
  await approval.submit(manager)
  const { sysUserId, sysUserName } = await manager.get(`${PAYMENT_APPLICATION_PATH}/${id}`)
  expect([sysUserId, sysUserName]).toEqual([manager.call.user.id, '李敏'])
})

// Two people leave in turn: the submitter, whose going leaves the approval running, and then an
// approver, whose going withdraws it.
test('whoever leaves takes no approval along, and the successor hears of what they had submitted', async () => {
  const order = await demoOrder(demo, PURCHASE_ORDER.awaitsDelivery)
  const id = await demoApply(trader, demoCredit(trader, order))
  const approval = approvalOf(demo, APPROVAL.paymentApplication, id)
  const status = async () => (await manager.get(`${PAYMENT_APPLICATION_PATH}/${id}`)).status
  await approval.submit()
  admin(`member remove ${BUYING_FIRM.entName} ${PEOPLE.trader} ${PEOPLE.manager}`)
  expect(await status()).toBe(PAYMENT_APPLICATION.inApproval)

  // The director's turn had not come yet.
  frames.length = 0
  // Losing an approver who is still to decide sends the record back to draft, even though somebody
  // else's turn is running.
  admin(`member remove ${BUYING_FIRM.entName} ${PEOPLE.director} ${PEOPLE.manager}`)
  expect(await status()).toBe(PAYMENT_APPLICATION.draft)
  // The text names 陈立, who submitted the record, but the message goes to the manager, who holds it
  // now.
  const notice = /^陈立提交的付款申请审批（.+）已被撤回：审批人王建国已离开企业，请重新提交$/
  expect(frames).toContainEqual({
    userId: manager.call.user.id,
    frame: expect.objectContaining({ content: expect.stringMatching(notice) }),
  })
  // Neither of the two who left is sent anything about it.
  const leavers = [trader, director].map(({ call }) => call.user.id)
  expect(frames.filter(({ userId }) => leavers.includes(userId))).toEqual([])

  // The record can still be approved now that the director is gone.
  await approvalOf(demo, APPROVAL.paymentApplication, id).approve()
  expect(await status()).toBe(PAYMENT_APPLICATION.approved)
})

// Checks the contract by its handler, and the work order by what the colleague may do with it.
test('a contract that somebody confirmed, and their work orders, go to the colleague too', async () => {
  const received = async (actor: Actor) => {
    const rows = await actor.get('/steel/steel/contract/listSalesContract?status=7')
    return rows.find((row: { source: number }) => row.source === 1)
  }
  expect((await received(supplierManager)).sysUserId).toBe(supplierTrader.call.user.id)
  // The order names the leaver as the one to take it on, and the leaver also raises it, so both of
  // its ties have to pass to the colleague.
  const named = { userNameVos: [{ userId: supplierTrader.call.user.id }] }
  const workOrder = { title: '磅差', orderLever: 1, accepStatus: 1, ...named }
  const { id } = await supplierTrader.post('/steel/steel/workorder', workOrder)

  admin(`member ${FIRM} ${PEOPLE.manager}`)
  admin(`member remove ${FIRM} ${PEOPLE.supplierTrader} ${PEOPLE.supplierManager}`)
  expect((await received(supplierManager)).sysUserId).toBe(supplierManager.call.user.id)
  // The call is the check: it would reject if the order had stayed with the leaver.
  await supplierManager.post(`/steel/steel/workorder/closeWorkorder/${id}`)
})

// Of two forms, one can be read by its applicant and the manager alone, the other by the director
// too. The successor may receive a form only once no reader is left in the firm.
test('an office form that nobody could read any more goes to the colleague as a copy', async () => {
  const toManager = chainOf([manager])
  const [alone, shared] = [
    await demoOfficeForm(demo, OFFICE_APPROVAL.seal, OFFICE.approved, toManager),
    await demoOfficeForm(demo, OFFICE_APPROVAL.seal, OFFICE.approved),
  ]
  admin(`member ${BUYING_FIRM.entName} ${PEOPLE.supplierTrader}`)
  const successor = demo.as(PEOPLE.supplierTrader, trader.call.firmId)
  const read = (id: number) => successor.get(`${officeOf(OFFICE_APPROVAL.seal).path}/${id}`)
  const leave = (phone: string) =>
    admin(`member remove ${BUYING_FIRM.entName} ${phone} ${PEOPLE.supplierTrader}`)
  leave(PEOPLE.trader)
  // The manager can still read it, so the successor may not.
  await expect(read(alone)).rejects.toThrow('无权查看')
  leave(PEOPLE.manager)
  // The last reader has gone, and the successor is now among those who get a copy.
  expect((await read(alone)).ccUserList).toMatchObject([{ sysUserName: '赵强' }])
  // The director can read it.
  await expect(read(shared)).rejects.toThrow('无权查看')
  // Removing the same person again finds neither a membership nor anything to hand over.
  expect(() => leave(PEOPLE.manager)).toThrow('has left nothing there')
})

// Ending the membership by itself leaves the state of a removal that stopped before the records
// were handed over. The first run then completes the work, and the second has nothing to do.
test('a removal that was cut off can be run again, until nothing is left to do', () => {
  const line = `member remove ${BUYING_FIRM.entName} ${PEOPLE.trader} ${PEOPLE.manager}`
  removeMember(context, trader.call.firmId, users.get(context, trader.call.user.id))
  expect(admin(line)).toContain('李敏 (13800000002) has taken over')
  expect(() => admin(line)).toThrow(/is no member of .+, and has left nothing there/)
})

// Slips a new statement in while the removal is running, to show that it hands over more than the
// records it found at the start.
test('what follows from a record while its handler is taken out goes to the colleague too', () => {
  // The id is dropped so that the copy can be inserted as a new row with the same handler.
  const [{ id: _, ...statement }] = statements.all(context, { firm: trader.call.firmId })
  let made: { id: number } | undefined
  let transactions = 0
  // Does the real work first and then counts, so the row appears between two transactions of the
  // command.
  const transaction = (work: () => void) => {
    context.store.transaction(work)
    // By the second one, it is settled which records are handed over.
    if (++transactions === 2) made = statements.insert(context, statement)
  }
  // The real store stays the prototype and just `transaction` is covered, so other calls pass
  // through. The shared context keeps its own store.
  const store = Object.create(context.store, { transaction: { value: transaction } })
  const line = `member remove ${BUYING_FIRM.entName} ${PEOPLE.trader} ${PEOPLE.manager}`
  runCommand({ ...context, store }, line.split(' '))
  expect(statements.get(context, made?.id).sysUserId).toBe(manager.call.user.id)
})

// The person named as head has no account, so somebody else must decide.
test('who decides once the legal representative has no account is told, unless others are named', () => {
  const setHead = (firm: string) => admin(`company head ${firm} 魏来`)
  // The answer adds who approves as long as the firm has named nobody.
  expect(setHead(FIRM)).toMatch(/ is now 魏来\. 赵强 \(13900000001\) approves its records\.$/)
  admin(`approver ${FIRM} ${PEOPLE.supplierManager}`)
  // The "$" matters: it shows that no sentence about the approver follows, once approvers are
  // named.
  for (const firm of [FIRM, BUYING_FIRM.entName]) expect(setHead(firm)).toMatch(/ is now 魏来\.$/)
})

// Named approvers take the place of the head's own template, and an ordinary member gets the same
// choice as the head.
test('whoever submits a record chooses among the approvers that the firm has named', async () => {
  admin(`member ${FIRM} ${PEOPLE.manager}`)
  admin(`approver ${FIRM} ${PEOPLE.manager} ${PEOPLE.supplierTrader}`)
  for (const actor of [supplierTrader, supplierManager]) {
    expect(await templatesOf(actor)).toEqual(['赵强审批', '李敏审批'])
  }
  // Leaving the firm also takes a person off its list of approvers.
  admin(`member remove ${FIRM} ${PEOPLE.manager} ${PEOPLE.supplierTrader}`)
  expect(await templatesOf(supplierManager)).toEqual(['赵强审批'])
})

test("a firm's address is what its pages read", async () => {
  admin(`address ${FIRM} 河北省 唐山市 丰南区 钢城路8号`)
  expect(ownCompany(context, supplierTrader.call.firmId)).toMatchObject({
    province: '河北省',
    city: '唐山市',
    district: '丰南区',
    address: '钢城路8号',
  })
})

test('new goods and origins lead their lists, and share the names that exist', async () => {
  // Read beforehand, because Q235B exists already: the new item must use that material and not add
  // a second of the same name.
  const materials = await trader.get('/system/sku/material/list')
  admin('goods 方管 Q235B 40×40×2')
  admin('origin 钱塘钢铁')

  const { breedId } = (await trader.get('/system/sku/breed/list')).at(-1)
  expect(await trader.get(`/system/sku/sku/list?breedId=${breedId}`)).toMatchObject([
    { breedName: '方管', materialName: 'Q235B', modelName: '40×40×2' },
  ])
  expect(await trader.get('/system/sku/material/list')).toEqual(materials)
  // The app's list starts with the newest mill, whereas mills.all keeps the order in which they
  // were added.
  expect((await trader.get('/system/product/goodssteelmill/list'))[0].name).toBe('钱塘钢铁')
})

// Runs the same command with and without demo users: first the mill joins the samples, then it
// replaces them.
test('the first origin takes the place of the samples, unless demo firms use them', async () => {
  const names = () => namesOf(mills.all(context))
  const samples = names()
  admin('origin 钱塘钢铁')
  expect(names()).toEqual([...samples, '钱塘钢铁'])
  admin('origin remove 钱塘钢铁')

  // Without their phone numbers the demo people can no longer be found, so the samples count as
  // unused.
  for (const user of users.all(context)) users.update(context, user, { phonenumber: '' })
  admin('origin 钱塘钢铁')
  // Only the first mill replaces anything; this one joins it.
  admin('origin 云湖钢铁')
  expect(names()).toEqual(['钱塘钢铁', '云湖钢铁'])
})

// The lists of names, materials and models must lose what the mistyped item brought in, not just
// the item itself.
test('mistyped goods leave nothing behind', async () => {
  const listed = async () => [
    await trader.get('/system/sku/breed/list'),
    await trader.get('/system/sku/material/list'),
    await trader.get('/system/sku/specmodel/list'),
  ]
  const before = await listed()
  // "40x40*2" is stored as "40×40×2", which is why the removal below finds it.
  admin('goods 方菅 Q235B 40x40*2')
  expect(await listed()).not.toEqual(before)
  admin('goods remove 方菅 Q235B 40×40×2')
  expect(await listed()).toEqual(before)
})

test("a new password ends all the person's logins, and nobody else's", async () => {
  // Two logins of different people, of which one must end and the other must last.
  const [lost, other] = [trader, manager].map(({ call }) => startSession(context, call.user.id))
  // The command's answer ends in the new password, which is 12 digits long.
  const [password] = /\d{12}$/.exec(admin(`password ${PEOPLE.trader}`))!
  expect(identify(context, lost).user).toBeUndefined()
  expect(identify(context, other).user).toBeDefined()
  const { passwordHash } = users.get(context, trader.call.user.id)
  // The stored hash is checked too, so the password that was announced is the one that works.
  expect(await passwordMatches(password, passwordHash)).toBe(true)
})

// The password is right when the login is sent and changes before the login can store anything.
test('a login with the old password that is under way meanwhile is refused', async () => {
  const { uuid } = (await dispatch({ url: '/code' })) as { uuid: string }
  const { demoPassword: password, demoCode: code } = context.settings
  // The spy acts on one call: when the login opens its transaction, the password changes first. By
  // then the spy is used up, so a transaction that the command opens reaches the real method.
  vi.spyOn(context.store, 'transaction').mockImplementationOnce((work) => {
    admin(`password ${PEOPLE.trader}`)
    return work()
  })
  const data = { username: PEOPLE.trader, password, code, uuid }
  const answer = await dispatch({ method: 'post', url: '/auth/ksnlogin', data })
  expect(answer).toMatchObject({ msg: '手机号或密码错误' })
})

// The uploads lie behind a symbolic link, as on a disk of their own, so the copy has to follow the
// link and the checks on the target have to see through it.
test('a backup holds the database and the uploads, or leaves nothing behind', () => {
  const folder = mkdtempSync(join(tmpdir(), 'kestrine-'))
  onTestFinished(() => rmSync(folder, { recursive: true }))
  const [dataDir, disk, copy] = ['data', 'disk', 'copy'].map((name) => join(folder, name))
  // Constructing the FileStore makes its folder, which is then moved away and replaced by the
  // link.
  const { root } = new FileStore(dataDir, 1)
  renameSync(root, disk)
  symlinkSync(disk, root)
  // The disk's own folder is no upload, and it is missing from the expected copy below.
  mkdirSync(join(disk, 'lost+found'))
  writeFileSync(join(disk, 'photo.png'), '')
  const store = new Store(copyDemoDatabase(dataDir))
  onTestFinished(() => store.close())
  const settings = { ...context.settings, dataDir }
  // The command gets its own store and data folder, so it does not touch those of the other tests.
  const backUp = (to: string) => runCommand({ ...context, store, settings }, ['backup', to])

  expect(backUp(copy)).toBe(`The database and the uploads of ${dataDir} are now in ${copy}.`)
  expect(readdirSync(copy, { recursive: true }).sort()).toEqual([
    'files',
    'files/photo.png',
    'kestrine.db',
  ])
  // The mask keeps the permission bits; 0o700 lets the owner alone read, write and enter.
  expect(statSync(copy).mode & 0o777).toBe(0o700)
  // The target exists already, lies in the data folder, or lies in the folder that the link leads
  // to.
  for (const wrong of [copy, join(dataDir, 'copy'), join(disk, 'copy')]) {
    expect(() => backUp(wrong)).toThrow(/exists already|outside/)
  }
  // The link now leads nowhere, so copying the uploads fails, and the folder "next" must not
  // remain.
  rmSync(disk, { recursive: true })
  expect(() => backUp(join(folder, 'next'))).toThrow('no such file')
  expect(readdirSync(folder).sort()).toEqual(['copy', 'data'])
})

// Each row pairs a command with a part of its refusal. "constructor" shows that a name which plain
// objects inherit is not taken for a command, and the name of 61 characters is one over the limit.
test.each([
  ['constructor', 'There is no command'],
  [`member ${FIRM}`, 'npm run admin member FIRM PHONE'],
  ['origin 钱塘 钢铁', 'Usage'],
  ['origin ', 'Usage'],
  [`origin ${'钢'.repeat(61)}`, 'at most 60'],
  [`member ${FIRM} 13100000000`, 'must register'],
  [`member ${BUYING_FIRM.entName} ${PEOPLE.manager}`, 'already'],
  [`member ${TRADERS_SECOND_FIRM.qualificationNum} ${PEOPLE.manager}`, 'No certified firm'],
  [`account ${FIRM} 招商银行 315900001234 唐山分行`, 'NUMBER must be'],
  ['goods 螺纹钢 HRB400E Φ12', 'already'],
  ['origin 北辰钢铁', 'already'],
  ['company', 'company name FIRM NAME'],
  [`company number ${FIRM} ${BUYING_FIRM.qualificationNum}`, 'has it already'],
  [`account remove ${FIRM} 123`, 'It has: '],
  [`approver ${FIRM} ${PEOPLE.manager}`, 'Add them'],
  [
    `member remove ${TRADERS_SECOND_FIRM.entName} ${PEOPLE.trader} ${PEOPLE.manager}`,
    'Those that are certified',
  ],
  [`member remove ${FIRM} ${PEOPLE.supplierTrader} ${PEOPLE.supplierTrader}`, 'another member'],
])('"%s" is refused, and stores nothing', (line, reason) => {
  // An insert would move the last id on, so an equal value afterwards shows that no row was added.
  const before = context.store.lastId()
  expect(() => admin(line)).toThrow(reason)
  expect(context.store.lastId()).toBe(before)
})

// The second call is the same line, so the account added by the first is the sole reason for the
// refusal.
test('an account is added only once', () => {
  const line = `account ${FIRM} 招商银行 唐山分行 315900001234`
  admin(line)
  expect(() => admin(line)).toThrow('already')
})
