import { expect, onTestFinished, test, vi } from 'vitest'
import { readSettings } from './settings'

test.each([
  ['PORT', 'eighty'],
  ['PORT', '99999'],
  ['MAX_UPLOAD_MB', '10MB'],
  ['SERVICE_URL', 'erp.example.com:8080'],
])('%s=%s is refused by its name', (name, value) => {
  expect(() => readSettings({ [name]: value })).toThrow(name)
})

test.each([
  ['Asia/Shanghai', true],
  ['CST-8', true],
  ['UTC', true],
  ['Asia/Shangai', false],
  ['asia/shanghai', false],
])('the time zone %s is taken: %s', (TZ, isTaken) => {
  vi.stubEnv('TZ', TZ)
  onTestFinished(() => void vi.unstubAllEnvs())
  const read = () => readSettings({ TZ })
  if (isTaken) expect(read).not.toThrow()
  else expect(read).toThrow('TZ')
})
