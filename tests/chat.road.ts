/*
 * Plays conversations between phones against a running service: chats with attachments, a group's
 * life, broken links, long histories, notices and approval cards. What one phone does is often
 * checked on the other, so such a step passes once the message has made the whole way through the
 * service. `toHaveText` with a list compares number and order, which is how lost, doubled or
 * reordered messages would show. Some tests interfere from outside, by cutting the socket, killing
 * the server, moving the clock or filling in data beforehand.
 */
import { OFFICE_APPROVAL } from '@common/approval'
import { demoOfficeForm } from '@server/service/office/demo'
import {
  bubbles,
  chatWith,
  conversationRow,
  fillChat,
  openConversation,
  write,
} from './support/chat'
import type { Phone } from './support/phone'
import { expect, PEOPLE, test } from './support/road'
import { SAMPLES } from './support/samples'
import { tapAndConfirm } from './support/steps'

const LIST = '/pages/msg/conversation'

/**
 * Exact, since names contain one another: 图片 is part of 查看图片.
 */
const button = (phone: Phone, name: string) =>
  phone.screen.getByRole('button', { name, exact: true })
const tabBadge = (phone: Phone) => phone.screen.locator('.tab-bar .van-badge')
const rowBadge = (phone: Phone, name: string) => conversationRow(phone, name).locator('.van-badge')

test('two colleagues chat with text, emoji and attachments, and the counts follow', async ({
  phoneOf,
}) => {
  const [manager, director] = [await phoneOf(PEOPLE.manager), await phoneOf(PEOPLE.director, LIST)]
  await chatWith(manager, '王建国')
  await manager.type('消息', '王总在吗')
  await button(manager, '表情').tap()
  await manager.tap('👍')
  await manager.screen.getByLabel('消息').press('Enter')
  await button(manager, '附件').tap()
  await manager.choose(button(manager, '图片'), SAMPLES.picture)
  await manager.choose(button(manager, '视频'), SAMPLES.video)
  await manager.choose(button(manager, '文件'), SAMPLES.pdf)
  // Text and emoji went as one message; with picture, video and file that makes 4.
  await expect(rowBadge(director, '李敏')).toHaveText('4')
  await expect(tabBadge(director)).toHaveText('4')

  await openConversation(director, '李敏')
  // Attachments are no bubbles here, so the one text is the whole list.
  await expect(bubbles(director)).toHaveText(['王总在吗👍'])
  for (const [attachment, viewer] of [
    [button(director, '播放视频'), '/pages/video/video'],
    [director.screen.getByText(/\.pdf$/), '/pages/pdfshow/pdfshow'],
  ] as const) {
    await attachment.tap()
    await director.isAt(viewer)
    await director.back()
  }
  const box = director.screen.getByLabel('消息')
  const long = '长'.repeat(400)
  // Setting the value sends no input event, so the text comes to the app through cut and paste;
  // the full 400 characters must survive that.
  await box.evaluate((area: HTMLTextAreaElement, text) => (area.value = text), long)
  for (const key of ['A', 'X', 'V']) await box.press(`ControlOrMeta+${key}`)
  await expect(box).toHaveValue(long)
  // From the keyboard's own clipboard.
  await box.clear()
  await director.page.keyboard.insertText(long)
  await expect(box).toHaveValue(long)
  await write(director, '在，请讲')
  await expect(bubbles(manager)).toHaveText(['王总在吗👍', '在，请讲'])
  await button(manager, '查看图片').tap()
  await expect(manager.page.locator('.van-image-preview img')).toBeVisible()

  await director.back()
  await expect(conversationRow(director, '李敏')).toContainText('在，请讲')
  await expect(tabBadge(director)).toHaveCount(0)
  // Held for 1.2 seconds, the row offers 删除 instead of opening the chat.
  await conversationRow(director, '李敏').click({ delay: 1200 })
  await director.tap('删除')
  await director.isTold('成功删除会话')
  await expect(conversationRow(director, '李敏')).toHaveCount(0)
})

