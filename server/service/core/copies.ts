import { isNothing } from './fields'

const isSame = (one: unknown, other: unknown) =>
  (isNothing(one) && isNothing(other)) || String(one) === String(other)

/**
 * A record copies what it shows of a partner, an account or a project. That is done when the user
 * chooses one: while a body still shows the stored copy, it is kept, whatever has changed since.
 */
export function keptCopy<Copy extends object>(copy: Copy | undefined, body: object) {
  const shown = body as Record<string, unknown>
  const isShown = Object.entries(copy ?? {}).every(([name, value]) => isSame(shown[name], value))
  return isShown ? copy : undefined
}
