import { ATTACHMENT_NOTES, MESSAGE, type ApprovalMsg, type Msg } from '@common/conversation'
import { getTotalUnreadAmount } from '@/api/conversation'
import { recordIn } from '@/api/tidy-reply'
import { getPushStatus, getToken, PUSH } from '@/kit/auth'
import { appEvents } from '@/kit/events'
import { leavePages } from '@/kit/guards'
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

/** For a service whose messages don't tell their `type`. */
function typeByName(content: string) {
  if (/(png|jpe?g)$/i.test(content)) return 'image'
  if (/pdf$/i.test(content)) return 'file'
  return /mp4$/i.test(content) ? 'video' : 'text'
}

/** Colleagues write plain text, and the ids of their messages begin like this. */
const isChat = ({ id }: Msg) => /^im/.test(String(id))

/** The lines of HTML as text. The first one is left out where it only repeats the title. */
function textOf(html: string, title?: string) {
  const inLines = html.replace(/<(\/(p|div|li|tr|h\d)|br\s*\/?)>/gi, '$&\n')
  const text = new DOMParser().parseFromString(inLines, 'text/html').body.textContent
  const lines = text.split(/\s*\n\s*/).filter(Boolean)
  if (title?.endsWith(lines[0])) lines.shift()
  return lines.join('\n')
}

function summaryOf(message: Msg) {
  const { type, title } = message
  const content = message.content ?? ''
  const attachment = ATTACHMENT_NOTES[type ?? typeByName(content)]
  if (attachment) return attachment
  const isHtml = !isChat(message) && /<(\/[a-z]\w*|br\s*\/?)>/i.test(content)
  return isHtml ? textOf(content, title) : content
}

export function openFromNotification({ route, payload: message }: Notice<Msg>) {
  // Who stays with a form finds the message by the badge.
  appEvents.emit('initUnreadAmount')
  // This leads to the login page, under which all others stay open.
  if (!getToken()) return switchTab(route)
  return leavePages(async () => {
    await switchTab(route)
    appEvents.emit('userMsg', message)
    const isApproval = message.msgType === MESSAGE.pair && message.source
    appEvents.emit(isApproval ? 'userApproveChatMsg' : 'userChatMsg', message)
  })
}

const isAboutApproval = (message: Msg): message is ApprovalMsg => 'bissinessId' in message

/** Tells the app of a frame from the message socket. What is no message changes nothing. */
export function receiveFrame(frame: string) {
  const message = recordIn<Msg>(frame)
  if (message?.msgType == null) return
  const { msgType, title } = message

  appEvents.emit('initUnreadAmount')
  if (isAboutApproval(message)) appEvents.emit('approvalNews', message)
  if (msgType === MESSAGE.certification) return appEvents.emit('Auth')
  if (getPushStatus() === PUSH.background) {
    showNotification(title ?? '', summaryOf(message), {
      route: MESSAGE_TAB.route,
      payload: message,
    })
  }
  if (msgType === MESSAGE.pair || msgType === MESSAGE.group) {
    appEvents.emit('userMsg', message)
    appEvents.emit('userChatMsg', message)
  }
}
