/*
 * Adds 200 users to the manager's firm, opens a WebSocket for each, and times a message first in a
 * chat of two, then in a group of them all. Tokens, links and members share one order, so the
 * first two links are those of the pair.
 */
import { once } from 'node:events'
import { WebSocket } from 'ws'
import { SOCKET_PATH } from '@server/cloud/socket'
import { addUser } from '@server/service/account/people'
import { PEOPLE } from '@server/service/account/seed'
import { startSession } from '@server/service/account/sessions'
import { chatFrame, demoChat, demoGroup } from '@server/service/messages/demo'
import { median, millisecondsOf, type Measure } from '../measure'

const LINKS = 200

/** From a frame's sending to its arrival, stored on disk in between; each link is another colleague's. */
export default (async ({ server }) => {
  const { tokens, pair, group } = await server.arrange(async (demo) => {
    const { context } = demo
    const { user: model, firmId } = demo.as(PEOPLE.manager).call
    // The numbers run from 13500000000 to 13500000199, and `demo.as` looks up by number the user
    // just added.
    const [first, ...others] = Array.from({ length: LINKS }, (_, at) => {
      const phonenumber = String(13500000000 + at)
      addUser(context, { ...model, phonenumber, passwordHash: '' })
      return demo.as(phonenumber)
    })
    return {
      tokens: [first, ...others].map(({ call }) => startSession(context, call.user.id, firmId)),
      pair: await demoChat(first, others[0]),
      group: await demoGroup(first, ...others),
    }
  })

  const links = tokens.map((token) => new WebSocket(`${server.url}${SOCKET_PATH}/CODE/0`, token))
  await Promise.all(links.map((link) => once(link, 'open')))

  let turn = 0
  /** The senders take turns, as the server lets no link send without a pause. */
  const delivery = (conversationId: number, members: WebSocket[]) =>
    median(15, () =>
      millisecondsOf(() => {
        // Both figures share `turn`: the pair's 15 runs leave it at 15, so the group starts with
        // its member at index 15.
        const sender = members[turn++ % members.length]
        sender.send(JSON.stringify(chatFrame(conversationId, '到货了')))
        const receivers = members.filter((link) => link !== sender)
        // The listeners are added before control returns to the event loop, so no arrival is
        // missed. The last receiver sets the time.
        return Promise.all(receivers.map((link) => once(link, 'message')))
      }),
    )

  const figures = [
    {
      name: 'sending to delivery, 200 links open',
      value: await delivery(pair, links.slice(0, 2)),
      unit: 'ms',
    },
    {
      name: 'the same to the last member of a group of 200',
      value: await delivery(group, links),
      unit: 'ms',
    },
  ]
  for (const link of links) link.terminate()
  return figures
}) satisfies Measure
