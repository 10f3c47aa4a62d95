import { ref } from 'vue'

/** One tap, one call: the action ignores calls while it runs, and `busy` says so. */
export function useBusy<Args extends unknown[]>(action: (...args: Args) => unknown) {
  const busy = ref(false)

  async function run(...args: Args) {
    if (busy.value) return
    busy.value = true
    try {
      await action(...args)
    } finally {
      busy.value = false
    }
  }

  return { run, busy }
}
