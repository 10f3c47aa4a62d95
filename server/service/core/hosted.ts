import { randomBytes } from 'node:crypto'
import { digest } from './secrets'

/** The routes below this path answer a `HostedDocument`, which a browser fetches by its address. */
export const HOSTED = '/hosted'

export interface HostedDocument {
  type: 'text/html; charset=utf-8' | 'application/pdf'
  content: string
}

/**
 * A browser sends no token with an address, so the key that ends the address is the right to the
 * document. The record keeps only its `digest`.
 */
export function keyedAddress(folder: string) {
  const key = randomBytes(24).toString('base64url')
  return { url: `${folder}/${key}`, keyHash: digest(key) }
}
