/*
 * Drives the message routes as people of two firms, and checks what each of them can see, count
 * and do. Most tests first make a chat, order, contract or plan, then act as one person and look
 * as another. What has happened shows in three ways: the rows of the conversation list, the pages
 * of a history, and `frames`, which holds what was delivered live and to whom. Preparations
 * deliver frames as well, so a test that looks at exact frames after preparing something empties
 * the array just before the act in question.
 */
import { expect, test } from 'vitest'
import { APPROVAL, OFFICE_APPROVAL, OFFICE_FORM, type ExamineWait } from '@common/approval'
import { CONVERSATION, MESSAGE, type ApprovalMsg, type Msg } from '@common/conversation'
import { OFFICE } from '@common/office'
import { PURCHASE_ORDER } from '@common/purchase-order'
import { RELAY } from '@common/relay'
import { addMember, removeMember, userByPhone, users } from '../account/people'
import { BUYING_FIRM, PEOPLE } from '../account/seed'
import { approvalOf } from '../approvals/demo'
import { demoContract } from '../contracts/demo'
import { CONTRACT_PATH } from '../contracts/records'
import { CONTRACTS } from '../contracts/seed'
import type { Actor } from '../core/demo'
import { chainOf, DEMO_FORMS, demoOfficeForm } from '../office/demo'
import { PARTNERS } from '../partners/seed'
import { makePlan } from '../plans/demo'
import { PLAN_PATH } from '../plans/records'
import { SITES } from '../plans/seed'
import { demoOrder } from '../purchase/demo'
import { ORDER_PATH } from '../purchase/records'
import { demoRelay } from '../relays/demo'
import { testService } from '../testing'
import {
  chatFrame,
  conversationsOf,
  demoChat,
  demoGroup,
  markRead,
  memberEntries,
  say,
} from './demo'
import { warn } from './notices'

const { demo, frames, trader, manager, director, supplierTrader, supplierManager } =
  await testService()

const idOf = ({ call }: Actor) => call.user.id
/**
 * `id` is the frame id of the oldest message already read. Left undefined, it asks for the newest
 * page.
 */
const historyOf = (actor: Actor, conversationId: unknown, id?: unknown) =>
  actor.post<ApprovalMsg[]>('/system/msg/getConversationHistoryV2', { conversationId, id })
const unread = (actor: Actor) => actor.post<number>('/system/conversation/getTotalUnreadAmount')
/**
 * Undefined means that the conversation is not on this person's list: they have no seat, have
 * left, or have hidden it and no message came since.
 */
const rowOf = async (actor: Actor, id: number) =>
  (await conversationsOf(actor)).find((row) => row.id === id)
/**
 * `whose` puts another person's id into the path, which the service must refuse. The final 3 fills
 * `:source`, which `hideConversation` does not read.
 */
const hide = (actor: Actor, id: number, whose = actor) =>
  actor.del(`/system/conversation/deleteImConversation/${id}/${idOf(whose)}/3`)
/**
 * These routes find the group by `_Id` in the body. Reading and dissolving a group take the id
 * from the path instead, so they do not go through here.
 */
const inGroup = (actor: Actor, action: string, _Id: number, body = {}) =>
  actor.post(`/system/group/${action}`, { _Id, ...body })
const noticesOf = async (actor: Actor) =>
  (await conversationsOf(actor)).find(({ type }) => type === CONVERSATION.approvals)!

test('two colleagues have one conversation, whoever begins and whatever they claim', async () => {
  // The body claims that the manager is the one who begins. Only `friendUid` is read, so the
  // caller still becomes the first side.
  const begun = await trader.post('/system/conversation/startConversationV2', {
    friendUid: idOf(director),
    userId: idOf(manager),
    userName: '李敏',
  })
  expect(begun).toMatchObject({ userId: idOf(trader), userName: '陈立', friendName: '王建国' })
  // The colleague's seat starts with `hiddenUpTo` at 0, and a conversation without messages has no
  // last id above that.
  expect(await rowOf(director, begun.id)).toBeUndefined()
  // Beginning from the other side finds the same conversation, since the two ids are sorted before
  // they are joined into `sidesKey`.
  expect(await demoChat(director, trader)).toBe(begun.id)
  // One is the caller and the other works elsewhere; both get the same refusal.
  for (const other of [trader, supplierTrader]) {
    await expect(demoChat(trader, other)).rejects.toThrow('本企业的同事')
  }
})

