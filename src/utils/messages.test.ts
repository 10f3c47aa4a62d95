/*
 * Feeds raw socket frames to the message code and checks which app events and notifications come
 * of them, then follows a tapped notification and the tab badge. The event bus is the real one,
 * while the conversation API, navigation and notifications are mocked. No listeners are installed,
 * so a raised `initUnreadAmount` is only recorded and asks for nothing.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import type { Msg } from '@common/conversation'
import { getTotalUnreadAmount } from '@/api/conversation'
import { setPushStatus, setToken } from '@/kit/auth'
import { appEvents } from '@/kit/events'
import { switchTab } from '@/kit/navigation'
import { showNotification, type Notice } from '@/kit/notifications'
import { tabBadges } from '@/kit/stack'
import { initUnreadAmount, openFromNotification, receiveFrame } from './messages'

vi.mock('@/api/conversation')
vi.mock('@/kit/navigation')
vi.mock('@/kit/notifications')

const BADGE = 'initUnreadAmount'
const CHAT = [BADGE, 'userMsg', 'userChatMsg']
const notify = vi.mocked(showNotification)
let raised: string[]
// Subscribed once for all tests. It looks `raised` up at each event, so a test may replace the
// array to start afresh.
appEvents.on('*', (name) => raised.push(name))

beforeEach(() => {
  vi.clearAllMocks()
  raised = []
  // Puts the app in the background, where messages are notified of.
  setPushStatus('2')
})

test.each([
  ['pong', [], undefined],
  ['null', [], undefined],
  ['{"text":"ping"}', [], undefined],
  ['{"msgType":6,"content":"/a.JPG"}', CHAT, '[图片]'],
  ['{"msgType":5,"content":"到货了"}', CHAT, '到货了'],
  ['{"msgType":6,"type":"text","content":"已转成pdf"}', CHAT, '已转成pdf'],
  ['{"msgType":6,"type":"file","content":"/a.xlsx"}', CHAT, '[文件]'],
  [
    '{"msgType":6,"title":"逾期","content":"<p><b>逾期</b></p><div>甲&amp;乙<br>3天</div>"}',
    CHAT,
    '甲&乙\n3天',
  ],
  ['{"msgType":6,"id":"im1","content":"单价<b>3700</b>"}', CHAT, '单价<b>3700</b>'],
  ['{"msgType":1}', [BADGE], ''],
  ['{"msgType":9,"content":"通过"}', [BADGE, 'Auth'], undefined],
])('in the background %s raises %j and notifies of %j', (frame, events, text) => {
  receiveFrame(frame)
  expect(raised).toEqual(events)
  // Undefined means that no notification was shown, whereas '' is one shown without text, as for
  // `msgType` 1.
  expect(notify.mock.lastCall?.[1]).toBe(text)
})

test('in the foreground nothing is notified', () => {
  setPushStatus('1')
  receiveFrame('{"msgType":6,"content":"到货了"}')
  expect(notify).not.toHaveBeenCalled()
})

test('a tapped notification leads to the message tab, and hands the message on', async () => {
  // Without a token, the tap would only switch the tab and not hand the message on.
  setToken('token')
  receiveFrame('{"msgType":6,"source":"approval"}')
  // Forgets the events of the arrival, so that only those of the tap are compared.
  raised = []
  await openFromNotification(notify.mock.lastCall![2] as Notice<Msg>)
  expect(switchTab).toHaveBeenCalledWith('/pages/msg/conversation')
  expect(raised).toEqual([BADGE, 'userMsg', 'userApproveChatMsg'])
})

test('the badge follows the unread count, and outlasts a refusal', async () => {
  setToken('token')
  const badges = []
  // 99 is still written out and 100 is capped; the refused call with code 500 must leave "99+"
  // standing, and a count of 0 removes the badge.
  for (const [code, data] of [
    [200, 99],
    [200, 100],
    [500, 0],
    [200, 0],
  ]) {
    vi.mocked(getTotalUnreadAmount).mockResolvedValue({ code, data, msg: '' })
    await initUnreadAmount()
    // 3 is the index of the message tab.
    badges.push(tabBadges[3])
  }
  expect(badges).toEqual(['99', '99+', '99+', undefined])
})
