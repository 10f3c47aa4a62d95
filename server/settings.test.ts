import { expect, test } from 'vitest'
import { readSettings } from './settings'

test.each([
  ['PORT', 'eighty'],
  ['PORT', '99999'],
  ['MAX_UPLOAD_MB', '10MB'],
  ['SERVICE_URL', 'erp.example.com:8080'],
])('%s=%s is refused by its name', (name, value) => {
  expect(() => readSettings({ [name]: value })).toThrow(name)
})
