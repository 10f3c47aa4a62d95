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
  /** Each with its latest save at that time. */
  sources?: [id: number, save: string][]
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
    const isOutdated = draft.sources?.some(([id, save]) => latestSaveOf(call, id) !== save)
    return isOutdated ? refuse('所依据的单据已被修改，请返回重新发起') : draft
  }

  return {
    /**
     * Answers the `uuid` by which the next page asks for it: a random one, unless one is given. Where
     * the content holds figures of records, those are its `sources`, whose next save ends the draft.
     */
    prepare(
      call: Call,
      content: Content,
      { uuid = randomUUID(), sources = [] }: { uuid?: string; sources?: number[] } = {},
    ) {
      drafts.removeAll(call, { to: timeAgo(LIFETIME) })
      const saves = sources.map((id): [number, string] => [id, latestSaveOf(call, id)])
      return drafts.create(call, { uuid, content, sources: saves }).uuid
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
