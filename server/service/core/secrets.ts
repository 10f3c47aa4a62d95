import { createHash } from 'node:crypto'

/** All that is stored of a secret that the service drew itself: a token, a code, a key. */
export const digest = (secret: string) => createHash('sha256').update(secret).digest('hex')