test('a frame is stored and delivered once, under the name of its real sender', async () => {
  const chat = await demoChat(trader, director)
  const forged = { fromUid: idOf(manager), toUid: idOf(manager), msgType: 2, source: 'x' }
  const frame = chatFrame(chat, ' 到货了 ', { ...forged, title: '审批', allMode: true })
  // The second round repeats the frame's id with another text, as a resent frame would. It must
  // succeed without changing or delivering anything, so the first text is what the checks below
  // expect.
  for (const content of [frame.content, '改过的']) {
    await trader.post('/system/msg', { ...frame, content })
  }

  // Of the forged fields none survives: sender, receiver, `msgType` and title are the service's
  // own, while `source` and `allMode` are gone. The conversation id was sent as a string and comes
  // back as a number.
  const stored = {
    id: frame.id,
    fromUid: idOf(trader),
    toUid: idOf(director),
    conversationId: chat,
    content: ' 到货了 ',
    type: 'text',
    createTime: expect.any(Number),
    isGroup: 0,
    msgType: MESSAGE.pair,
    title: '陈立',
  }
  // One entry proves two things: the repeated frame went to nobody, and the sender gets no copy of
  // their own message.
  expect(frames).toEqual([{ userId: idOf(director), frame: stored }])
  expect(await historyOf(director, chat)).toEqual([{ ...stored, isRead: 0 }])
  // A row counts by side. The trader began the chat and is its user, so the director's unread
  // messages stand under `friendUnreadCount`.
  expect(await rowOf(director, chat)).toMatchObject({ friendUnreadCount: 1 })
  expect(await rowOf(trader, chat)).toMatchObject({ userUnreadCount: 0, lastMsgNote: ' 到货了 ' })
})

// Each row spoils one field of an otherwise good frame. Blank text counts as empty, though the
// spaces around a real text are kept, as the test before shows.
test.each([
  [{ type: 'tip' }, '填写有误'],
  [{ id: '1001' }, '填写有误'],
  [{ content: ' \n' }, '空消息'],
  [{ content: '长'.repeat(500) }, '太长'],
])('a frame with %j is refused', async (fields, reason) => {
  await expect(say(trader, await demoChat(trader, director), '好', fields)).rejects.toThrow(reason)
})

test('a history pages back in the order of arrival, whatever the senders’ clocks say', async () => {
  const chat = await demoChat(trader, director)
  const texts = Array.from({ length: 70 }, (_, at) => String(at))
  // The minus turns the text into a number, so message 5 claims the time -5 and the last one the
  // earliest. Sorting by `createTime` would turn the history round.
  for (const text of texts) await say(trader, chat, text, { createTime: -text })

  const read: ApprovalMsg[] = []
  // With 30 messages to a page, the 70 come as 30, 30 and 10, and a fourth, empty page ends the
  // loop.
  for (let page; (page = await historyOf(director, chat, read.at(-1)?.id)).length;) {
    read.push(...page)
    // A message that arrives between two pages has an id above the cursor and so never shows up.
    // Paging by offset would shift by one here and repeat a message.
    await say(director, chat, '插话')
  }
  expect(read.map(({ content }) => content).reverse()).toEqual(texts)
})

