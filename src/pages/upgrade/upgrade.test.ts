/*
 * Mounts the upgrade page with a package address in its query, starts the download and plays the
 * request's events by hand. It checks the progress text first, then that leaving the page aborts
 * the request and opens nothing.
 */
import { flushPromises } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import { h, ref } from 'vue'
import { usePage } from '@/kit/page'
import { openOutside } from '@/kit/runtime'
import { getServerNo } from '@/utils/APPUpdate'
import { mountInPage } from '../../../tests/support/mount'
import Upgrade from './upgrade.vue'

vi.mock('@/kit/runtime')
vi.mock('@/utils/APPUpdate')

const PACKAGE = 'https://updates.example/kestrine.apk'

test('a download shows its progress, and ends when the page is left', async () => {
  vi.mocked(getServerNo).mockResolvedValue({ forceUpdate: true, downloadUrl: PACKAGE })
  // Nothing is sent, so the request stays open until the test calls its handlers.
  const send = vi.spyOn(XMLHttpRequest.prototype, 'send').mockImplementation(() => {})
  const abort = vi.spyOn(XMLHttpRequest.prototype, 'abort')
  const open = ref(true)
  const { screen, tap } = await mountInPage(() => {
    usePage().page.query.url = PACKAGE
    return () => (open.value ? h(Upgrade) : [])
  })

  await tap('立即下载更新')
  const call = send.mock.contexts[0] as XMLHttpRequest
  // 425 of 1000 is 42.5 percent, and the page is expected to show 42, not 43.
  call.onprogress!({ loaded: 425, total: 1000 } as ProgressEvent)
  await flushPromises()
  expect(screen.text()).toContain('下载中...42%')

  open.value = false
  await flushPromises()
  expect(abort).toHaveBeenCalledOnce()
  // A browser also fires `loadend` after an abort, so this event alone must not count as a
  // finished download.
  call.onloadend!({} as ProgressEvent)
  await flushPromises()
  expect(openOutside).not.toHaveBeenCalled()
})
