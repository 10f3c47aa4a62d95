import { randomBytes } from 'node:crypto'
import { timestamp } from '@common/days'
import { isYes } from '@common/flag'
import type { Context, UserCall } from '../core/call'
import { Kind, type Stored } from '../core/kind'
import { digest } from '../core/secrets'
import { DAY, timeAgo } from '../core/time'
import { firms, users } from './people'

interface SessionFields {
  /** Only a token's hash is stored, so a copy of the database logs nobody in. */
  tokenHash: string
  userId: number
  companyId?: number
  /** When it was last used, to the day; at first, it is as old as its login. */
  usedAt?: string
}

const sessions = new Kind<SessionFields>('session', {
  label: '登录',
  indexes: ['tokenHash', 'userId'],
})

/** How long a login lasts without use. */
const LIFETIME = 30 * DAY

const lastUse = ({ usedAt, createTime }: Stored<SessionFields>) => usedAt ?? createTime
const isOver = (session: Stored<SessionFields>) => lastUse(session) < timeAgo(LIFETIME)

function sessionOf(context: Context, token: string) {
  const session = sessions.first(context, { tokenHash: digest(token) })
  return session && !isOver(session) ? session : undefined
}

/** Answers the token of a new login. */
export function startSession(context: Context, userId: number, companyId?: number): string {
  for (const session of sessions.all(context, { userId })) {
    if (isOver(session)) sessions.remove(context, session)
  }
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

export function endAllSessions(context: Context, userId: number) {
  sessions.removeAll(context, { userId })
}

function noteUse(context: Context, session: Stored<SessionFields>) {
  if (lastUse(session) >= timeAgo(DAY)) return
  try {
    sessions.update(context, session, { usedAt: timestamp() })
  } catch {
    // On a full disk people can still read. Whoever saves something learns of it, and so does the operator.
  }
}

/** Who holds the token, and the company that this login works for, once that is certified. */
export function identify(context: Context, token: string) {
  const session = sessionOf(context, token)
  if (session) noteUse(context, session)
  const user = session && users.find(context, session.userId)
  const firmId = user?.firmIds.find((id) => id === session?.companyId)
  return { user, firmId: firmId && isYes(firms.get(context, firmId).isAuth) ? firmId : undefined }
}
