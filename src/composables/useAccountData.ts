import { computed, ref, shallowRef, watch } from 'vue'
import type { ApiResult } from '@common/protocol'
import { onAppEvent } from '@/kit/events'
import { onShow, usePage } from '@/kit/page'
import { useUserStore } from '@/store/modules/user'
import { failureText, newestOnly } from '@/utils/async'

/**
 * Data of a tab page, which outlives logins: read at each showing and when user or company change.
 * A failed read keeps what is on screen, but never for the next user or company.
 * `read` answers undefined where there is nothing to ask.
 */
export function useAccountData<Data>(read: () => Promise<ApiResult<Data>> | undefined) {
  const user = useUserStore()
  const data = shallowRef<Data>()
  /** Why the last read has failed. */
  const failure = ref<string>()
  const running = ref(0)
  const { shown } = usePage()
  // A covered page waits until it is shown, but still discards a reply that is under way.
  const ask = newestOnly(async () => (shown.value ? read() : undefined))

  async function reload() {
    running.value++
    try {
      const reply = await ask()
      if (!reply) return
      const isGood = reply.code === 200
      if (isGood && reply.data) data.value = reply.data
      failure.value = isGood ? undefined : failureText(reply.msg ?? '')
    } catch (reason) {
      failure.value = failureText(reason)
      throw reason
    } finally {
      running.value--
    }
  }

  onShow(reload)
  // After a login the new user has it read.
  onAppEvent('reconnected', (how) => how || reload())
  watch([() => user.userid, () => user.tenantid], (_, [formerUser]) => {
    if (formerUser) data.value = failure.value = undefined
    return reload()
  })

  return { data, failure, loading: computed(() => running.value > 0 && !data.value), reload }
}