test('a deleted conversation is read and gone for that user alone, until its next message', async () => {
  const chat = await demoChat(trader, director)
  await say(trader, chat, '一')
  // The trader does have a seat in this chat, so it is the director's id in the path that is
  // refused.
  await expect(hide(trader, chat, director)).rejects.toThrow('自己的会话')
  await hide(director, chat)
  // Hiding moves the read mark along with `hiddenUpTo`; otherwise the total would still count a
  // message that the list no longer shows.
  expect([await rowOf(director, chat), await unread(director)]).toEqual([undefined, 0])
  expect(await rowOf(trader, chat)).toBeDefined()
  await say(trader, chat, '二')
  // The count is 1 and not 2, because the first message was marked as read when the chat was
  // hidden.
  expect(await rowOf(director, chat)).toMatchObject({ friendUnreadCount: 1 })
})

test('whoever is not in a conversation, or no longer, can do nothing with it', async () => {
  // The manager was never in the chat, but was in the group until the next line. Both cases must
  // end alike.
  const [chat, group] = [await demoChat(trader, director), await demoGroup(trader, manager)]
  await inGroup(manager, 'quitGroup', group)
  frames.length = 0
  await say(trader, group, '他走了')
  for (const id of [chat, group]) {
    // These are functions, so that each request starts only when its own refusal is awaited.
    for (const attempt of [
      () => say(manager, id, '偷说'),
      () => historyOf(manager, id),
      () => markRead(manager, id),
      () => hide(manager, id),
      () => manager.get(`/system/group/${id}`),
      () => inGroup(manager, 'addUserJoin', id, { userList: memberEntries([manager]) }),
      () => inGroup(manager, 'modifyGroupName', id, { updateName: '改名' }),
    ]) {
      // Even the group actions on a chat give this reason and not that it is no group: `ownPlace`
      // looks for the seat before `ownGroup` looks at the type.
      await expect(attempt()).rejects.toThrow('不存在或无权查看')
    }
    expect(await rowOf(manager, id)).toBeUndefined()
  }
  // Neither the trader's words to the group, which has nobody else left in it, nor any refused
  // attempt was delivered.
  expect(frames).toEqual([])
})

test('in a group everyone has an unread count and a pin of their own', async () => {
  const group = await demoGroup(manager, trader)
  await say(trader, group, '一')
  const userList = memberEntries([manager, trader, director])
  await inGroup(trader, 'addUserJoin', group, { userList })
  await say(manager, group, '二')
  // The manager has not read the trader's message and the tip about the director, and their own
  // message does not count. For the director, who joined after the first message, it is the tip
  // and the second one.
  expect([await unread(manager), await unread(director)]).toEqual([2, 2])
  await markRead(manager, group)
  expect([await unread(manager), await unread(director)]).toEqual([0, 2])

  await inGroup(director, 'setToTop', group)
  const chat = await demoChat(manager, director)
  await say(manager, chat, '更新的')
  const first = async (actor: Actor) => (await conversationsOf(actor))[0].id
  // The chat has the newer message, so it leads the manager's list. The director's pin outweighs
  // that, and is the director's alone.
  expect([await first(director), await first(manager)]).toEqual([group, chat])
})

test('a group takes only people of its firm, and throws nobody out', async () => {
  // The owner does not count as invited, so a list of the owner alone leaves nobody.
  await expect(demoGroup(trader)).rejects.toThrow('至少')
  await expect(demoGroup(trader, supplierTrader)).rejects.toThrow('本企业的同事')
  // The manager is listed twice and must still get one seat, as the exact member list below
  // confirms.
  const group = await demoGroup(trader, manager, manager)
  const setMembers = (...people: Actor[]) =>
    inGroup(manager, 'addUserJoin', group, { userList: memberEntries(people) })
  // The list is checked as a whole before anybody is seated.
  await expect(setMembers(trader, manager, supplierTrader)).rejects.toThrow('本企业的同事')
  await setMembers(trader, manager, director)
  // The trader is missing from this list but stays, since it can only add.
  await setMembers(manager, director)
  const { userList } = await trader.get(`/system/group/${group}`)
  // `toMatchObject` wants arrays of equal length, so this also rules out a fourth member or a
  // second seat. The order is that of joining.
  expect(userList).toMatchObject(
    [trader, manager, director].map(({ call }) => ({ userId: call.user.id })),
  )

  // Whoever adds somebody sends the members that the page knew, one of whom has left.
  await inGroup(trader, 'quitGroup', group)
  // The trader's entry has no `crowdFriend`: the page knew him as a member and nobody ticked him
  // just now. Ticked, he would be brought back.
  const known = [{ userId: trader.call.user.id }, ...memberEntries([director])]
  await inGroup(manager, 'addUserJoin', group, { userList: known })
  await expect(trader.get(`/system/group/${group}`)).rejects.toThrow('不存在或无权查看')
})

