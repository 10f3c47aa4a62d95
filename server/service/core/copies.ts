import { isNothing } from './fields'

const isSame = (one: unknown, other: unknown) =>
  (isNothing(one) && isNothing(other)) || String(one) === String(other)

/**
 * A record copies what it shows of a partner, an account or a project, and a form shows what will be
 * stored. While a body still shows the stored `copy`, that is kept, whatever has changed since. Where
 * anything differs, the user has chosen anew, perhaps the same partner with its corrected number. So
 * the copy must hold all that the form shows of it, not the ids alone.
 */
export function keptCopy<Copy extends object>(copy: Copy | undefined, body: object) {
  const shown = body as Record<string, unknown>
  const isShown = Object.entries(copy ?? {}).every(([name, value]) => isSame(shown[name], value))
  return isShown ? copy : undefined
}
