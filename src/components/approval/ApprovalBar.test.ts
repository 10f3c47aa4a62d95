/*
 * Mounts the approval bar over the real `useApproval` and `useRecord`, with `send` standing for
 * the service and `read` for loading the record. `showBar` prepares a scene and returns both
 * mocks, and the tests then steer them: they queue a reply, tap, and look at the screen and at how
 * often the record was read. That count matters, because a refusal has to bring a fresh read,
 * while a lost network must not.
 */
import { createPinia, setActivePinia } from 'pinia'
import { expect, test, vi } from 'vitest'
import { h, nextTick } from 'vue'
import { MESSAGE } from '@common/conversation'
import { OUTDATED } from '@common/protocol'
import { useApproval } from '@/composables/useApproval'
import { useRecord } from '@/composables/useRecord'
import { appEvents } from '@/kit/events'
import { useUserStore } from '@/store/modules/user'
import { callAs, mountInPage } from '../../../tests/support/mount'
import ApprovalBar from './ApprovalBar.vue'

const ME = 1
const COLLEAGUE = 2
const ADOPT = '/oa/oa/task/adoptTask'

interface Scene {
  status: number
  sysUserId?: number | string
  examineStatus?: number
  waitId?: number
  by?: 'anyone'
  flat?: boolean
  /** The first call is. */
  cutOff?: boolean
}

/** The bar of a record of mine, unless the scene says otherwise; a menu is opened. */
async function showBar({ waitId, by, flat, cutOff, ...fields }: Scene) {
  // The new store has to be active before `useUserStore` is called, and it keeps one scene's user
  // out of the next.
  setActivePinia(createPinia())
  useUserStore().userid = ME
  // This reply serves every call unless a test queues another, so after a refusal the bar still
  // hears of the same `waitId`.
  const send = vi.fn(async (): Promise<object> => ({ code: 200, data: { waitId } }))
  if (cutOff) send.mockRejectedValueOnce(new Error('offline'))
  callAs({ send })
  // The spread overrides just the keys that a scene has: without `sysUserId` the record stays
  // mine.
  const read = vi.fn(async () => ({
    code: 200,
    msg: '',
    data: { id: 7, sysUserId: ME, ...fields },
  }))

  const { screen, tap } = await mountInPage(() => {
    // Each action has a state of its own here. 9 is in none of these lists, which is how a scene
    // gets the text of `wayToModify`.
    const states = { submitAt: [1], withdrawAt: [2], modifyAt: [5] }
    const wayToModify = () => '请先“修改状态”'
    const approval = useApproval(useRecord(read), { type: 1, by, ...states, wayToModify })
    return () => h(ApprovalBar, { approval, flat })
  })
  if (!flat) await tap('审批')
  const offers = screen.findAll(flat ? '.page-footer button' : '[role=menuitem]')
  /** A colleague takes the record to another state, which the page has not read yet. */
  const moveTo = (status: number) =>
    read.mockResolvedValue({ code: 200, msg: '', data: { id: 7, sysUserId: ME, status } })
  // `offers` holds the texts as they were at this moment. Whatever appears later has to be looked
  // up in `screen`.
  return { screen, tap, send, read, moveTo, offers: offers.map((offer) => offer.text()) }
}

// Ownership is compared across types, so '1' is me as well. The menu offers 提交修改审核 in each of its
// rows, even where the state forbids it, and explains on tapping; the flat bar shows it just for
// my record in state 5. With `examineStatus` 0 the decisions concern the modification, and
// withdrawing is not offered.
test.each<[Scene, string[]]>([
  [{ status: 1 }, ['提交审核', '提交修改审核']],
  [{ status: 1, sysUserId: String(ME) }, ['提交审核', '提交修改审核']],
  [{ status: 1, sysUserId: COLLEAGUE }, ['提交修改审核']],
  [{ status: 2, sysUserId: COLLEAGUE, by: 'anyone' }, ['撤回审批', '提交修改审核']],
  [{ status: 2, sysUserId: COLLEAGUE, waitId: 9 }, ['驳回', '审核通过', '提交修改审核']],
  [{ flat: true, status: 2 }, ['撤回审批']],
  [{ flat: true, status: 2, examineStatus: 0, waitId: 9 }, ['修改审批驳回', '修改审批通过']],
  [{ flat: true, status: 5 }, ['提交修改审核']],
  [{ flat: true, status: 5, sysUserId: COLLEAGUE }, []],
])('%o offers %o', async (scene, expected) => {
  expect((await showBar(scene)).offers).toEqual(expected)
})

// The record is read with the same state each time, so the refusal stands. A pending modification
// goes before the advice for state 2: with `examineStatus` 0 the user is told to wait, not to
// withdraw.
test.each<[Scene, string]>([
  [{ status: 1 }, '请直接“修改”'],
  [{ status: 2 }, '请先“撤回审批”'],
  [{ status: 2, examineStatus: 0 }, '请等待修改审批通过'],
  [{ status: 9 }, '请先“修改状态”'],
])('a modification cannot be asked for at %o: %s', async (scene, wayOn) => {
  const { screen, tap } = await showBar(scene)
  await tap('提交修改审核')
  expect(screen.text()).toContain(`此订单当前状态不符合此操作⊙_⊙，${wayOn}`)
  expect(screen.find('textarea').exists()).toBe(false)
})