test('notice and dissolving are the owner’s, who hands them on by leaving', async () => {
  const group = await demoGroup(trader, manager, director)
  const publish = () => inGroup(manager, 'publishNotice', group, { notification: '公告' })
  const dissolve = () => manager.del(`/system/group/deleteById/${group}`)
  // While the trader owns the group both are refused. The same two calls succeed below, once the
  // trader's leaving has made the manager, seated before the director, the owner.
  for (const attempt of [publish, dissolve]) await expect(attempt()).rejects.toThrow('群主')
  await inGroup(trader, 'quitGroup', group)
  await publish()
  await dissolve()
  await expect(say(director, group, '还在吗')).rejects.toThrow('已解散')
  expect(await rowOf(director, group)).toMatchObject({ groupStatus: 0 })
  // Four tips: the invitation, the leaving with its handover, the notice and the dissolving. The
  // refused attempts left none.
  expect(await historyOf(director, group)).toHaveLength(4)
})

test('an approver’s notices are kept, and cannot be answered', async () => {
  const notices = await noticesOf(manager)
  const all: ApprovalMsg[] = []
  for (let page; (page = await historyOf(manager, notices.id, all.at(-1)?.id)).length;) {
    all.push(...page)
  }
  const ofContracts = all.filter(
    (row) => row.msgType === MESSAGE.approval && row.bissinessType === APPROVAL.contract,
  )
  // A summary hides the text, and only one that waits can do without it.
  for (const { content, bissinessContent } of ofContracts) {
    // A notice that still waits carries its summary as JSON text; one that is settled has lost it.
    if (!content?.endsWith('等待您处理')) expect(bissinessContent).toBeUndefined()
    else expect(JSON.parse(bissinessContent!)).toHaveProperty('customer')
  }
  // Both kinds must occur, or the loop above would have tested just one of its branches.
  expect(new Set(ofContracts.map((row) => !row.bissinessContent)).size).toBe(2)
  // The manager has a seat here, so the refusal is about the kind of conversation and not about
  // access.
  await expect(say(manager, Number(notices.id), '同意')).rejects.toThrow('不能回复')
})

test('a notice says what has become of its approval, and the submitter hears the outcome', async () => {
  // Returns the newest message's text and the note on the list's row, which must agree; hence
  // `twice`.
  const newest = async (actor: Actor) => {
    const { id, lastMsgNote } = await noticesOf(actor)
    return [(await historyOf(actor, id))[0].content, lastMsgNote]
  }
  const twice = (text: string) => [text, text]
  const { id } = await demoOrder(demo, PURCHASE_ORDER.draft)
  const approval = approvalOf(demo, APPROVAL.purchaseOrder, id)
  await approval.submit()
  const title = `采购订单审批（${PARTNERS.settledSupplier}）`
  expect(await newest(manager)).toEqual(twice(`陈立提交的${title}等待您处理`))
  await approval.reject()
  expect(await newest(manager)).toEqual(twice(`陈立提交的${title}您已驳回`))
  expect(await newest(trader)).toEqual(twice(`您提交的${title}已被驳回`))
  const [row] = await manager.get<ExamineWait[]>('/oa/oa/examinewait/list?status=3')
  expect(row.typeStr).toBe(title)

  await approval.submit()
  await approval.withdraw()
  // A withdrawal is the submitter's own act and brings them no notice, so the earlier rejection is
  // still their newest.
  expect(await newest(trader)).toEqual(twice(`您提交的${title}已被驳回`))
})

