/*
 * Checks what `useSave` does around a single call: what it asks and checks beforehand, what it
 * tells afterwards, and when it leads on. Most tests replace the call by the mock `send` and look
 * at the mocked notices; the two about lost calls go through `callCloudOnce` with a faked `fetch`,
 * to read what is really sent. The last ones mount a page, since there the outcome depends on
 * which page is on top of the stack.
 */
import { flushPromises } from '@vue/test-utils'
import { beforeEach, expect, test, vi } from 'vitest'
import { effectScope, h } from 'vue'
import { ALREADY_DONE, OUTDATED, UNANSWERED } from '@common/protocol'
import { ownSavesOf } from '@/api/saves'
import { callCloudOnce } from '@/kit/cloud'
import { confirm, toast, toastSuccess } from '@/kit/feedback'
import { navigateBack } from '@/kit/navigation'
import { usePage } from '@/kit/page'
import { stack, type Page } from '@/kit/stack'
import { mountInPage } from '../../tests/support/mount'
import { useSave } from './useSave'

vi.mock('@/kit/feedback')
vi.mock('@/kit/navigation')

const send = vi.fn<() => Promise<{ code: number; msg?: string }>>()
const after = vi.fn()
const form = { send, after, success: '已保存' }

// The reset also drops the usual reply of `send`, so that has to be set again after it, not
// before.
beforeEach(() => {
  vi.resetAllMocks()
  send.mockResolvedValue({ code: 200 })
})

test('the first failing check speaks, and nothing is sent', async () => {
  await useSave({
    ...form,
    // Each pair is a value and what to say if it is missing. The second is the first to fail, and
    // its text alone is told.
    checks: () => [
      ['甲', '缺名称'],
      ['', '缺电话'],
      [0, '缺金额'],
    ],
  }).save()
  expect(toast).toHaveBeenCalledExactlyOnceWith('缺电话')
  expect(send).not.toHaveBeenCalled()
})

test('a declined question sends nothing', async () => {
  vi.mocked(confirm).mockResolvedValue(false)
  await useSave({ ...form, question: { text: '删除？' } }).save()
  expect(send).not.toHaveBeenCalled()
})

test('what may have been carried out is sent again only when the user insists', async () => {
  const { save } = useSave(form)
  send.mockResolvedValueOnce({ code: UNANSWERED })
  await save()
  // Both answers are for the question before a repeat: the second save is declined and sends
  // nothing, the third is confirmed. That one succeeds, so the fourth goes out unasked, which
  // makes three calls and two questions.
  vi.mocked(confirm).mockResolvedValueOnce(false).mockResolvedValueOnce(true)
  await save()
  expect(send).toHaveBeenCalledOnce()
  await save()
  await save()
  expect(send).toHaveBeenCalledTimes(3)
  expect(confirm).toHaveBeenCalledTimes(2)
})

test('a double tap saves once', async () => {
  const { save } = useSave(form)
  // The second call begins before the first has its reply.
  await Promise.all([save(), save()])
  for (const step of [send, toastSuccess, after]) expect(step).toHaveBeenCalledOnce()
})

test('neither a refusal nor a lost call counts as saved, and the button comes free', async () => {
  const { save, saving } = useSave(form)
  // A refusal is told and `save` resolves; a lost call makes `save` itself reject, so its caller
  // has to deal with that.
  send.mockResolvedValueOnce({ code: 500, msg: '名称重复' }).mockRejectedValueOnce('网络连接失败')
  await save()
  await expect(save()).rejects.toBe('网络连接失败')
  expect(toast).toHaveBeenCalledWith('名称重复')
  expect(toastSuccess).not.toHaveBeenCalled()
  expect(after).not.toHaveBeenCalled()
  expect(saving.value).toBe(false)
})

test('a success that arrives after the page was closed is told, and leads nowhere', async () => {
  const page = effectScope()
  const saved = page.run(() => useSave(form).save())
  // The scope plays the page and ends while the reply is still pending.
  page.stop()
  await saved
  expect(toastSuccess).toHaveBeenCalledOnce()
  expect(after).not.toHaveBeenCalled()
})

