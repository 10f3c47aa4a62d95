import { randomBytes, scrypt, scryptSync, timingSafeEqual } from 'node:crypto'
import { promisify } from 'node:util'
import { z } from 'zod'
import type { OpenCall } from '../core/call'
import { refuse } from '../core/reply'
import { guess } from './guesses'
import { userByPhone, type User } from './people'

export const newPassword = z
  .string()
  .refine((text) => /^.{6,20}$/.test(text), '密码长度应为6到20个字符')

const HASH_BYTES = 32

const derive = (password: string, salt: string) =>
  promisify(scrypt)(password, salt, HASH_BYTES) as Promise<Buffer>

const newSalt = () => randomBytes(16).toString('hex')
const salted = (salt: string, hash: Buffer) => `${salt}:${hash.toString('hex')}`

export async function hashPassword(password: string): Promise<string> {
  const salt = newSalt()
  return salted(salt, await derive(password, salt))
}

/** For a transaction, which cannot wait. Nothing else runs meanwhile. */
export function hashPasswordAtOnce(password: string): string {
  const salt = newSalt()
  return salted(salt, scryptSync(password, salt, HASH_BYTES))
}

export async function passwordMatches(password: string, passwordHash: string): Promise<boolean> {
  const [salt, hash] = passwordHash.split(':')
  return timingSafeEqual(await derive(password, salt), Buffer.from(hash, 'hex'))
}

/** Fits no password. Compared where nobody has the number, or a quick refusal would tell that. */
const NO_HASH = `${'0'.repeat(32)}:${'0'.repeat(64)}`

/** Passes the user who has this number and this password to `use`, which cannot wait. */
export async function checkPassword<Result>(
  call: OpenCall,
  phone: string,
  password: string,
  fault: string,
  use: (user: User) => Result,
) {
  // Refuses at once where the address is closed: each comparison keeps the machine busy for a while.
  guess(call, () => {})
  const user = userByPhone(call, phone)
  const matches = await passwordMatches(password, user?.passwordHash ?? NO_HASH)
  // Judged after the wait, as guesses sent side by side are counted one by one, and in one transaction
  // with the use: the password may have been changed meanwhile, also by `npm run admin`.
  function useIfRight() {
    const holds = matches && userByPhone(call, phone)?.passwordHash === user?.passwordHash
    return holds && user ? use(user) : refuse(fault)
  }
  return guess(call, () => call.store.transaction(useIfRight))
}
