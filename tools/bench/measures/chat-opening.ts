/*
 * Times the tap on a chat's row until a bubble is painted, on one phone, with 10 messages and then
 * with 10,000. Each run goes back to the list, where the next tap starts.
 */
import { PEOPLE } from '@server/service/account/seed'
import { conversationRow, fillChat } from '../../../tests/support/chat'
import { median, phoneAtRest, slowDown, tapToFrames, type Measure } from '../measure'

const NEWEST_BUBBLE = '[data-route="/pages/msg/chat"] .bubble'

/** A chat opens on its newest page, so the length of its history must not show. */
export default (async (bench) => {
  await fillChat(bench.server, [PEOPLE.trader, PEOPLE.director], 10)
  const phone = await phoneAtRest(bench, '消息')
  await slowDown(phone.page)

  const opening = () =>
    median(9, async () => {
      const [time] = await tapToFrames(conversationRow(phone, '王建国'), NEWEST_BUBBLE)
      await phone.back()
      // A bubble still in the document would end the next reading at its first frame.
      await phone.page.waitForTimeout(500)
      return time
    })

  const short = await opening()
  // Ten are there already, so 9,990 more make 10,000.
  await fillChat(bench.server, [PEOPLE.trader, PEOPLE.director], 10_000 - 10)
  return [
    { name: 'tap to a chat of 10 messages, slowed 4×', value: short, unit: 'ms' },
    { name: 'tap to a chat of 10,000 messages, slowed 4×', value: await opening(), unit: 'ms' },
  ]
}) satisfies Measure