test('a decided step is no longer unread, and a withdrawal reaches the approver’s open page', async () => {
  const { id } = await demoOrder(demo, PURCHASE_ORDER.draft)
  const approval = approvalOf(demo, APPROVAL.purchaseOrder, id)
  // Counts are compared with a starting value, because the manager may have other unread notices.
  const before = await unread(manager)
  await approval.submit()
  expect(await unread(manager)).toBe(before + 1)
  frames.length = 0
  await approval.withdraw()
  const told = { userId: idOf(manager), frame: { bissinessId: String(id) } }
  // The nested `objectContaining` replaces `told.frame`, so the frame may have further fields
  // beside `bissinessId`.
  expect(frames).toContainEqual(
    expect.objectContaining({ ...told, frame: expect.objectContaining(told.frame) }),
  )
  // The withdrawal did deliver a frame, yet the count drops back: the frame updates an open page
  // and is nothing new to read.
  expect(await unread(manager)).toBe(before)
})

test('whom a firm has pushed an order to hears of it, and of its being taken back', async () => {
  const order = await demoOrder(demo, PURCHASE_ORDER.awaitsContract)
  const before = await unread(supplierTrader)
  const push = { pushOrderId: order.id, pushUserId: idOf(supplierTrader) }
  await trader.post(`${ORDER_PATH}/pushOrderToSupplier`, push)
  expect(await unread(supplierTrader)).toBe(before + 1)

  const approval = approvalOf(demo, APPROVAL.purchaseOrder, order.id)
  await approval.requestModification()
  await approval.approve()
  const save = (project: string) =>
    trader.post(`${ORDER_PATH}/purchaseOrderEdit`, { ...order, project })
  await save('一期')
  await save('二期')
  // One for the push and one for taking the order back. The second save finds it already taken
  // back and adds nothing.
  expect(await unread(supplierTrader)).toBe(before + 2)
  const read = supplierTrader.get(`${ORDER_PATH}/${order.id}`)
  await expect(read).rejects.toThrow('采购单已被对方收回')
})

test('each time that an order is called off or set back, whoever counts on it gets one message', async () => {
  const setState = (id: number, status: number) => trader.post(`${ORDER_PATH}/edit`, { id, status })
  // Returns who was told and under which title, for this one change of state.
  async function toldOf(id: number, status: number) {
    frames.length = 0
    await setState(id, status)
    return frames.map(({ userId, frame }) => [userId, (frame as Msg).title])
  }
  async function withContract() {
    const { id } = await demoOrder(demo, PURCHASE_ORDER.awaitsContract)
    await trader.post(`${ORDER_PATH}/gentLetsign`, { id })
    const { purchaseContractId } = await trader.get(`${ORDER_PATH}/${id}`)
    await trader.post(`${CONTRACT_PATH}/pushContractToSupplier/${purchaseContractId}`)
    return [id, purchaseContractId]
  }
  // `receiver` is declared further down, which works only because `push` is first called after
  // that line.
  const push = (pushOrderId: number) =>
    trader.post(`${ORDER_PATH}/pushOrderToSupplier`, { pushOrderId, pushUserId: receiver })
  const { returned, awaitsDelivery } = PURCHASE_ORDER
  const [receiver, colleague] = [supplierTrader, supplierManager].map(idOf)

  const [agreed, contractId] = await withContract()
  await supplierManager.post(`${CONTRACT_PATH}/pushContractConfirm/${contractId}`)
  // The supplier's manager confirmed the contract, so news of its order goes to them and not to
  // the trader there.
  const toSigner = [[colleague, `合同${contractId}的采购单`]]
  const inTurn = [returned, awaitsDelivery, returned, awaitsDelivery]
  for (const status of inTurn) expect(await toldOf(agreed, status)).toEqual(toSigner)
  // The order goes on under another contract, but the supplier still holds the first.
  await setState(agreed, PURCHASE_ORDER.awaitsContract)
  await trader.post(`${ORDER_PATH}/contractUpload`, { id: agreed, agreementContent: '/a.pdf' })
  for (const status of inTurn) expect(await toldOf(agreed, status)).toEqual(toSigner)
  await push(agreed)
  const toReceiver = [receiver, `采购单${agreed}`]
  // Two people, one message each: the receiver hears of the order that was pushed to them, the
  // signer of the order behind their contract.
  expect(await toldOf(agreed, returned)).toEqual([toReceiver, ...toSigner])
  // The order is in this state already, so nothing changes and nobody is told.
  expect(await toldOf(agreed, returned)).toEqual([])

  const [unanswered, calledBack] = await withContract()
  await push(unanswered)
  // Nobody has confirmed this contract, so the news is of the contract itself. The receiver hears
  // of the order alone, not of both.
  expect(await toldOf(unanswered, returned)).toEqual([
    [receiver, `采购单${unanswered}`],
    [colleague, `合同${calledBack}`],
  ])

  const { id: unseen } = await demoOrder(demo, awaitsDelivery)
  // This order was neither pushed nor put under a contract, so nobody at the supplier counts on
  // it.
  expect(await toldOf(unseen, returned)).toEqual([])
  await setState(unseen, awaitsDelivery)
  frames.length = 0
  await push(unseen)
  expect(frames).toHaveLength(1)
})

