import type { CallRecord } from '@common/protocol'

/** For how long a save can be sent again. */
const KEPT_MS = 600_000
/** Of one login. */
const MOST_KEPT = 5

/** Some posted calls only read, or may be carried out twice without harm; their names tell. */
const HARMLESS =
  /\/(addUserCid|clear|get|has|is|list|loginTo|logout|lookLetsign|query|select|startConversation|switchTo)\w*(\/\d+)?$/i

export const isSave = ({ method = 'get', url }: CallRecord) =>
  !/^get$/i.test(method) && !HARMLESS.test(url.split('?')[0])

interface Sent<Answer> {
  login: string
  callId: string
  reply: Promise<Answer>
  time: number
}

/**
 * Keeps a firm's own service from carrying out a save twice. It doesn't know a repeat when it sees
 * one; this does, by the `callId`, and answers with the reply that it holds or still awaits. Once
 * the window that has lost a reply saves something else, a repeat may mean something new; saves from
 * other windows of the same login leave it alone.
 */
export function createSentSaves<Answer>(send: (record: CallRecord) => Promise<Answer>) {
  /** The oldest first. */
  let sent: Sent<Answer>[] = []

  return (record: CallRecord, login: string): Promise<Answer> => {
    const { callId, lost = [] } = record
    if (!isSave(record) || !callId || !login) return send(record)

    sent = sent.filter(({ time }) => time > Date.now() - KEPT_MS)
    const own = sent.filter((save) => save.login === login)
    const known = own.find((save) => save.callId === callId)
    if (known) return known.reply

    const kept = own.filter((save) => !lost.includes(save.callId)).slice(1 - MOST_KEPT)
    const save = { login, callId, reply: send(record), time: Date.now() }
    sent = [...sent.filter((other) => other.login !== login || kept.includes(other)), save]
    // It has not arrived, so sending it again is right.
    save.reply.catch(() => (sent = sent.filter((other) => other !== save)))
    return save.reply
  }
}
