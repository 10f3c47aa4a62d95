import type { Msg } from '@common/conversation'
import { getTotalUnreadAmount } from '@/api/conversation'
import { switchTab } from '@/kit/navigation'
import { showNotification, type Notice } from '@/kit/notifications'
import { setTabBadge } from '@/kit/stack'
import { newestOnly } from './async'
import { getPushStatus, getToken } from './auth'
import { appEvents } from './events'

const MESSAGE_TAB = { index: 3, route: '/pages/msg/conversation' } as const
const GROUP_CHAT = 5
const CHAT = 6
const CERTIFICATION = 9

export function showUnread(count: number) {
  const text = count > 99 ? '99+' : String(count)
  setTabBadge(MESSAGE_TAB.index, count > 0 ? text : undefined)
}

const askUnread = newestOnly(getTotalUnreadAmount)

/** Refreshes the message tab's badge. A failure leaves it as it is, and says nothing. */
export async function initUnreadAmount() {
  const reply = await askUnread().catch(() => undefined)
  if (reply?.code === 200 && getToken()) showUnread(Number(reply.data))
}

function summaryOf(content: string) {
  if (/(png|jpe?g)$/i.test(content)) return '[图片]'
  if (/pdf$/i.test(content)) return '[文件]'
  return /mp4$/i.test(content) ? '[视频]' : content
}

export async function openFromNotification({ route, payload: message }: Notice<Msg>) {
  await switchTab(route)
  appEvents.emit('initUnreadAmount')
  appEvents.emit('userMsg', message)
  const isApproval = message.msgType === CHAT && message.source
  appEvents.emit(isApproval ? 'userApproveChatMsg' : 'userChatMsg', message)
}

function messageIn(frame: string): Msg | undefined {
  try {
    const record = JSON.parse(frame)
    return record.msgType == null ? undefined : { ...record, msgType: Number(record.msgType) }
  } catch {
    return undefined
  }
}

/** Tells the app of a frame from the message socket. What is no message changes nothing. */
export function receiveFrame(frame: string) {
  const message = messageIn(frame)
  if (!message) return
  const { msgType, title, content } = message

  appEvents.emit('initUnreadAmount')
  if (msgType === CERTIFICATION) return appEvents.emit('Auth')
  if (getPushStatus() === '2') {
    showNotification(title ?? '', summaryOf(content ?? ''), {
      route: MESSAGE_TAB.route,
      payload: message,
    })
  }
  if (msgType === CHAT || msgType === GROUP_CHAT) {
    appEvents.emit('userMsg', message)
    appEvents.emit('userChatMsg', message)
  }
}