test('the firms of a contract hear of each step between them, under which entry it stands', async () => {
  const { id, contractName } = demoContract(trader, CONTRACTS.returned)
  const named = `合同${id}“${contractName}”`
  const step = (actor: Actor, name: string) => actor.post(`${CONTRACT_PATH}/${name}/${id}`)
  const people = [trader, manager, supplierTrader, supplierManager]
  // Gives how many unread messages each of `people` gained, in that order: `[0, 0, 1, 1]` means
  // that only the two at the supplier heard.
  async function heard(take: () => Promise<unknown>) {
    const before = await Promise.all(people.map(unread))
    await take()
    const after = await Promise.all(people.map(unread))
    return after.map((count, at) => count - before[at])
  }
  const lastNews = async (actor: Actor) => {
    const rows = await conversationsOf(actor)
    const { id: warnings } = rows.find(({ type }) => type === CONVERSATION.warnings)!
    return (await historyOf(actor, warnings))[0].content
  }

  expect(await heard(() => step(trader, 'pushContractToSupplier'))).toEqual([0, 0, 1, 1])
  expect(await lastNews(supplierManager)).toContain(`推送了${named}，请在工作台的“销售合同”`)
  // The answer goes to the trader, who pushed the contract, and not to all at the buying firm.
  expect(await heard(() => step(supplierTrader, 'pushContractConfirm'))).toEqual([1, 0, 0, 0])
  expect(await lastNews(trader)).toContain(`确认了${named}，请在工作台的“采购合同”`)
  const steelContractPricing = [{ contractDays: 30, contractProportion: 100 }]
  const setPeriods = () =>
    supplierTrader.post(`${CONTRACT_PATH}/updateSteelContractPricing`, { id, steelContractPricing })
  expect(await heard(setPeriods)).toEqual([0, 0, 0, 0])
})

test('all at a firm hear of a plan that is sent to nobody by name, and the plan’s handler of the quote', async () => {
  const plan = await makePlan(trader, {
    name: '测试计划',
    contractCode: CONTRACTS.rebar,
    sites: [SITES.homes],
  })
  frames.length = 0
  // With no `userId` the plan is addressed to the firm as a whole. Both steps fall into `frames`:
  // the plan going out, then the quote coming back.
  const { relayId } = await demoRelay(demo, plan, RELAY.sent)
  const told = frames.map(({ userId, frame }) => [userId, (frame as Msg).title])
  expect(told).toEqual([
    [idOf(supplierTrader), `关联计划${relayId}`],
    [idOf(supplierManager), `关联计划${relayId}`],
    [idOf(trader), `采购计划${plan.id}的报价`],
  ])
})