test('a group is made, renamed, given a notice and a member, left and dissolved', async ({
  phoneOf,
}) => {
  // `&` and `=` would break the name apart if it went into a query string unescaped.
  const NAME = '浦筑&宁拓=项目组'
  const owner = await phoneOf(PEOPLE.trader, LIST)
  const [manager, director] = [await phoneOf(PEOPLE.manager), await phoneOf(PEOPLE.director, LIST)]
  await owner.tap('建群')
  await owner.sees('企业通讯录')
  await owner.tap('李敏')
  await owner.tap('完成(1)')
  await owner.isAt(LIST)
  await openConversation(owner, '陈立、李敏')
  await openConversation(manager, '陈立、李敏')

  await button(owner, '聊天信息').tap()
  await owner.tap('群名称：')
  await owner.type('请输入群名称', NAME)
  await owner.tap('修改')
  await expect(manager.screen.getByRole('heading')).toHaveText(NAME)
  await owner.tap('群公告：')
  await owner.type('请输入群公告', '周五前对完账')
  await owner.tap('确认')
  await owner.tap('添加')
  await owner.sees('企业通讯录')
  await owner.tap('王建国')
  await owner.tap('确认(2)')
  await owner.isAt(LIST)

  await expect(rowBadge(director, NAME)).toHaveText('1')
  await openConversation(director, NAME)
  await write(director, '大家好')
  await expect(manager.screen.locator('.chat-line').last()).toContainText(/王建国.*大家好/)
  await button(director, '聊天信息').tap()
  await director.tap('群公告：')
  await director.sees('周五前对完账', '-只有群主可以编辑-')
  await director.back()
  await expect(director.screen).not.toContainText('解散群')
  await tapAndConfirm(director, '退出群聊')
  await director.isAt(LIST)
  await expect(conversationRow(director, NAME)).toHaveCount(0)

  await openConversation(owner, NAME)
  await button(owner, '聊天信息').tap()
  await tapAndConfirm(owner, '解散群')
  // The manager has kept the chat open throughout, so these lines arrive without a reload.
  await manager.sees('王建国退出了群聊', '大家好', '无法在已解散的群聊中发送消息')
})

/** `cut` makes the phone's present link lose every frame without closing, as a dead network does. */
async function cuttableLink({ page }: Phone) {
  let present = { isCut: false }
  await page.routeWebSocket(/websocket/, (app) => {
    // Each connection gets a state of its own, which its two handlers keep. Cutting marks the
    // newest one, so the old link stays dead while the next one the app dials works.
    const link = (present = { isCut: false })
    const service = app.connectToServer()
    app.onMessage((frame) => link.isCut || service.send(frame))
    service.onMessage((frame) => link.isCut || app.send(frame))
  })
  // The route catches sockets opened from now on, so the page has to dial again.
  await page.reload()
  return { cut: () => (present.isCut = true) }
}

