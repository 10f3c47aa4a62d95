/** A message, as the socket delivers it. */
export interface Msg {
  /** 1 business approval, 2 office-form approval, 5 group chat, 6 chat, 9 certification. */
  msgType: number
  /** The text, or the address of a picture, video or file. */
  content?: string
  title?: string
  conversationId?: number | string
  source?: string
}

/** The two sides of a conversation: the user who began it, and the other. */
export interface Sides {
  userId: number | null
  userName: string | null
  userAvatar: string | null
  friendUid: number
  friendName: string
  friendAvatar: string
}

export interface Conversation extends Sides {
  id: number
  /** 1 and 2 approval messages, 4 warnings, 5 group chat, 6 chat of two. */
  type: number
}
