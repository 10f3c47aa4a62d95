import { createHash, randomBytes, scrypt, timingSafeEqual } from 'node:crypto'
import { promisify } from 'node:util'
import { z } from 'zod'

export const newPassword = z
  .string()
  .refine((text) => /^.{6,20}$/.test(text), '密码长度应为6到20个字符')

const derive = (password: string, salt: string) =>
  promisify(scrypt)(password, salt, 32) as Promise<Buffer>

export async function hashPassword(password: string): Promise<string> {
  const salt = randomBytes(16).toString('hex')
  return `${salt}:${(await derive(password, salt)).toString('hex')}`
}

export async function passwordMatches(password: string, passwordHash: string): Promise<boolean> {
  const [salt, hash] = passwordHash.split(':')
  return timingSafeEqual(await derive(password, salt), Buffer.from(hash, 'hex'))
}

/** For secrets that the service drew itself: tokens and one-time codes. */
export const digest = (secret: string) => createHash('sha256').update(secret).digest('hex')
