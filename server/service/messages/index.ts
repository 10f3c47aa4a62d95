import type { Area } from '../core/area'
import { loggedIn, post } from '../core/route'
import { startConversation } from './conversations'

export const messagesArea: Area = {
  name: 'messages',
  routes: [
    post('/system/conversation/startConversationV2', startConversation),
    // The service keeps no messages yet, so nobody has anything unread.
    loggedIn.post('/system/conversation/getTotalUnreadAmount', () => 0),
  ],
}
