/*
 * Mounts `Examine` on a reply with one entry in `newlist`, and checks that this place, not its
 * `showType` of 8, decides the words beside the name.
 */
import { expect, test } from 'vitest'
import { h } from 'vue'
import { callAs, mountInPage } from '../../../tests/support/mount'
import Examine from './Examine.vue'

test('whoever stands among the submitters is shown as one, whatever their `showType`', async () => {
  const entry = {
    sysUserName: '陈立',
    showType: 8,
    content: '重新提交',
    bissinessContent: '请快批',
  }
  // The other lists are null rather than empty, which must not stop the rendering.
  const data = [{ status: 1, newlist: [entry], list: null, cclist: null }]
  callAs({ send: async () => ({ code: 200, data }) })
  const { screen } = await mountInPage(() => () => h(Examine, { id: 7, type: 1 }))
  expect(screen.text()).toMatch(/陈立\s*（重新提交\)/)
  expect(screen.text()).not.toMatch(/审批撤回|审批意见/)
})
