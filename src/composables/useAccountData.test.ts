/*
 * Checks which replies `useAccountData` lets through to the screen. The first test holds its reads
 * open in `calls` and answers them by index, so that a reply can come after the company has
 * changed. The second queues one outcome for each reload. `onShow` does nothing here, so reads
 * come from `reload`, the watcher and the app event.
 */
import { flushPromises } from '@vue/test-utils'
import { createPinia, setActivePinia } from 'pinia'
import { expect, test, vi } from 'vitest'
import { ref } from 'vue'
import type { ApiResult } from '@common/protocol'
import { appEvents } from '@/kit/events'
import { useUserStore } from '@/store/modules/user'
import { useAccountData } from './useAccountData'

const shown = ref(true)
vi.mock('@/kit/page', () => ({ onShow: vi.fn(), usePage: () => ({ shown }) }))

test('after a change of company nothing of the former one shows, not even a late reply', async () => {
  setActivePinia(createPinia())
  const user = useUserStore()
  user.$patch({ userid: 1, tenantid: 10 })
  const calls: ((reply: ApiResult<string>) => void)[] = []
  const { data, reload } = useAccountData<string>(() => new Promise((reply) => calls.push(reply)))
  async function answer(call: number, text: string) {
    calls[call]({ code: 200, msg: '', data: text })
    await flushPromises()
    return data.value
  }

  reload()
  expect(await answer(0, 'former')).toBe('former')

  // The new company starts call 2 while call 1 is open, so reply 1 is no longer the newest and is
  // dropped.
  reload()
  user.tenantid = 20
  await flushPromises()
  expect(await answer(1, 'former, late')).toBeUndefined()
  expect(await answer(2, 'present')).toBe('present')

  // Covered, the page makes no call for company 30, but that reload still outdates call 3.
  reload()
  shown.value = false
  user.tenantid = 30
  await flushPromises()
  expect(await answer(3, 'late, while covered')).toBeUndefined()
  expect(calls).toHaveLength(4)

  shown.value = true
  user.tenantid = 40
  await flushPromises()
  // A reconnection by login starts no read here, because the watcher does so when the user
  // changes.
  appEvents.emit('reconnected', 'byLogin')
  expect(calls).toHaveLength(5)
  appEvents.emit('reconnected')
  expect(calls).toHaveLength(6)
})

test('a failed read tells why until one succeeds', async () => {
  setActivePinia(createPinia())
  shown.value = true
  const read = vi.fn<() => Promise<ApiResult<string>>>()
  const { data, failure, reload } = useAccountData(read)
  read.mockResolvedValueOnce({ code: 503, msg: '无法连接服务', data: '' })
  await reload()
  expect(failure.value).toBe('无法连接服务')
  // Unlike a refused reply, a rejection also reaches the caller of `reload`.
  read.mockRejectedValueOnce('网络连接失败')
  await expect(reload()).rejects.toBe('网络连接失败')
  expect(failure.value).toBe('网络连接失败')
  read.mockResolvedValueOnce({ code: 200, msg: '', data: '有' })
  await reload()
  expect([data.value, failure.value]).toEqual(['有', undefined])
})
