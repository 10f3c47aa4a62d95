import { expect, test, vi } from 'vitest'
import { h, shallowReactive } from 'vue'
import type { DictEntry } from '@common/dictionary'
import type { ListQuery } from '@common/protocol'
import { testService } from '@server/service/testing'
import GoodsSearchField from '@/features/goods/GoodsSearchField.vue'
import { callAs, mountInPage } from '../../../tests/support/mount'
import type { SearchChoices } from './search-options'
import SearchPopup from './SearchPopup.vue'

const { trader, manager } = await testService()

/**
 * Values count from 1, so 审批中 is '2'.
 */
const entries = (...labels: string[]) =>
  labels.map((dictLabel, at) => ({ dictLabel, dictValue: String(at + 1) }) as DictEntry)

async function openSheet(
  props: Partial<InstanceType<typeof SearchPopup>['$props']> = {},
  actor: Parameters<typeof callAs>[0] = trader,
  filters: ListQuery = {},
) {
  callAs(actor)
  // Like a real list it keeps the filters it was given, which is what the sheet reads when it
  // opens again. `list` is declared below, but is not touched before the first search.
  const search = vi.fn(async (filters: ListQuery) => void (list.filters = filters))
  const list = shallowReactive({ filters, search, reloads: 1 })
  const page = await mountInPage(
    () => () =>
      h(
        SearchPopup,
        { list, placeholder: '单号', options: entries('待提交', '审批中'), ...props },
        { default: (choices: SearchChoices) => h(GoodsSearchField, { choices }) },
      ),
  )
  // The mount may still be loading components, and the tap needs them in place.
  await vi.dynamicImportSettled()
  await page.tap('筛选')
  return { ...page, search }
}

// The typed name is trimmed, and 全部 takes back the invoice status, so that field is not sent at
// all. The second tap on 搜索 must not search again.
test('a search sends what was chosen, and the sheet opens with it again', async () => {
  const group = {
    label: '请选择发票状态',
    field: 'invoiceStatus',
    dictionary: 'purchase_invoice_status',
  }
  const { screen, tap, search } = await openSheet({ groups: [group] })
  await screen.get('[type=search]').setValue(' 北辰 ')
  for (const text of ['李敏', '审批中', '未收回', '请选择品名规格材质', '螺纹钢']) await tap(text)
  await tap('全部', '[aria-label=请选择发票状态]')
  await tap('搜索')
  await tap('搜索')
  expect(search).toHaveBeenCalledExactlyOnceWith({
    searchName: '北辰',
    sysUserId: manager.call.user.id,
    status: '2',
    goodsCate: '螺纹钢',
    params: {},
  })

  expect(screen.get('.nav-bar [aria-pressed=true]').text()).toBe('筛选')
  await tap('筛选')
  await tap('全部', '[aria-label=请选择经办人]')
  for (const text of ['请选择品名规格材质', '清除', '搜索']) await tap(text)
  // Name and status were not touched this time, so they show that the sheet opened with the former
  // choices.
  expect(search).toHaveBeenLastCalledWith({ searchName: '北辰', status: '2', params: {} })
})

// `dateNames` changes both keys within `params`, and `textField` takes the place of `searchName`.
// The text is sent even when it is empty.
test.each([
  [{}, { searchName: '', params: { beginTime: '2024-03-01', endTime: '2024-03-09' } }],
  [
    { dateNames: 'timeBegin', textField: 'applyId' } as const,
    { applyId: '', params: { timeBegin: '2024-03-01', timeEnd: '2024-03-09' } },
  ],
])('with %o, dates given backwards go out in order', async (props, filters) => {
  const { screen, tap, search } = await openSheet(props)
  await screen.get('[aria-label=开始日期]').setValue('2024-03-09')
  await screen.get('[aria-label=结束日期]').setValue('2024-03-01')
  await tap('搜索')
  expect(search).toHaveBeenCalledExactlyOnceWith(filters)
})

// 审批中 is tapped first and must not get out by any way of closing. Just 关闭 with `resetOnClose`
// searches, and it keeps the name while status and dates go.
test.each([
  ['筛选', true, []],
  ['关闭', false, []],
  ['关闭', true, [[{ searchName: '北辰' }]]],
])('closing by %s with resetOnClose %s', async (button, resetOnClose, searches) => {
  const filters = { searchName: '北辰', status: '2', params: { beginTime: '2024-01-01' } }
  const { screen, tap, search } = await openSheet({ resetOnClose }, trader, filters)
  expect(screen.get('.top-sheet').isVisible()).toBe(true)
  await tap('审批中')
  await tap(button)
  expect(screen.get('.top-sheet').isVisible()).toBe(false)
  expect(search.mock.calls).toEqual(searches)
})

// 4 alone hides the handlers. A refused reply brings no such number, so they stay on offer.
test.each([
  [{ code: 200, data: 4 }, false],
  [{ code: 403 }, true],
])('the permission reply %o offers handlers: %s', async (reply, offered) => {
  const { screen } = await openSheet(
    {},
    {
      // One call is answered here and the rest go to the trader's service, so the other chips
      // still load.
      send: async (method, url) =>
        url.endsWith('userPermission') ? reply : trader.send(method, url),
    },
  )
  expect(screen.text().includes('请选择经办人')).toBe(offered)
})
