/*
 * Fills the demo's message lists with warnings, a group and chats of two. The service posts the
 * warnings itself; everything else is said as one of the demo's people, each step awaited because
 * the next one needs its group or chat. Reading comes near the end, so what is said after it stays
 * unread.
 */
import { PEOPLE } from '../account/seed'
import type { Actor, Demo } from '../core/demo'
import { DEMO_FILES } from '../core/demo-files'
import { conversationsOf, demoChat, demoGroup, markRead, say } from './demo'
import { warn } from './notices'

/**
 * Each key serves as the message's title and again as the bold first paragraph of its content.
 */
const WARNINGS = {
  合同到期提醒: '有销售合同将在7天内到期，请及时与客户确认是否续签。',
  应收款逾期提醒: '有客户的货款已超过约定账期，请及时跟进回款。',
}

function seedWarnings({ call }: Actor) {
  for (const [title, text] of Object.entries(WARNINGS)) {
    const receiver = { userId: call.user.id, firmId: call.firmId }
    // Without a `frameId` each call stores a new message, so a second run would double the
    // warnings.
    warn(call, receiver, title, `<p><strong>${title}</strong></p><p>${text}</p>`)
  }
}

export async function seedMessages({ as }: Demo) {
  const [trader, manager, director] = [PEOPLE.trader, PEOPLE.manager, PEOPLE.director].map(
    (phone) => as(phone),
  )
  // Used by place below: 0 is the trader, 1 the manager.
  const supplying = [as(PEOPLE.supplierTrader), as(PEOPLE.supplierManager)]
  for (const person of [trader, supplying[0]]) seedWarnings(person)

  const group = await demoGroup(manager, trader, director)
  await manager.post('/system/group/modifyGroupName', { _Id: group, updateName: '申澜业务群' })
  await manager.post('/system/group/publishNotice', {
    _Id: group,
    notification: '每周一上午九点开例会，请提前更新各自项目的到货情况。',
  })
  await say(director, group, '本周螺纹钢行情波动大，锁价之前先在群里说一声。')
  await say(trader, group, '收到 👌')

  const chat = await demoChat(trader, manager)
  await say(manager, chat, '浦筑那批货到工地了吗？')
  await say(trader, chat, '刚卸完，这是磅单。')
  await say(trader, chat, DEMO_FILES.weighingSlip, { type: 'image' })
  await say(supplying[1], await demoChat(supplying[1], supplying[0]), '申澜的订单优先排产。')

  // The notices of weeks of demo business are not news; two messages are.
  for (const person of [trader, manager, director, ...supplying]) {
    for (const { id } of await conversationsOf(person)) await markRead(person, id)
  }
  // These must follow the loop above: sent earlier, they would be marked read with the rest.
  await say(manager, chat, DEMO_FILES.contract, { type: 'file' })
  await say(manager, chat, '好的，对一下合同重量，没问题就安排对账。')
}
