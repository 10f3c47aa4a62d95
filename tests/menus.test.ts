/*
 * Gathers the menu replies and the configured rows, and compares their routes with the app's page
 * table and their pictures with the public folder. Both checks expect an empty list, so a failure
 * names the entries at fault.
 */
import { existsSync } from 'node:fs'
import { expect, test } from 'vitest'
import type { Menu } from '@common/menu'
import { pages } from '@/pages'
import { NOTICES, PERSONAL_CENTRE_ROWS, START_ENTRIES } from '@server/service/appconfig/content'
import { testService } from '@server/service/testing'

const { trader } = await testService()

test('every menu entry, notice and configured row has its page and its picture', async () => {
  const replies = await Promise.all(
    ['List', 'Map', 'MapAll'].map((kind) => trader.get(`/system/menu/getAppUserMenu${kind}`)),
  )
  const entries = replies
    .flatMap((reply) => Object.values<Menu | Menu[]>(reply).flat())
    .filter((menu) => menu.parentId !== 0)

  const configured = [...PERSONAL_CENTRE_ROWS, ...START_ENTRIES]
  const routes = [
    ...entries.map((entry) => entry.appPath),
    ...NOTICES.map((notice) => notice.path),
    ...configured.flatMap((row) => row.openPath || []),
  ]
  // /pages/works/works?a=1 is looked up as works/works.
  expect(routes.filter((route) => !pages[route.replace(/^\/pages\/|\?.*/g, '')])).toEqual([])

  const pictures = [
    ...entries.map((entry) => entry.appImage),
    ...configured.map((row) => row.image),
  ]
  expect(pictures.filter((picture) => !existsSync(`public${picture}`))).toEqual([])
})
