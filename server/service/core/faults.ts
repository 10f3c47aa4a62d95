import { inspect } from 'node:util'
import { onceAMinute } from './time'

const isNews = onceAMinute()

/** The innermost line of a stack in a file of ours or a package's. Many unlike faults end in `JSON.parse`. */
const PLACE = /^ +at (?!.*(\(<anonymous>|node:)).+/m

/** File names and hosted addresses hold such a key, which opens them. */
const KEYS = /[\w-]{32,}/g

interface Call {
  method?: string
  url: string
}

/**
 * Tells the operator of a fault of the server, and in which call it arose. The same one is told once a
 * minute, whatever file its message names: a full disk fails every call.
 */
export function reportFault({ method = 'get', url }: Call, error: unknown) {
  const { code, stack }: Partial<NodeJS.ErrnoException> = error ?? {}
  const place = PLACE.exec(stack ?? '')?.[0]
  if (!isNews(`${code} ${place}`)) return
  // The query may hold what nobody else should read.
  const call = `${method.toUpperCase()} ${url.split('?')[0]}`
  const text = `${new Date().toISOString()} ${call}: ${inspect(error)}`
  console.error(text.replace(KEYS, '…'))
}
