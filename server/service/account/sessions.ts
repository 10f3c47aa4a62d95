import { createHash, randomBytes } from 'node:crypto'
import type { Context } from '../core/call'
import { Kind } from '../core/kind'
import { users } from './people'

const sessions = new Kind<{ tokenHash: string; userId: number; companyId?: number }>('session', {
  label: '登录',
  key: (session) => session.tokenHash,
  parent: (session) => session.userId,
})

/** Only a token's hash is stored, so a copy of the database logs nobody in. */
const hashOf = (token: string) => createHash('sha256').update(token).digest('hex')

const sessionOf = (context: Context, token: string) =>
  sessions.first(context, { key: hashOf(token) })

/** Answers the token of a new login. */
export function startSession(context: Context, userId: number, companyId?: number): string {
  const token = randomBytes(32).toString('base64url')
  sessions.insert(context, { tokenHash: hashOf(token), userId, companyId })
  return token
}

export function endSession(context: Context, token: string) {
  const session = sessionOf(context, token)
  if (session) sessions.remove(context, session)
}

/** Who holds the token, and the company that this login works for. */
export function identify(context: Context, token: string) {
  const session = sessionOf(context, token)
  const user = session && users.find(context, session.userId)
  return { user, firmId: user?.firmIds.find((id) => id === session?.companyId) }
}
