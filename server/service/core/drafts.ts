import { randomUUID } from 'node:crypto'
import type { Call } from './call'
import { FirmKind } from './kind'
import { refuse } from './reply'
import { latestSaveOf } from './saves'
import { DAY, timeAgo } from './time'

const LIFETIME = 30 * DAY

interface DraftFields {
  uuid: string
  content: unknown
  source?: number
  sourceSave?: string | 0
}

/**
 * Records that the service prepares on one page and the user completes on the next. A draft
 * can be saved once, and stays readable until then, for a month at least.
 */
export function defineDrafts<Content>(name: string) {
  const drafts = new FirmKind<DraftFields>(`draft:${name}`, { label: '草稿', indexes: ['uuid'] })

  function stored(call: Call, uuid: unknown) {
    const draft = drafts.first(call, { firm: call.firmId, uuid: String(uuid) })
    if (!draft) refuse('该单据已提交或已失效，请返回重新发起')
    const { source, sourceSave } = draft
    const isOutdated = source && latestSaveOf(call, source) !== sourceSave
    return isOutdated ? refuse('所依据的单据已被修改，请返回重新发起') : draft
  }

  return {
    /**
     * Answers the `uuid` by which the next page asks for it: a random one, unless one is given. Where
     * the content holds figures of a record, that is its `source`, whose next save ends the draft.
     */
    prepare(
      call: Call,
      content: Content,
      { uuid = randomUUID(), source }: { uuid?: string; source?: number } = {},
    ) {
      drafts.removeAll(call, { to: timeAgo(LIFETIME) })
      const sourceSave = source && latestSaveOf(call, source)
      return drafts.create(call, { uuid, content, source, sourceSave }).uuid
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
