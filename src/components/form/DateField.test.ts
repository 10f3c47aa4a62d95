/*
 * Feeds `DateField` the dates an input reports while a year is typed, with updates wired back into
 * its prop. The stored date must hold until blur.
 */
import { mount } from '@vue/test-utils'
import { expect, test } from 'vitest'
import DateField from './DateField.vue'

test.each([
  ['typed', ['0002-12-29', '0020-12-29', '0202-12-29', '2027-12-29'], '2027-12-29'],
  ['typed in part', ['0002-12-29', '0020-12-29'], '2026-12-29'],
  ['cleared', [''], ''],
])('a date whose year is %s counts once the field is left', async (_, reports, stored) => {
  const field = mount(DateField, {
    props: {
      label: '付款日期',
      modelValue: '2026-12-29',
      'onUpdate:modelValue': (modelValue) => field.setProps({ modelValue }),
    },
  })
  const input = field.get('input')
  await input.trigger('keydown')
  for (const report of reports) await input.setValue(report)
  expect(field.props('modelValue')).toBe('2026-12-29')
  await input.trigger('blur')
  // The input is compared as well: a year left at 0020 has to give way to the stored date on
  // screen too.
  expect([field.props('modelValue'), input.element.value]).toEqual([stored, stored])
})
