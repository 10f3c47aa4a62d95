import type { CallRecord } from '@common/protocol'

/** For how long a save can be sent again. */
const KEPT_MS = 600_000

/** Some calls only read, although they are posted; their names tell. */
const READING = /\/(get|has|is|list|lookLetsign|query|select)\w*$/i

interface Sent<Answer> {
  callId: string
  reply: Promise<Answer>
  time: number
}

/**
 * Keeps a firm's own service from carrying out a save twice. It doesn't know a repeat when it sees
 * one; this does, by the `callId`, and answers with the reply that it holds or still awaits. Only
 * the latest save of each login is kept: after another one, a repeat may mean something new.
 */
export function createSentSaves<Answer>(send: (record: CallRecord) => Promise<Answer>) {
  const latest = new Map<string, Sent<Answer>>()

  function forgetOld() {
    for (const [login, { time }] of latest) {
      if (time > Date.now() - KEPT_MS) return
      latest.delete(login)
    }
  }

  return (record: CallRecord, login: string): Promise<Answer> => {
    const { method = 'get', url, callId } = record
    const isSave = !/^get$/i.test(method) && !READING.test(url.split('?')[0])
    if (!isSave || !callId || !login) return send(record)

    forgetOld()
    const known = latest.get(login)
    if (known?.callId === callId) return known.reply
    const reply = send(record)
    // Deleted first, so that the oldest always comes first.
    latest.delete(login)
    latest.set(login, { callId, reply, time: Date.now() })
    // It has not arrived, so sending it again is right.
    reply.catch(() => latest.get(login)?.reply === reply && latest.delete(login))
    return reply
  }
}
