const QUIET_MS = 60_000

/** Tells the operator of a service's faults, each kind once a minute, and of their end. */
export function createJournal(subject: string, ending: string) {
  const told = new Map<string, number>()
  let isWell = true
  const tell = (text: string) => console.error(`${new Date().toISOString()} ${subject}: ${text}`)

  return {
    complain(fault: string) {
      if (Date.now() - (told.get(fault) ?? 0) < QUIET_MS) return
      told.set(fault, Date.now())
      isWell = false
      tell(fault)
    },
    allIsWell() {
      if (!isWell) tell(ending)
      isWell = true
    },
  }
}

export type Journal = ReturnType<typeof createJournal>
