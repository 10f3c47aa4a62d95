/** The states of a transport requirement. */
export const REQUIREMENT = { published: 1, dispatched: 2, finished: 8 } as const