test('when a plan is deleted that was sent to somebody who has left, their colleagues hear of it', async () => {
  const plan = await makePlan(trader, {
    name: '测试计划',
    contractCode: CONTRACTS.rebar,
    sites: [SITES.homes],
  })
  await demoRelay(demo, plan, RELAY.open, { userId: idOf(supplierTrader) })
  removeMember(
    demo.context,
    supplierTrader.call.firmId,
    users.get(demo.context, idOf(supplierTrader)),
  )
  // Drops what the relay and the departure delivered, so that only the deletion counts.
  frames.length = 0
  await trader.del(`${PLAN_PATH}/${plan.id}`)
  expect(frames.map(({ userId }) => userId)).toEqual([idOf(supplierManager)])
})

test('the phone of somebody who works for two firms names the firm of a notice', async () => {
  // The manager now belongs to both firms, while the director still has one and gets the bare
  // title.
  addMember(demo.context, supplierTrader.call.firmId, userByPhone(demo.context, PEOPLE.manager)!)
  frames.length = 0
  for (const { call } of [manager, director]) {
    warn(call, { userId: call.user.id, firmId: call.firmId }, '提醒', '<p>提醒</p>')
  }
  const titles = frames.map(({ frame }) => (frame as Msg).title)
  expect(titles).toEqual([`${BUYING_FIRM.entName} 提醒`, '提醒'])
})

test('the service’s messages are listed and counted only at the firm that they are about', async () => {
  const atSecondFirm = demo.as(PEOPLE.trader, trader.call.user.firmIds[1])
  const before = await unread(trader)
  warn(trader.call, { userId: idOf(trader), firmId: trader.call.firmId }, '提醒', '<p>提醒</p>')
  // `before` was read at the first firm but serves for the second too, so this also expects both
  // to start with equal counts.
  expect([await unread(trader), await unread(atSecondFirm)]).toEqual([before + 1, before])
})

// The flags are `allMode`, `agreeMode` and `rejectMode`, in that order. A withdrawn form has none
// of them set.
test.each([
  [OFFICE.running, [true, false, false]],
  [OFFICE.approved, [false, true, false]],
  [OFFICE.rejected, [false, false, true]],
  [OFFICE.withdrawn, [false, false, false]],
])('the card of an office form in state %i follows its step', async (status, flags) => {
  const id = await demoOfficeForm(demo, OFFICE_APPROVAL.seal, status)
  const [card] = await historyOf(manager, (await noticesOf(manager)).id)
  expect(card).toMatchObject({ bissinessId: String(id), approveTableType: OFFICE_APPROVAL.seal })
  expect([card.allMode, card.agreeMode, card.rejectMode]).toEqual(flags)
})

test('the card of an earlier submission does not decide the form as it was sent again', async () => {
  const { payment } = OFFICE_APPROVAL
  const newestCard = async () => (await historyOf(manager, (await noticesOf(manager)).id))[0]
  // The withdrawn submission leaves its card behind in the manager's notices; sending the form
  // again under the same id adds a newer one.
  const id = await demoOfficeForm(demo, payment, OFFICE.withdrawn)
  const earlier = await newestCard()
  const changed = { ...DEMO_FORMS[payment](), ...chainOf([manager]), paymentMoney: 900_000 }
  await trader.put('/oa/oa/payment', { ...changed, id })

  const task = { examineType: payment, bissinessId: id, taskFrom: OFFICE_FORM }
  const { waitId } = await manager.post('/oa/oa/task/hasExamineWait', task)
  // `waitId` is the step that waits now, and `imWaitId` the card on which the manager decides. The
  // two attempts differ in the card alone.
  const adoptOn = (card: ApprovalMsg) =>
    manager.post('/oa/oa/task/adoptTask', { waitId, imWaitId: card.id, taskFrom: OFFICE_FORM })
  await expect(adoptOn(earlier)).rejects.toThrow('最新的审批消息')
  await adoptOn(await newestCard())
  expect(await newestCard()).toMatchObject({ agreeMode: true })
})
