/*
 * Mounts the contacts page with scripted replies and checks that a change of company clears the
 * former list even when the next read fails.
 */
import { flushPromises } from '@vue/test-utils'
import { createPinia, setActivePinia } from 'pinia'
import { expect, test } from 'vitest'
import { h } from 'vue'
import { useUserStore } from '@/store/modules/user'
import { callAs, mountInPage } from '../../../tests/support/mount'
import Maillist from './maillist.vue'

// Replies are handed out in order, whatever is asked: the first fills the list, and the 403
// answers the read after tenantid turns from 10 to 20.
test('the colleagues of the former company go, even where those of the next cannot be read', async () => {
  setActivePinia(createPinia())
  const user = useUserStore()
  user.$patch({ userid: 1, tenantid: 10 })
  const userList = [{ userId: 2, nickName: '周敏' }]
  const replies = [{ code: 200, data: { userList } }, { code: 403 }]
  callAs({ send: async () => replies.shift() as never })

  const { screen } = await mountInPage(() => () => h(Maillist))
  expect(screen.text()).toContain('周敏')

  user.tenantid = 20
  await flushPromises()
  expect(screen.text()).not.toContain('周敏')
  expect(screen.text()).toContain('重新加载')
})
