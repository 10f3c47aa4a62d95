/*
 * Checks what reaches the user where notices or questions meet: a refusal told once, a repeated
 * toast, questions in turn. Vant is mocked, so its calls are counted and nothing is drawn. Time is
 * faked and moves only as a test advances it.
 */
import { closeToast, showDialog, showNotify, showToast } from 'vant'
import { beforeEach, expect, test, vi } from 'vitest'
import { confirm, messageBar, noteSaid, toast, toastUnlessSaid } from './feedback'

vi.mock('vant')
vi.useFakeTimers()

const REASON = '发票号码重复'

beforeEach(() => void vi.clearAllMocks())

test.each([
  ['nobody', () => {}, [1, 0]],
  ['the message bar', () => messageBar.error(REASON), [0, 1]],
  ['a longer toast', () => toast(`修改失败！${REASON}`), [1, 0]],
  ['a page that only takes note', () => noteSaid(REASON), [0, 0]],
])('the reason of a refusal that %s has said stands there once', (_, say, counts) => {
  // Has to come before `say`: its check is then queued ahead of the timer that forgets what `say`
  // noted.
  toastUnlessSaid(REASON)
  say()
  vi.runAllTimers()
  expect([showToast, showNotify].map((shown) => vi.mocked(shown).mock.calls.length)).toEqual(counts)

  toastUnlessSaid(REASON)
  vi.runAllTimers()
  expect(showToast).toHaveBeenCalledWith(expect.objectContaining({ message: REASON }))
})

test('a notice that is repeated stays for its whole time', () => {
  toast(REASON)
  vi.advanceTimersByTime(1500)
  toast(REASON)
  // Six characters get the least time, 2000 ms. At 3000 the first toast's would be over; the
  // second's has run 1500.
  vi.advanceTimersByTime(1500)
  expect(closeToast).not.toHaveBeenCalled()
  vi.advanceTimersByTime(500)
  expect(closeToast).toHaveBeenCalled()
})

test('a question waits for the one on screen, unless both are about the same', async () => {
  let agree!: (answer?: undefined) => void
  vi.mocked(showDialog).mockImplementation(() => new Promise((resolve) => (agree = resolve)))
  const shown = () => vi.mocked(showDialog).mock.lastCall![0].message
  const deletion = confirm({ text: '确认删除?' })
  const network = confirm({ text: '无网络', about: 'unsent' })
  expect(shown()).toBe('确认删除?')

  agree()
  expect(await deletion).toBe(true)
  expect(shown()).toBe('无网络')
  // Sharing its `about` with the question on screen, it declines that one without waiting.
  confirm({ text: '上传失败', about: 'unsent' })
  expect(await network).toBe(false)
  expect(shown()).toBe('上传失败')
})
