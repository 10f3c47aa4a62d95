import { inspect } from 'node:util'
import { MINUTE } from './time'

/** Where in the code the faults arose that were told in this minute. */
const told = new Set<string>()
let minute = 0

/** The innermost line of a stack in a file of ours or a package's. Many unlike faults end in `JSON.parse`. */
const PLACE = /^ +at (?!.*(\(<anonymous>|node:)).+/m

/** File names and hosted addresses hold such a key, which opens them. */
const KEYS = /[\w-]{32,}/g

/**
 * Tells the operator of a fault of the server, and in which call it arose. The same one is told once a
 * minute, whatever file its message names: a full disk fails every call.
 */
export function reportFault(call: string, error: unknown) {
  const { code, stack }: Partial<NodeJS.ErrnoException> = error ?? {}
  const place = `${code} ${PLACE.exec(stack ?? '')?.[0]}`
  const now = Math.floor(Date.now() / MINUTE)
  if (now !== minute) told.clear()
  minute = now
  if (told.has(place)) return
  told.add(place)
  const text = `${new Date().toISOString()} ${call}: ${inspect(error)}`
  console.error(text.replace(KEYS, '…'))
}
