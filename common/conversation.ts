import type { Id } from './protocol'

/** A conversation's `type`. */
export const CONVERSATION = {
  approvals: 1,
  officeApprovals: 2,
  warnings: 4,
  group: 5,
  pair: 6,
} as const

export const CONVERSATION_OF_APPROVALS: number[] = [
  CONVERSATION.approvals,
  CONVERSATION.officeApprovals,
]

/** A message's `msgType`. Those of the two approvals are also their `taskFrom`. */
export const MESSAGE = {
  approval: 1,
  officeApproval: 2,
  group: 5,
  pair: 6,
  certification: 9,
} as const

export const GROUP = { dissolved: 0, standing: 1 } as const

/** What people send. The service adds "tip", a notice line between the bubbles. */
export const CONTENT_TYPES = ['text', 'image', 'video', 'file'] as const
export type ContentType = (typeof CONTENT_TYPES)[number]

/** What stands for an attachment where only a text is shown. */
export const ATTACHMENT_NOTES: Record<string, string> = {
  image: '[图片]',
  video: '[视频]',
  file: '[文件]',
}

/** A text must stay below this length. */
export const TEXT_LIMIT = 500
export const TEXT_TOO_LONG = '消息长度太长，请分多次发送'

/** A row of a history, and a frame of the message socket in either direction. */
export interface Msg {
  id: Id
  fromUid: Id
  toUid: Id | null
  conversationId: Id
  /** A text, or the address of a picture, video or file. A warning's is HTML. */
  content: string | null
  type: ContentType | 'tip'
  clientCreateTime?: number
  /** In milliseconds. */
  createTime: number
  isGroup: number | null
  msgType: number | null
  title?: string
  source?: string
  /** 0 until the receiver has read it. */
  isRead?: number
}

/** Whether it is a 预警消息. A frame does not tell otherwise, as it has the kind of a chat of two. */
export const isWarning = ({ content }: Pick<Msg, 'content'>) => String(content).includes('</p>')

export interface ApprovalSummary {
  customer: string
  weight: number
  price: number
}

/** The message that tells an approver of their turn. */
export interface ApprovalMsg extends Msg {
  bissinessType: number
  bissinessId: Id
  /** An `ApprovalSummary` as JSON text. */
  bissinessContent?: string | null
  /** Office forms are decided on their message: it is still open, was adopted, was rejected. */
  approveTableType?: number
  allMode?: boolean
  agreeMode?: boolean
  rejectMode?: boolean
}

/** The two sides of a conversation: the user who began it, and the other. */
export interface Sides {
  userId: Id | null
  userName: string | null
  userAvatar: string | null
  friendUid: Id
  friendName: string
  friendAvatar: string
}

interface Speaker {
  userId: Id
  realName: string | null
  avatar: string | null
}

export interface Conversation extends Sides {
  id: Id
  type: number
  userUnreadCount: number
  friendUnreadCount: number
  lastMsgNote: string | null
  updateTime: string | number
  group_id?: Id | null
  groupName?: string
  groupAvatar?: string
  groupStatus?: number | string | null
  members?: Speaker[] | null
  /** 1 in a chat with somebody who is a colleague no longer, and gets no messages. */
  hasLeft?: number | null
}

export interface GroupMember {
  userId: Id
  nickName: string
  avatar: string | null
}

export interface ChatGroup {
  /** Also the id of its conversation. */
  _Id: Id
  /** The company whose people it gathers. */
  tenantId?: Id | null
  name: string
  avatarFile?: string | null
  /** The owner. */
  userId: Id
  notification?: string | null
  /** 1 where the user has pinned it. */
  hasTop: number
  userList: GroupMember[]
}