// The first call fails, so the bar does not know of step 9 until the event makes it ask again.
test('whoever has to decide is offered that once the line is back', async () => {
  const { screen, offers } = await showBar({ status: 2, waitId: 9, flat: true, cutOff: true })
  expect(offers).not.toContain('审核通过')
  appEvents.emit('reconnected')
  await vi.waitFor(() => expect(screen.text()).toContain('审核通过'))
})

test('a refused withdrawal says why, and reads the record again', async () => {
  const { screen, tap, send, read } = await showBar({ status: 2 })
  await tap('撤回审批')
  // Queued after the bar has loaded, since the next call takes it, whichever that is.
  send.mockResolvedValueOnce({ code: 500, msg: '审批已结束，不能撤回' })
  await tap('确定')
  await vi.waitFor(() => expect(read).toHaveBeenCalledTimes(2))
  expect(screen.text()).toContain('审批已结束，不能撤回')
})

test('an opinion outlives a lost network and a refusal, until its step is gone', async () => {
  const { screen, tap, send, read } = await showBar({ status: 2, examineStatus: 0, waitId: 9 })
  await tap('修改审批通过')
  await screen.get('textarea').setValue('同意调整')
  send.mockRejectedValueOnce(new Error('offline'))
  await tap('确定')
  // Nothing was answered, so there is no reason to read the record again.
  expect(read).toHaveBeenCalledOnce()

  send.mockResolvedValueOnce({ code: 500, msg: '系统繁忙' })
  await tap('确定')
  expect(screen.get('textarea').element.value).toBe('同意调整')

  // From here on no step waits for me, but the refusal queued below is used up first. Clearing the
  // calls makes the check of `send` count this last try alone, as the two before it sent the same
  // opinion.
  send.mockClear().mockResolvedValue({ code: 200, data: null })
  send.mockResolvedValueOnce({ code: 500, msg: '该审批已被他人驳回' })
  await tap('确定')
  const decision = { waitId: 9, text: '同意调整', recall: 1, taskFrom: 1 }
  expect(send).toHaveBeenCalledWith('post', ADOPT, expect.objectContaining(decision))
  expect(screen.text()).toContain('该审批已被他人驳回')
  expect(screen.find('textarea').exists()).toBe(false)
  // One read at the start and one for each of the two refusals.
  expect(read).toHaveBeenCalledTimes(3)
})

test('an opinion on what has been changed since is dropped, so that a second tap decides nothing unread', async () => {
  const { screen, tap, send, read } = await showBar({ status: 2, waitId: 9 })
  await tap('审核通过')
  await screen.get('textarea').setValue('同意付款')
  // Step 9 still waits according to the default reply, so it is this code alone that closes the
  // dialog.
  send.mockResolvedValueOnce({ code: OUTDATED, msg: '内容已被修改，请重新打开后再操作' })
  await tap('确定')
  expect(screen.text()).toContain('现在显示的是最新内容，请核对后再操作')
  expect(screen.find('textarea').exists()).toBe(false)
  expect(read).toHaveBeenCalledTimes(2)
})

test('what an old state forbids is read again, and the user is told', async () => {
  const { screen, tap, moveTo } = await showBar({ status: 2 })
  // The bar still shows state 2, so the tap below is judged by an old state first.
  moveTo(5)
  await tap('提交修改审核')
  expect(screen.text()).toContain('现在显示的是最新内容')
  await tap('审批')
  // State 5 is in `modifyAt`, so the same choice now opens the dialog.
  await tap('提交修改审核')
  expect(screen.find('textarea').exists()).toBe(true)
})

test('the reason for a modification outlives a refusal, until the record has moved on', async () => {
  const { screen, tap, send, moveTo } = await showBar({ status: 5 })
  await tap('提交修改审核')
  await screen.get('textarea').setValue('重量有误')
  // This holds for both tries below; what differs between them is the state that `read` reports.
  send.mockResolvedValue({ code: 500, msg: '系统繁忙' })
  await tap('确定')
  expect(screen.get('textarea').element.value).toBe('重量有误')
  moveTo(2)
  await tap('确定')
  expect(screen.find('textarea').exists()).toBe(false)
})

test('news of the approval waits until no dialog is open that may hold copies', async () => {
  const { tap, read } = await showBar({ status: 5 })
  await tap('提交修改审核')
  // The id is a string here and a number in the record, and the two have to match all the same.
  const about = { msgType: MESSAGE.approval, bissinessType: 1, bissinessId: '7' }
  appEvents.emit('approvalNews', about)
  // Gives a read that a watcher would start the time to show, so that the count of one is not just
  // taken too early.
  await nextTick()
  expect(read).toHaveBeenCalledOnce()
  await tap('取消')
  expect(read).toHaveBeenCalledTimes(2)
})
