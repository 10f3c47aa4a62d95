import { UNANSWERED, type CallRecord } from '@common/protocol'

/** For how long a save can be sent again. */
const KEPT_MS = 600_000
/** Of one login, besides those whose answers its windows miss. */
const MOST_KEPT = 5

/** Some posted calls only read, or may be carried out twice without harm; their names tell. */
const HARMLESS =
  /\/(addUserCid|clear|get|has|is|ksnList|list|loginTo|logout|lookLetsign|query|select|startConversation|steelAppMailList|switchTo|verifyMultiple)\w*(\/[^/]+)?$/i

export const isSave = ({ method = 'get', url }: CallRecord) =>
  !/^get$/i.test(method) && !HARMLESS.test(url.split('?')[0])

const CHANGES = /\/(edit|modify|update)|Edit|Modify|Update/

/** An edit knows its record. Of the calls that put, only the applications for payment make a new one. */
const isEdit = ({ method = '', url }: CallRecord) =>
  CHANGES.test(url.split('?')[0]) || (/^put$/i.test(method) && !/Apply$/.test(url))

/** Whether a second such call would make a second record, or take a step twice. */
export const isNewEntry = (record: CallRecord) => isSave(record) && !isEdit(record)

/** The ids in an address and a body, by which a call names records. */
function namedBy({ url, data }: CallRecord) {
  const texts = `${url.split('?')[0]}/${JSON.stringify(data ?? {})}`
  return new Set(texts.match(/(?<=\/|id":"?)\d+(?=["/,}])/gi))
}

/** Whether both may be about the same record. */
function isRelated(one: CallRecord, other: CallRecord) {
  const [ids, others] = [namedBy(one), namedBy(other)]
  return !ids.size || !others.size || [...ids].some((id) => others.has(id))
}

/** The app sends one again only once it has found it missing in the history of its chat. */
const isMessage = ({ url }: CallRecord) => url.split('?')[0] === '/system/msg'

/** A message counts as unanswered once the app has waited for so long. */
const keptFor = (record: CallRecord) => (isMessage(record) && record.timeout) || KEPT_MS

interface Sent<Answer> {
  login: string
  record: CallRecord
  reply: Promise<Answer>
  time: number
}

interface Options<Answer> {
  send(record: CallRecord): Promise<Answer>
  /** The answer to a save that is not sent, because an earlier one of its form was carried out. */
  refuse(earlier: Answer): Answer | undefined
}

/**
 * Keeps a firm's own service from carrying out a save twice. It doesn't know a repeat when it sees
 * one; this does, by the `callId`, and answers with the reply that it holds or still awaits. Once
 * the window that has lost a reply saves something else about the same record, a repeat may mean
 * something new; saves from other windows of the same login leave it alone.
 */
export function createSentSaves<Answer extends { code?: unknown } | undefined>({
  send,
  refuse,
}: Options<Answer>) {
  /** The oldest first. */
  let sent: Sent<Answer>[] = []

  /** Sends it unless one of the `earlier` tries from the same form has been carried out. */
  async function sendUnlessDone(record: CallRecord, earlier: Sent<Answer>[]) {
    for (const { reply } of earlier) {
      const refusal = await reply.then(refuse, () => undefined)
      if (refusal) return refusal
    }
    return send(record)
  }

  return (record: CallRecord, login: string): Promise<Answer> => {
    const { callId, url, lost = [], replaces = [] } = record
    if (!isSave(record) || !callId || !login) return send(record)

    sent = sent.filter((save) => save.time > Date.now() - keptFor(save.record))
    const own = sent.filter((save) => save.login === login)
    const known = own.find((save) => save.record.callId === callId)
    if (known && !replaces.includes(callId)) return known.reply
    if (known) return known.reply.then((reply) => refuse(reply) ?? reply)

    const isIn = (ids: string[]) => (save: Sent<Answer>) => ids.includes(save.record.callId!)
    const earlier = own.filter(isIn(replaces)).filter((save) => save.record.url === url)
    const missed = own.filter(isIn(lost)).filter((save) => !isRelated(save.record, record))
    const others = own.filter((save) => !isIn(lost)(save)).slice(1 - MOST_KEPT)
    const kept = [...missed, ...others]
    const save = { login, record, reply: sendUnlessDone(record, earlier), time: Date.now() }
    sent = [...sent.filter((other) => other.login !== login || kept.includes(other)), save]
    const forget = () => (sent = sent.filter((other) => other !== save))
    // Strangers could fill the memory. What has not arrived is rightly sent again.
    const isForgotten = (code: unknown) =>
      code === 401 || (isMessage(record) && (!code || code === UNANSWERED))
    save.reply.then((answer) => isForgotten(answer?.code) && forget(), forget)
    return save.reply
  }
}
