import { computed, ref, shallowRef, watch } from 'vue'
import type { ApiResult } from '@common/protocol'
import { onAppEvent } from '@/kit/events'
import { onShow, usePage } from '@/kit/page'
import { useUserStore } from '@/store/modules/user'
import { newestOnly } from '@/utils/async'

/**
 * Data of a tab page, which outlives logins: read at each showing and when user or company change.
 * A failed read keeps what is on screen, but never for the next user or company.
 * `read` answers undefined where there is nothing to ask.
 */
export function useAccountData<Data>(read: () => Promise<ApiResult<Data>> | undefined) {
  const user = useUserStore()
  const data = shallowRef<Data>()
  const running = ref(0)
  const { shown } = usePage()
  // A covered page waits until it is shown, but still discards a reply that is under way.
  const ask = newestOnly(async () => (shown.value ? read() : undefined))

  async function reload() {
    running.value++
    const reply = await ask().finally(() => running.value--)
    if (reply?.code === 200 && reply.data) data.value = reply.data
  }

  onShow(reload)
  onAppEvent('reconnected', reload)
  watch([() => user.userid, () => user.tenantid], (_, [formerUser]) => {
    if (formerUser) data.value = undefined
    return reload()
  })

  return { data, loading: computed(() => running.value > 0 && !data.value), reload }
}
