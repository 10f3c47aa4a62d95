import { computed, ref } from 'vue'
import type { Member } from '@common/tenant'
import { listCompanyUserWithoutUpper } from '@/api/colleagues'
import { UserPermission } from '@/api/tenant'
import { onAppEvent } from '@/kit/events'

/** The permission number of those who may not filter by handler. */
const OWN_RECORDS_ONLY = 4

/** The colleagues as chips; undefined for a user who is not offered them. */
export function useHandlerChips() {
  const users = ref<Member[]>([])
  const permission = ref<number>()

  // The sheet works without either answer, and the list's own read reports the trouble.
  const read = () =>
    Promise.allSettled([
      listCompanyUserWithoutUpper().then(({ data }) => (users.value = data)),
      UserPermission().then(({ data }) => (permission.value = data)),
    ])
  read()
  onAppEvent('reconnected', () => users.value.length || read())

  return computed(() =>
    permission.value === OWN_RECORDS_ONLY
      ? undefined
      : users.value.map(({ userId, nickName }) => ({ value: userId, label: nickName })),
  )
}
