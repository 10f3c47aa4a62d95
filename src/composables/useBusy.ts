import { ref } from 'vue'
import { SESSION_EXPIRED } from '@/api/request'
import { navigateTo } from '@/kit/navigation'
import { useFollowUp } from './useFollowUp'

/** One tap, one call: the action ignores calls while it runs, and `busy` says so. */
export function useBusy<Args extends unknown[]>(action: (...args: Args) => unknown) {
  const busy = ref(false)
  const followUp = useFollowUp()

  async function run(...args: Args) {
    if (busy.value) return
    busy.value = true
    try {
      await action(...args)
    } catch (reason) {
      // The page stays under the login page with what was typed, for when the same user is back.
      if (reason === SESSION_EXPIRED) followUp(() => navigateTo('/pages/login/login'))
      throw reason
    } finally {
      busy.value = false
    }
  }

  return { run, busy }
}
