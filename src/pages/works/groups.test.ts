/*
 * Checks the grouping of a flat menu list, with parent ids given both as text and as numbers.
 */
import { expect, test } from 'vitest'
import type { Menu } from '@common/menu'
import { groupMenus } from './groups'

const menu = (menuId: Menu['menuId'], parentId: Menu['parentId']): Menu => ({
  menuId,
  parentId,
  menuName: '',
  appImage: '',
  appPath: '',
  children: [],
})

test('groups hold their direct entries in order, whether ids are numbers or text', () => {
  // 111 lies two levels below group 1, so it must not appear. 12 comes before 11 because list
  // order counts, not the id.
  const menus = [menu(12, '1'), menu(2, '0'), menu(1, 0), menu(11, 1), menu(111, 11)]
  const ids = groupMenus(menus).map((group) => [
    group.menuId,
    group.children.map((entry) => entry.menuId),
  ])
  expect(ids).toEqual([
    [2, []],
    [1, [12, 11]],
  ])
})
