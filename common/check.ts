import { joined } from './loose'

/** What must hold, and what the user is told when it does not. Forms and service ask alike. */
export type Check = [holds: unknown, text: string]

export const firstFailure = (checks: Check[]) => checks.find(([holds]) => !holds)?.[1]

/** The checks of one line among several: what the user is told names it. */
export const namedChecks = (checks: Check[], name?: string) =>
  checks.map(([holds, text]): Check => [holds, joined([name, text], '：')])
