import { onceAMinute } from '../service/core/time'

/** Tells the operator of a service's faults, each kind once a minute, and of their end. */
export function createJournal(subject: string, ending: string) {
  const isNews = onceAMinute()
  let isWell = true
  const tell = (text: string) => console.error(`${new Date().toISOString()} ${subject}: ${text}`)

  return {
    complain(fault: string) {
      if (!isNews(fault)) return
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
