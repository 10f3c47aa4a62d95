import { submissions, steps } from '../approvals/records'
import { bills } from '../bills/records'
import { contracts } from '../contracts/records'
import type { Area } from '../core/area'
import { follow } from '../core/kind'
import { del, get, loggedIn, post } from '../core/route'
import {
  clearUnread,
  hideConversation,
  historyOf,
  listConversations,
  startConversation,
  totalUnread,
} from './conversations'
import {
  addMembers,
  createGroup,
  dissolveGroup,
  groupInfo,
  pinGroup,
  publishNotice,
  quitGroup,
  renameGroup,
} from './groups'
import { orderNews } from '../purchase/agreement'
import { purchaseOrders } from '../purchase/records'
import { relays } from '../relays/records'
import {
  tellOfBill,
  tellOfContract,
  tellOfQuote,
  tellOrderNews,
  tellOrderReceiver,
  tellRelayReceiver,
} from './between-firms'
import { tellApprover, tellSubmitter } from './notices'
import { postChatMessage } from './posting'
import { seedMessages } from './seed'

/**
 * Chats, groups, and the service's own notices. A chat message from the socket arrives as an
 * ordinary call, `POST /system/msg`: its sender comes from the token, and its `id` is stored once.
 * Each member of a conversation has a seat with a read mark, from which the unread counts follow.
 * Every conversation id from outside passes `ownPlace`.
 *
 * Notices tell of approvals, and of what passes between two firms: orders, plans and their quotes,
 * contracts and bills. A group's newcomers see its whole history, and an owner who leaves hands the
 * group to its longest-standing member. Whoever leaves the firm leaves its groups and the chats with
 * its people.
 */
export const messagesArea: Area = {
  name: 'messages',
  routes: [
    post('/system/conversation/getUserConversationListV2', listConversations),
    post('/system/conversation/startConversationV2', startConversation),
    del('/system/conversation/deleteImConversation/:id/:userId/:source', hideConversation, {
      isUpkeep: true,
    }),
    post('/system/conversation/clearConversationUnread/:id', clearUnread, { isUpkeep: true }),
    loggedIn.post('/system/conversation/getTotalUnreadAmount', totalUnread),

    // The socket's chat frames arrive here.
    post('/system/msg', postChatMessage),
    post('/system/msg/getConversationHistoryV2', historyOf),

    post('/system/group', createGroup),
    get('/system/group/:id', groupInfo),
    post('/system/group/addUserJoin', addMembers),
    post('/system/group/modifyGroupName', renameGroup),
    post('/system/group/publishNotice', publishNotice),
    post('/system/group/setToTop', pinGroup(true)),
    post('/system/group/cancelToTop', pinGroup(false)),
    post('/system/group/quitGroup', quitGroup),
    del('/system/group/deleteById/:id', dissolveGroup),
  ],
  follows: [
    follow(steps, tellApprover),
    follow(submissions, tellSubmitter),
    follow(purchaseOrders, tellOrderReceiver),
    follow(orderNews, tellOrderNews),
    follow(relays, tellRelayReceiver),
    follow(relays, tellOfQuote),
    follow(contracts, tellOfContract),
    follow(bills, tellOfBill),
  ],
  seed: seedMessages,
}
