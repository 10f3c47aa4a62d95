/*
 * Clicks two rows of a `PickerSheet` in quick succession, with `open` following its updates, and
 * expects one pick.
 */
import { expect, test, vi } from 'vitest'
import { h, ref } from 'vue'
import { mountInPage } from '../../../tests/support/mount'
import PickerSheet from './PickerSheet.vue'

test('a second tap, on the row that has slid under the finger, picks nothing', async () => {
  const open = ref(true)
  const onPick = vi.fn()
  const { screen } = await mountInPage(
    () => () =>
      h(PickerSheet, {
        title: '产地',
        from: ['北辰', '澜江'],
        label: String,
        onPick,
        modelValue: open.value,
        'onUpdate:modelValue': (value: boolean) => (open.value = value),
      }),
  )

  // Both rows are looked up beforehand, so the second click still reaches its element after the
  // first has asked the sheet to close.
  const [above, wanted] = screen.findAll('.sheet-row')
  await wanted.trigger('click')
  await above.trigger('click')
  expect(onPick).toHaveBeenCalledExactlyOnceWith('澜江')
})
