import { flushPromises } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import { h } from 'vue'
import { OFFICE_APPROVAL } from '@common/approval'
import { CONVERSATION, type Msg } from '@common/conversation'
import { conversationsOf } from '@server/service/messages/demo'
import { demoOfficeForm } from '@server/service/office/demo'
import { testService } from '@server/service/testing'
import { appEvents } from '@/kit/events'
import { usePage } from '@/kit/page'
import { stack } from '@/kit/stack'
import { callAs, mountInPage } from '../../../tests/support/mount'
import ApprovalList from './approvemsglist.vue'

const { demo, manager } = await testService()

test('a tap does not approve the card that has just come under the finger', async () => {
  await demoOfficeForm(demo, OFFICE_APPROVAL.expense)
  const notices = (await conversationsOf(manager)).find(
    ({ type }) => type === CONVERSATION.approvals,
  )
  // A firm's own service does not tell what was saved.
  const untold = { isSave: undefined, saves: undefined }
  callAs({ send: async (...call) => Object.assign(await manager.send(...call), untold) })
  const query = { conversation_id: String(notices!.id) }
  const { screen } = await mountInPage(() => {
    stack.value = [usePage().page]
    return () => h(ApprovalList)
  }, query)
  const first = () => screen.get('.approval-card')
  const agree = async () => {
    await first().get('footer .text-primary').trigger('click')
    await flushPromises()
  }
  expect(first().text()).toContain('报销申请审批')

  // However long the new card takes to come, no time passes after it.
  vi.setSystemTime(Date.now())
  await demoOfficeForm(demo, OFFICE_APPROVAL.seal)
  appEvents.emit('userApproveChatMsg', {} as Msg)
  await vi.waitFor(() => expect(first().text()).toContain('用章申请审批'))
  await agree()
  expect(screen.text()).toContain('列表刚刚更新，请核对后再操作')
  expect(first().text()).not.toContain('已同意')

  vi.setSystemTime(Date.now() + 1000)
  await agree()
  await vi.waitFor(() => expect(first().text()).toContain('已同意'))

  // The service tells of that decision, and the next card need not wait until the list is read again.
  appEvents.emit('userApproveChatMsg', {} as Msg)
  const next = screen.findAll('.approval-card')[1]
  const readAgain = vi.fn()
  appEvents.on('savedLate', readAgain)
  await next.get('footer .text-primary').trigger('click')
  // Whoever leaves before the reply may be on a list that was read before the decision.
  stack.value = []
  await vi.waitFor(() => expect(next.text()).toContain('已同意'))
  expect(readAgain).toHaveBeenCalled()
})
