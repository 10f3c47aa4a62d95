/*
 * Checks which settings `readSettings` refuses, and that the message names the variable at fault.
 * Settings that a test leaves out of its object take their defaults.
 */
import { expect, onTestFinished, test, vi } from 'vitest'
import { readSettings } from './settings'

// `Number` turns "eighty" and "10MB" into NaN, which fails the checks, while 99999 is a number
// beyond the last port, 65535.
test.each([
  ['PORT', 'eighty'],
  ['PORT', '99999'],
  ['MAX_UPLOAD_MB', '10MB'],
  ['SERVICE_URL', 'erp.example.com:8080'],
  ['PUBLIC_URL', 'kestrine.example.com'],
  ['WEB_HOST', 'pages.example.com'],
  ['TRUSTED_PROXY', 'proxy.example.com'],
  ['DEMO_CODE', '1234567'],
])('%s=%s is refused by its name', (name, value) => {
  expect(() => readSettings({ [name]: value })).toThrow(name)
})

test('the addresses of proxies may have spaces between them', () => {
  const { trustedProxies } = readSettings({ TRUSTED_PROXY: '10.0.0.2, 10.1.0.0/16' })
  expect(trustedProxies).toEqual(['10.0.0.2', '10.1.0.0/16'])
})

test("a firm's own service needs to know where the uploads are", () => {
  const SERVICE_URL = 'https://erp.example.com'
  expect(() => readSettings({ SERVICE_URL })).toThrow('PUBLIC_URL')
  readSettings({ SERVICE_URL, PUBLIC_URL: 'https://kestrine.example.com' })
})

test.each([
  ['Asia/Shanghai', true],
  ['CST-8', true],
  ['UTC', true],
  ['Asia/Shangai', false],
  ['asia/shanghai', false],
])('the time zone %s is taken: %s', (TZ, isTaken) => {
  // `readSettings` judges a zone by the offsets of real dates, which follow the process and not
  // the object passed in, so both need the same `TZ`.
  vi.stubEnv('TZ', TZ)
  onTestFinished(() => void vi.unstubAllEnvs())
  const read = () => readSettings({ TZ })
  if (isTaken) expect(read).not.toThrow()
  else expect(read).toThrow('TZ')
})
