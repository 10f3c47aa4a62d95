import { DOMWrapper, flushPromises, mount } from '@vue/test-utils'
import { onTestFinished, vi } from 'vitest'
import { h, ref, shallowReactive, type VNode } from 'vue'
import type { CallRecord } from '@common/protocol'
import type { Actor } from '@server/service/core/demo'
import PageFrame from '@/components/shell/PageFrame.vue'
import type { Page } from '@/kit/stack'

/** Lets the service answer the app's calls, as if `actor` were logged in. */
export function callAs(actor: Pick<Actor, 'send'>) {
  vi.stubGlobal('fetch', async (_: string, { body }: { body: string }) => {
    const { method = 'get', url, data }: CallRecord = JSON.parse(body)
    const reply = await actor.send(method, url, data)
    return { json: async () => reply }
  })
  onTestFinished(() => void vi.unstubAllGlobals())
}

/** Shows what `setup` draws as a page with a "筛选" button, until it is closed or the test ends. */
export async function mountInPage(
  setup: () => () => VNode | VNode[],
  query: Record<string, string> = {},
) {
  const page: Page = {
    key: 0,
    route: '/pages/test',
    query,
    channel: {},
    style: { title: '', button: { text: '筛选' } },
    component: { setup },
    isTab: false,
    sheets: shallowReactive(new Set()),
    backHandlers: new Set(),
  }
  const covered = ref(false)
  const frame = mount(() => h(PageFrame, { page, covered: covered.value }), {
    attachTo: document.body,
  })
  let isOpen = true
  function close() {
    if (isOpen) frame.unmount()
    isOpen = false
  }
  onTestFinished(close)
  await flushPromises()

  const screen = new DOMWrapper(document.body)

  /** Taps the last button that says `text`, which is the one in front. */
  async function tap(text: string, within = 'body') {
    const buttons = screen.findAll(`${within} :is(button, [role=button])`)
    const button = buttons.filter((button) => button.text().includes(text)).at(-1)
    if (!button) throw new Error(`No button says ${text}`)
    await button.trigger('click')
    await flushPromises()
  }

  return { screen, tap, close, covered }
}
