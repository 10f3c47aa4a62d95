import type { Area } from '../core/area'
import { loggedIn } from '../core/route'

export const messages: Area = {
  name: 'messages',
  routes: [
    // The service keeps no conversations yet, so nobody has anything unread.
    loggedIn.post('/system/conversation/getTotalUnreadAmount', () => 0),
  ],
}
