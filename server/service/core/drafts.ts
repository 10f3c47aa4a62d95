import { randomUUID } from 'node:crypto'
import type { Call } from './call'
import { FirmKind } from './kind'
import { refuse } from './reply'
import { DAY, timeAgo } from './time'

const LIFETIME = 30 * DAY

/**
 * Records that the service prepares on one page and the user completes on the next. A draft
 * can be saved once, and stays readable until then, for a month at least.
 */
export function defineDrafts<Content>(name: string) {
  const drafts = new FirmKind<{ uuid: string; content: unknown }>(`draft:${name}`, {
    label: '草稿',
    indexes: ['uuid'],
  })
  const stored = (call: Call, uuid: unknown) =>
    drafts.first(call, { firm: call.firmId, uuid: String(uuid) }) ??
    refuse('该单据已提交或已失效，请返回重新发起')

  return {
    /** Answers the `uuid` by which the next page asks for it: a random one, unless one is given. */
    prepare(call: Call, content: Content, uuid: string = randomUUID()) {
      drafts.removeAll(call, { to: timeAgo(LIFETIME) })
      return drafts.create(call, { uuid, content }).uuid
    },
    read: (call: Call, uuid: unknown) => stored(call, uuid).content as Content,
    /** Reads the draft and uses it up; a refusal later in the call brings it back. */
    take(call: Call, uuid: unknown) {
      const draft = stored(call, uuid)
      drafts.remove(call, draft)
      return draft.content as Content
    },
  }
}
