import { expect, test, vi } from 'vitest'
import { h, reactive } from 'vue'
import FormField from '@/components/form/FormField.vue'
import { mountInPage } from '../../tests/support/mount'
import { rowKey, useFormRows } from './useFormRows'
import { useUnsaved, type Unsaved } from './useUnsaved'

vi.mock('@/kit/feedback')
vi.mock('@/kit/navigation')

test('what was typed into a row is still to be saved once a stored row above it is deleted', async () => {
  const rows = reactive([
    { id: 1, name: '甲' },
    { id: 2, name: '乙' },
  ])
  const deleteStored = async () => ({ code: 200, msg: '', data: null })
  let form!: ReturnType<typeof useFormRows<(typeof rows)[number]>>
  let unsaved!: Unsaved
  const { screen } = await mountInPage(() => {
    form = useFormRows(() => rows, { deleteStored })
    unsaved = useUnsaved()
    return () => rows.map((row) => h(FormField, { key: rowKey(row), modelValue: row.name }))
  })

  const last = screen.findAll('input')[1]
  await last.trigger('focusin')
  rows[1].name = '丙'
  await form.remove(rows[0])
  expect(unsaved.wouldLose()).toBe(true)
})
