/** What must hold, and what the user is told when it does not. Forms and service ask alike. */
export type Check = [holds: unknown, text: string]

export const firstFailure = (checks: Check[]) => checks.find(([holds]) => !holds)?.[1]
