/*
 * Drives the goods sheet as a user would, mounted in a page over the test service. The three menus
 * are set one after another until nothing matches, then one is changed so that a single row is
 * left to tap.
 */
import { expect, test, vi } from 'vitest'
import { h, ref } from 'vue'
import { testService } from '../../../server/service/testing'
import { callAs, mountInPage } from '../../../tests/support/mount'
import GoodsPick from './GoodsPick.vue'

const { trader } = await testService()

test('the menus narrow the items together, and a tap answers one, once', async () => {
  callAs(trader)
  // Holds what `v-model` would: the sheet's own request to close lands here and is checked at the
  // end.
  const open = ref(true)
  const onGoodsPicked = vi.fn()
  const { screen, tap } = await mountInPage(
    () => () =>
      h(GoodsPick, {
        modelValue: open.value,
        'onUpdate:modelValue': (value) => (open.value = value),
        onGoodsPicked,
      }),
  )
  await vi.waitFor(() => expect(screen.findAll('.sheet-row')).toHaveLength(20))

  for (const [menu, entry] of [
    ['品名', '盘螺'],
    ['材质', 'HRB500E'],
    ['规格', 'Φ32'],
  ]) {
    await tap(menu, 'nav')
    await tap(entry, '.menu')
  }
  expect(screen.text()).toContain('暂无数据，请重新筛选~')

  // The first menu now goes by its chosen entry, so it is found as "盘螺" and no longer as "品名".
  await tap('盘螺', 'nav')
  await tap('螺纹钢', '.menu')
  const rows = screen.findAll('.sheet-row')
  expect(rows).toHaveLength(1)
  await rows[0].trigger('click')
  // The second tap on the same row must not answer again.
  await rows[0].trigger('click')

  expect(open.value).toBe(false)
  expect(onGoodsPicked).toHaveBeenCalledExactlyOnceWith(
    expect.objectContaining({ goodsCate: '螺纹钢', goodsMaterial: 'HRB500E', goodsSpec: 'Φ32' }),
  )
})
