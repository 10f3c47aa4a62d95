/*
 * Mounts two stored rows with a real `FormField` each, changes the second and deletes the first,
 * to see whether `useUnsaved` still reports the change.
 */
import { expect, test, vi } from 'vitest'
import { h, nextTick, reactive } from 'vue'
import FormField from '@/components/form/FormField.vue'
import { confirm } from '@/kit/feedback'
import { usePage } from '@/kit/page'
import type { Page } from '@/kit/stack'
import { mountInPage } from '../../tests/support/mount'
import { rowKey, useFormRows } from './useFormRows'
import { useUnsaved, type Unsaved } from './useUnsaved'

vi.mock('@/kit/feedback')
vi.mock('@/kit/navigation')

test('what was typed into a row is still to be saved while a stored row above it is deleted, and after', async () => {
  const rows = reactive([
    { id: 1, name: '甲' },
    { id: 2, name: '乙' },
  ])
  const deleteStored = async () => ({ code: 200, msg: '', data: null })
  let form!: ReturnType<typeof useFormRows<(typeof rows)[number]>>
  let unsaved!: Unsaved
  let page!: Page
  const { screen } = await mountInPage(() => {
    form = useFormRows(() => rows, { deleteStored })
    unsaved = useUnsaved()
    page = usePage().page
    return () => rows.map((row) => h(FormField, { key: rowKey(row), modelValue: row.name }))
  })

  const last = screen.findAll('input')[1]
  await last.trigger('focusin')
  rows[1].name = '丙'
  await nextTick()
  const deletion = form.remove(rows[0])
  // The removal is not awaited yet, so this goes back while the deletion is under way. The rows
  // were given no `question`, which leaves going back as the source of the one `confirm` call.
  page.backHandlers.forEach((goBack) => goBack())
  expect(confirm).toHaveBeenCalledOnce()
  await deletion
  expect(unsaved.wouldLose()).toBe(true)
})
