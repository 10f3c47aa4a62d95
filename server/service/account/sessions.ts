import { randomBytes } from 'node:crypto'
import { isYes } from '@common/flag'
import type { Context, UserCall } from '../core/call'
import { Kind } from '../core/kind'
import { digest } from '../core/secrets'
import { DAY, timeAgo } from '../core/time'
import { firms, users } from './people'

/** Only a token's hash is stored, so a copy of the database logs nobody in. */
const sessions = new Kind<{ tokenHash: string; userId: number; companyId?: number }>('session', {
  label: '登录',
  indexes: ['tokenHash', 'userId'],
})

/** How long a login lasts without use. Its `updateTime` tells of the last one, to the day. */
const LIFETIME = 30 * DAY

const sessionOf = (context: Context, token: string) =>
  sessions.first(context, { tokenHash: digest(token), updateTime: { from: timeAgo(LIFETIME) } })

/** Answers the token of a new login. */
export function startSession(context: Context, userId: number, companyId?: number): string {
  sessions.removeAll(context, { userId, updateTime: { below: timeAgo(LIFETIME) } })
  const token = randomBytes(32).toString('base64url')
  sessions.insert(context, { tokenHash: digest(token), userId, companyId })
  return token
}

/** From now on this login works for the company. */
export function bindSession(context: Context, token: string, companyId: number) {
  sessions.update(context, sessionOf(context, token)!, { companyId })
}

export function endSession(context: Context, token: string) {
  const session = sessionOf(context, token)
  if (session) sessions.remove(context, session)
}

/** Ends every login of the caller but the one that this call came by. */
export function endOtherSessions(call: UserCall) {
  for (const session of sessions.all(call, { userId: call.user.id })) {
    if (session.tokenHash !== digest(call.token)) sessions.remove(call, session)
  }
}

/** Who holds the token, and the company that this login works for, once that is certified. */
export function identify(context: Context, token: string) {
  const session = sessionOf(context, token)
  if (session && session.updateTime < timeAgo(DAY)) sessions.update(context, session, {})
  const user = session && users.find(context, session.userId)
  const firmId = user?.firmIds.find((id) => id === session?.companyId)
  return { user, firmId: firmId && isYes(firms.get(context, firmId).isAuth) ? firmId : undefined }
}
