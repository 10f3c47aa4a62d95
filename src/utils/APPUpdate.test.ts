/*
 * Tests what the update check at launch does for different package addresses, phones and open
 * pages. Each test feeds one answer of the service to `checkUpdate` and then looks at which of
 * three ways out was taken: the upgrade page, opening outside or a restart.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { getAppVersion } from '@/api/appconfig'
import { navigateTo } from '@/kit/navigation'
import { openOutside, restartApp } from '@/kit/runtime'
import { stack, type Page } from '@/kit/stack'
import { checkUpdate } from './APPUpdate'

vi.mock('@/api/appconfig')
vi.mock('@/kit/navigation')
vi.mock('@/kit/runtime')
/**
 * Hoisted because mock factories run before the module's own code; a test changes the platform
 * through this object.
 */
const phone = vi.hoisted(() => ({ isAndroid: true }))
vi.mock('@/kit/platform', () => phone)

const ways = { navigateTo, openOutside, restartApp }
/**
 * Names are grouped by way, not sorted by time of call.
 */
const waysTaken = () =>
  Object.entries(ways).flatMap(([name, way]) => vi.mocked(way).mock.calls.map(() => name))

function launchWith(downloadUrl: string, forceUpdate = true) {
  const data = { forceUpdate, downloadUrl }
  vi.mocked(getAppVersion).mockResolvedValue({ code: 200, msg: '', data })
  return checkUpdate()
}

// This clears the calls but not the remembered package, so the tests use different package names.
beforeEach(() => void vi.clearAllMocks())

// An address with a query after `.apk` still counts as an Android package, but it is opened
// outside instead of on the upgrade page.
test.each([
  ['https://example.com/a.wgt', false, []],
  ['https://example.com/a.WGT', true, ['restartApp']],
  ['https://example.com/a.apk', true, ['navigateTo']],
  ['https://example.com/a.apk?v=2', true, ['openOutside']],
])('%s, forced: %s, leads to %j', async (url, forced, taken) => {
  await launchWith(url, forced)
  expect(waysTaken()).toEqual(taken)
})

test('an Android package keeps nobody else out', async () => {
  // Stays false for the tests below, which use resource packages that do not depend on it.
  phone.isAndroid = false
  for (const url of ['https://example.com/a.apk', 'https://example.com/a.apk?v=2']) {
    await launchWith(url)
  }
  expect(waysTaken()).toEqual([])
})

test('a forced update restarts no page that may hold typed input', async () => {
  stack.value = [{ isTab: false } as Page]
  await launchWith('late.wgt')
  expect(waysTaken()).toEqual([])

  // The same package can restart the app now, because the refused attempt was not remembered.
  stack.value = [{ isTab: true } as Page]
  await launchWith('late.wgt')
  expect(waysTaken()).toEqual(['restartApp'])
})

test('each resource package restarts the app once, however often it is demanded', async () => {
  // The second `2.wgt` matches the remembered package and is skipped; `3.wgt` differs, which makes
  // two restarts.
  for (const name of ['2.wgt', '2.wgt', '3.wgt']) await launchWith(name)
  expect(restartApp).toHaveBeenCalledTimes(2)
})

test('a phone that cannot keep what it has restarted for does not restart', async () => {
  // Without a stored note of the package, every launch would restart again.
  const full = vi.spyOn(localStorage, 'setItem').mockImplementation(() => {
    throw new DOMException('', 'QuotaExceededError')
  })
  await launchWith('4.wgt')
  // Restored before the check, so that a failing one does not leave storage broken.
  full.mockRestore()
  expect(waysTaken()).toEqual([])
})