test('a save names the lost ones of its own form alone, until one has succeeded', async () => {
  const cloud = vi.spyOn(globalThis, 'fetch').mockRejectedValueOnce(new TypeError())
  cloud.mockRejectedValueOnce(new TypeError())
  cloud.mockImplementation(async () => Response.json({ code: 200 }))
  let price = 1234
  // The price differs in each call, so the later save is tied to the lost one by its form and not
  // by equal contents.
  const { save } = useSave({ send: () => callCloudOnce<{ code: number }>('a', { price: price++ }) })
  const lostSave = save()
  await expect(callCloudOnce('news', {})).rejects.toBeDefined()
  await expect(lostSave).rejects.toBeDefined()
  await save()
  await save()
  // The second call is the lost "news", which belongs to no form. The save after it names only the
  // form's own lost call, and the last names none, since one has succeeded by then.
  const [lost, , ...later] = cloud.mock.calls.map(([, init]) => JSON.parse(init!.body as string))
  expect(later.map(({ replaces }) => replaces)).toEqual([[lost.callId], undefined])
})

test('a form asks whether one that was left has saved the same, and can then save it again', async () => {
  const cloud = vi.spyOn(globalThis, 'fetch').mockRejectedValueOnce(new TypeError())
  cloud.mockImplementation(async () => Response.json({ code: 200 }))
  // Each call makes a new form with the same contents, as when the user leaves a page and opens it
  // again.
  const openForm = () =>
    useSave({ send: () => callCloudOnce<{ code: number }>('pay', { price: 400 }) })
  await expect(openForm().save()).rejects.toBeDefined()
  const { save } = openForm()
  await save()
  await save()
  const calls = cloud.mock.calls.map(([, init]) => JSON.parse(init!.body as string))
  const [{ callId }, next, last] = calls.slice(-3)
  // The new form repeats the call id of the lost save as well as naming it in `replaces`. After
  // that success the same payment is a new one, with an id of its own.
  expect(next).toMatchObject({ callId, replaces: [callId] })
  expect(last.callId).not.toBe(callId)
  expect(last.replaces).toBeUndefined()
})

test('a form that was stored before leads on with the first reply', async () => {
  const first = { code: 200, data: 7 }
  // The cast lets in `first`, which the type of `send` does not name.
  send.mockResolvedValueOnce({ code: ALREADY_DONE, msg: '上次提交已经成功', first } as never)
  const showStored = vi.fn()
  const { save } = useSave({ ...form, showStored })
  await save()
  expect(confirm).toHaveBeenCalledWith(expect.objectContaining({ text: '上次提交已经成功' }))
  expect(toastSuccess).not.toHaveBeenCalled()
  expect(after).toHaveBeenCalledWith(first)
  expect(showStored).toHaveBeenCalledOnce()
  // This save gets the usual 200, so `showStored` must not run a second time.
  await save()
  expect(showStored).toHaveBeenCalledOnce()
})

/** A page with the button "保存" alone. */
async function openPage(more = {}) {
  // Taken during setup, because the tests need the page object itself to build the stack.
  let page!: Page
  const { tap } = await mountInPage(() => {
    page = usePage().page
    const { save } = useSave({ ...form, ...more })
    return () => h('button', { onClick: () => save() }, '保存')
  })
  return { page, tap }
}

test('an outdated page without content or entries of its own leads back to what it acts on', async () => {
  const { page, tap } = await openPage()
  send.mockResolvedValue({ code: OUTDATED, msg: '运单已被修改，请重新打开后再操作' })
  // The user has opened another page over it before the reply came, and that one stays.
  stack.value = [page, { ...page }]
  await tap('保存')
  expect(navigateBack).not.toHaveBeenCalled()
  // Now the page is on top again, so the same refusal leads back, without a question.
  stack.value = [page]
  await tap('保存')
  expect(confirm).not.toHaveBeenCalled()
  expect(navigateBack).toHaveBeenCalledOnce()
  expect(toast).toHaveBeenCalledWith(expect.stringMatching(/^运单已.*，现在显示的是最新内容/))
})

test('a success closes its form only once the user has left the page that they opened meanwhile', async () => {
  const { page, tap } = await openPage()
  // The copy is another object, so it counts as a different page on top.
  stack.value = [page, { ...page }]
  await tap('保存')
  expect(toastSuccess).toHaveBeenCalledOnce()
  expect(after).not.toHaveBeenCalled()
  stack.value = [page]
  // Gives the waiting success time to notice that its page is on top again.
  await flushPromises()
  expect(after).toHaveBeenCalledOnce()
})

test('a page has something new to show after a save, but not after it has prepared another page', async () => {
  // Each round opens a page of its own, so the count starts from nothing both times.
  for (const prepares of [false, true]) {
    const { page, tap } = await openPage({ prepares })
    stack.value = [page]
    await tap('保存')
    expect(ownSavesOf(page)).toBe(prepares ? 0 : 1)
  }
})
