import { ref } from 'vue'
import { SESSION_EXPIRED } from '@/api/request'
import { holdPage } from '@/kit/hold'
import { navigateTo } from '@/kit/navigation'
import { usePageIfAny } from '@/kit/page'
import { useFollowUp } from './useFollowUp'

interface Options {
  /** Sends something of the page, which therefore takes nothing new until the action has ended. */
  holds?: boolean
  /** What is entered on the page is no part of that. */
  aside?: boolean
}

/** One tap, one call: the action ignores calls while it runs, and `busy` says so. */
export function useBusy<Args extends unknown[]>(
  action: (...args: Args) => unknown,
  { holds, aside }: Options = {},
) {
  const busy = ref(false)
  const page = usePageIfAny()
  const followUp = useFollowUp()

  async function run(...args: Args) {
    if (busy.value) return
    busy.value = true
    const letGo = holds && page ? holdPage(page, { sends: !aside }) : undefined
    try {
      await action(...args)
    } catch (reason) {
      // The page stays under the login page with what was typed, for when the same user is back.
      if (reason === SESSION_EXPIRED) followUp(() => navigateTo('/pages/login/login'))
      throw reason
    } finally {
      busy.value = false
      letGo?.()
    }
  }

  return { run, busy }
}
