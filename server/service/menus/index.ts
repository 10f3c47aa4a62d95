import type { Menu, MenuMap } from '@common/menu'
import type { Area } from '../core/area'
import { loggedIn, open } from '../core/route'
import { menuPicture, SHORTCUTS, VISITOR_SHORTCUTS, WORKBENCH, type Entry } from './entries'

const menusIn = (parentId: number, entries: Entry[]): Menu[] =>
  entries.map(([menuName, icon, page], index) => ({
    menuId: parentId * 100 + index,
    parentId,
    menuName,
    appImage: menuPicture(icon),
    appPath: `/pages/${page}`,
    children: [],
  }))

const flatList = Object.entries(WORKBENCH).flatMap(([menuName, entries], index): Menu[] => {
  const menuId = index + 1
  const group = { menuId, parentId: 0, menuName, appImage: '', appPath: '', children: [] }
  return [group, ...menusIn(menuId, entries)]
})

const mapOf = (pages: Entry[][]): MenuMap =>
  Object.fromEntries(pages.map((entries, index) => [index + 1, menusIn(index + 1, entries)]))

export const menusArea: Area = {
  name: 'menus',
  routes: [
    loggedIn.get('/system/menu/getAppUserMenuList', () => flatList),
    loggedIn.get('/system/menu/getAppUserMenuMap', () => mapOf(SHORTCUTS)),
    open.get('/system/menu/getAppUserMenuMapAll', () => mapOf(VISITOR_SHORTCUTS)),
  ],
}
