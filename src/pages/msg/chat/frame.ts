import { CONVERSATION, type ContentType, type Conversation, type Msg } from '@common/conversation'
import { useUserStore } from '@/store/modules/user'
import { counterpartOf, isGroup } from '../conversations'

/** `randomUUID` would do, but a page served over plain http does not have it. */
function messageId() {
  const hex = (digits: number) =>
    [...crypto.getRandomValues(new Uint8Array(digits))].map((byte) => (byte % 16).toString(16))
  return `im${[8, 4, 4, 4, 12].map((digits) => hex(digits).join('')).join('-')}`
}

/** Browsers round a number of 19 digits, and so name somebody else. */
function writer() {
  const { userid } = useUserStore()
  return Number.isSafeInteger(Number(userid)) ? Number(userid) : userid!
}

/** A new message of the user, as it travels on the socket. */
export function createMsgInfo(conversation: Conversation, content: string, type: ContentType): Msg {
  const kind = conversation.type
  const isChat = kind === CONVERSATION.pair || kind === CONVERSATION.group
  return {
    id: messageId(),
    fromUid: writer(),
    toUid: counterpartOf(conversation).id,
    conversationId: String(conversation.id),
    content,
    type,
    clientCreateTime: Date.now(),
    createTime: Date.now(),
    isGroup: isChat ? Number(isGroup(conversation)) : null,
    msgType: isChat ? kind : null,
  }
}