test('a cut link and a killed server lose, double and reorder nothing', async ({
  phoneOf,
  server,
}) => {
  const [manager, director] = [await phoneOf(PEOPLE.manager), await phoneOf(PEOPLE.director)]
  const link = await cuttableLink(director)
  await chatWith(manager, '王建国')
  await chatWith(director, '李敏')
  // Passes when both phones show the same texts in the same order and nothing is left waiting.
  // Thirty seconds leave room for two heartbeats of 15 or several retries after 3.
  const bothSee = async (...texts: string[]) => {
    for (const phone of [manager, director]) {
      await expect(bubbles(phone)).toHaveText(texts, { timeout: 30_000 })
      await expect(phone.screen.locator('.unsent, .sending')).toHaveCount(0)
    }
  }

  link.cut()
  // The director's dead link lets neither 一 in nor 二 out, so the phone has to notice by itself and
  // catch up.
  await write(manager, '一')
  await write(director, '二')
  await bothSee('一', '二')

  // What was written without a line leaves once it returns, though its writer has gone back.
  await server.kill()
  await write(manager, '三')
  await manager.back()
  await server.start()
  await expect(bubbles(director)).toHaveText(['一', '二', '三'], { timeout: 30_000 })
  await chatWith(manager, '王建国')
  await bothSee('一', '二', '三')

  // What the end of the app has cut off for more than a minute is left to its writer.
  link.cut()
  await director.page.route(/ksn-request/, (call) => call.abort())
  // With the socket cut and requests aborted, nothing can leave the phone.
  await write(director, '四')
  await director.page.clock.setFixedTime(Date.now() + 120_000)
  await director.page.unroute(/ksn-request/)
  await director.page.reload()
  await director.sees('发送失败')
  await write(manager, '五')
  // 五 was taken by the service while 四 was still unsent, so 四 stands last, and keeps that place
  // once sent.
  await expect(bubbles(director)).toHaveText(['一', '二', '三', '五', '四'])
  await director.tap('重发')
  await bothSee('一', '二', '三', '五', '四')
})

test('a long history scrolls back without a jump, and its end stays above the keyboard', async ({
  phoneOf,
  server,
}) => {
  await fillChat(server, [PEOPLE.manager, PEOPLE.director], 100)
  const [reader, writer] = [await phoneOf(PEOPLE.manager), await phoneOf(PEOPLE.director)]
  await openConversation(reader, '王建国')
  await openConversation(writer, '李敏')
  const line = (text: string) => reader.screen.getByText(text, { exact: true })
  // A page holds 30, so of 100 lines the oldest one loaded is 第71条.
  await expect(bubbles(reader)).toHaveCount(30)
  await reader.page.setViewportSize({ width: 390, height: 480 })
  await expect(line('第100条')).toBeInViewport({ ratio: 1 })

  // Bringing the oldest line to the middle makes the app fetch the 30 before it. Its height on the
  // screen is measured at once, before they arrive above it.
  const place = await line('第71条').evaluate((bubble) => {
    bubble.scrollIntoView({ block: 'center' })
    return bubble.getBoundingClientRect().y
  })
  await expect(bubbles(reader)).toHaveCount(60)
  await write(writer, '新消息')
  await reader.sees('1条新消息')
  // Neither the 30 older lines above nor the new one below may move what is being read; less than
  // 2 pixels is left for rounding.
  expect(Math.abs((await line('第71条').boundingBox())!.y - place)).toBeLessThan(2)
  await reader.tap('1条新消息')
  await expect(line('新消息')).toBeInViewport({ ratio: 1 })

  await reader.type('消息', '答复')
  // Scrolled away from the end, the reader gets a notice for the other's message but is taken down
  // by their own.
  await line('第71条').scrollIntoViewIfNeeded()
  await reader.tap('发送')
  await expect(line('答复')).toBeInViewport({ ratio: 1 })

  // Whoever reads on while a file is being uploaded stays there.
  await reader.page.route(/upload/i, async (call) => {
    // The upload is held until the reader has scrolled up, so its end finds them away from the
    // bottom.
    await line('第71条').scrollIntoViewIfNeeded()
    await call.continue()
  })
  await button(reader, '附件').tap()
  await reader.choose(button(reader, '图片'), SAMPLES.picture)
  await expect(button(reader, '查看图片')).toHaveCount(1)
  await expect(line('第71条')).toBeInViewport()
})

test('a notice opens its own record, whatever shares its type’s number', async ({ phoneOf }) => {
  const manager = await phoneOf(PEOPLE.manager)
  await openConversation(manager, '审批消息')
  for (const [title, page, text] of [
    ['合同审批', 'contract/contract-detail/sales-detail', '合同编号'],
    ['办公发票审批', 'invoice/detail', '发票抬头'],
    ['补充协议审批', 'contract/contract-detail/agreement', '线材增购协议'],
  ]) {
    const notice = manager.screen.getByText(title, { exact: true }).first()
    // The notice may not be in the list yet, so the last card is scrolled to again until it turns
    // up. The 500 ms wait already serves as the pause, hence no interval.
    await expect(async () => {
      await manager.screen.locator('.approval-card').last().scrollIntoViewIfNeeded()
      await expect(notice).toBeAttached({ timeout: 500 })
    }).toPass({ intervals: [0] })
    await notice.tap()
    await manager.isAt(`/pages/${page}`)
    await manager.sees(text)
    await manager.back()
    await expect(notice).toBeInViewport()
  }
})

