import { MESSAGE, type ApprovalMsg, type Msg } from '@common/conversation'
import { getTotalUnreadAmount } from '@/api/conversation'
import { recordIn } from '@/api/tidy-reply'
import { getPushStatus, getToken, PUSH } from '@/kit/auth'
import { appEvents } from '@/kit/events'
import { switchTab } from '@/kit/navigation'
import { showNotification, type Notice } from '@/kit/notifications'
import { setTabBadge } from '@/kit/stack'
import { coalesced } from './async'

const MESSAGE_TAB = { index: 3, route: '/pages/msg/conversation' } as const

export function showUnread(count: number, cap = 99) {
  const text = count > cap ? `${cap}+` : String(count)
  setTabBadge(MESSAGE_TAB.index, count > 0 ? text : undefined)
}

const askUnread = coalesced(getTotalUnreadAmount)

/** Refreshes the message tab's badge. A failure leaves it as it is, and says nothing. */
export async function initUnreadAmount() {
  const reply = await askUnread().catch(() => undefined)
  if (reply?.code === 200 && getToken()) showUnread(reply.data)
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
  const isApproval = message.msgType === MESSAGE.pair && message.source
  appEvents.emit(isApproval ? 'userApproveChatMsg' : 'userChatMsg', message)
}

const isAboutApproval = (message: Msg): message is ApprovalMsg => 'bissinessId' in message

/** Tells the app of a frame from the message socket. What is no message changes nothing. */
export function receiveFrame(frame: string) {
  const message = recordIn<Msg>(frame)
  if (message?.msgType == null) return
  const { msgType, title, content } = message

  appEvents.emit('initUnreadAmount')
  if (isAboutApproval(message)) appEvents.emit('approvalNews', message)
  if (msgType === MESSAGE.certification) return appEvents.emit('Auth')
  if (getPushStatus() === PUSH.background) {
    showNotification(title ?? '', summaryOf(content ?? ''), {
      route: MESSAGE_TAB.route,
      payload: message,
    })
  }
  if (msgType === MESSAGE.pair || msgType === MESSAGE.group) {
    appEvents.emit('userMsg', message)
    appEvents.emit('userChatMsg', message)
  }
}