test('warnings show as formatted cards', async ({ phoneOf }) => {
  const trader = await phoneOf(PEOPLE.trader)
  await openConversation(trader, '预警消息')
  const titles = trader.screen.locator('.warning strong')
  await expect(titles.filter({ hasText: /^(合同到期|应收款逾期)提醒$/ })).toHaveCount(2)
})

test('an approver adopts one office form and rejects another on their cards', async ({
  phoneOf,
  server,
}) => {
  const [expenseId, sealId] = await server.arrange(async (demo) => [
    await demoOfficeForm(demo, OFFICE_APPROVAL.expense),
    await demoOfficeForm(demo, OFFICE_APPROVAL.seal),
  ])
  const [manager, director] = [await phoneOf(PEOPLE.manager), await phoneOf(PEOPLE.director, LIST)]
  // Cards are told apart by the form's number, as forms of one type share their title.
  const card = (phone: Phone, id: number) =>
    phone.screen.locator('.approval-card', { hasText: String(id) })

  await openConversation(manager, '审批消息')
  await manager.tap('同意', card(manager, expenseId))
  await expect(card(manager, expenseId)).toContainText('已同意')
  await manager.tap('驳回', card(manager, sealId))
  await expect(card(manager, sealId)).toContainText('已驳回')
  await manager.tap('用章申请审批', card(manager, sealId))
  await manager.isAt('/pages/seal/detail')
  await manager.sees('驳回')
  await manager.back()
  await expect(card(manager, sealId).locator('footer')).toHaveText('已驳回')

  // The rejection ended the seal form with the manager, so the expense form alone goes on to the
  // director.
  await expect(rowBadge(director, '审批消息')).toHaveText('1')
  await openConversation(director, '审批消息')
  await expect(card(director, expenseId).getByRole('button', { name: '同意' })).toBeVisible()
  await expect(card(director, sealId)).toHaveCount(0)
  await director.tap('报销申请审批', card(director, expenseId))
  await director.isAt('/pages/expense/detail')
  await director.tap('同意')
  await director.isTold('操作成功')
  await director.back()
  await expect(card(director, expenseId).locator('footer')).toHaveText('已同意')
})

test('the pickers leave their choice in storage, and the older list opens a chat at once', async ({
  phoneOf,
}) => {
  const phone = await phoneOf(PEOPLE.trader, '/pages/maillist/maillist-pick?cc=1')
  const left = (key: string) =>
    phone.page.evaluate((key) => JSON.parse(localStorage.getItem(key)!), key)
  // The second tap on 李敏 takes the first one back, so 王建国 alone is left.
  for (const name of ['李敏', '王建国', '李敏']) await phone.tap(name)
  await phone.tap('确认选择')
  const picked = await left('mail_picked_list')
  // `toMatchObject` also compares the length of a list, so a leftover 李敏 would fail; `isCc` goes
  // with `cc=1` in the address.
  expect(picked).toMatchObject([{ isCc: 1, canDel: 1, sysUserName: '王建国' }])

  await phone.page.goto('/pages/maillist/steelcontacts-picker')
  await phone.tap('田雨')
  expect(await left('contact_user_picked')).toMatchObject({ name: '田雨', tel: '13600000102' })

  await phone.page.goto(`/pages/msg/msg?user_id=${picked[0].sysUserId}`)
  await phone.isAt('/pages/msg/chat')
  await phone.sees('王建国')
})
