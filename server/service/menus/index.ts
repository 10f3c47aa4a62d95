/*
 * Turns the entry tables into the menu shapes that the routes reply with. The workbench list and
 * the office forms are built once at load, the two shortcut maps on each request. Only the
 * workbench list is adapted to the user.
 */
import type { ApplicationMenu, Menu, MenuMap } from '@common/menu'
import type { Area } from '../core/area'
import { loggedIn, open } from '../core/route'
import {
  APPLICATIONS,
  menuPicture,
  SHORTCUTS,
  VISITOR_SHORTCUTS,
  WORKBENCH,
  type Entry,
} from './entries'

/**
 * Entry 2 of group 3 gets id 302. Ids stay distinct within a reply while a group has at most 100
 * entries; different replies may reuse them.
 */
const menusIn = (parentId: number, entries: Entry[]): Menu[] =>
  entries.map(([menuName, icon, page], index) => ({
    menuId: parentId * 100 + index,
    parentId,
    menuName,
    appImage: menuPicture(icon),
    appPath: `/pages/${page}`,
    children: [],
  }))

/**
 * Each group precedes its entries, which point to it by `parentId`; `children` stays empty. The
 * list is shared by all requests, so `forUser` copies an entry to change it.
 */
const flatList = Object.entries(WORKBENCH).flatMap(([menuName, entries], index): Menu[] => {
  const menuId = index + 1
  const group = { menuId, parentId: 0, menuName, appImage: '', appPath: '', children: [] }
  return [group, ...menusIn(menuId, entries)]
})

/** The list of ratings shows those of the user whom its address names. */
const forUser = (menu: Menu, userId: number) =>
  menu.appPath.endsWith('/evaluate-list')
    ? { ...menu, appPath: `${menu.appPath}?id=${userId}` }
    : menu

const applicationMenus = Object.entries(APPLICATIONS).map(
  ([menuName, entries], index): ApplicationMenu => ({
    menuId: index + 1,
    menuName,
    sysMenu: menusIn(index + 1, entries),
  }),
)

/**
 * Pages are keyed from 1, not 0.
 */
const mapOf = (pages: Entry[][]): MenuMap =>
  Object.fromEntries(pages.map((entries, index) => [index + 1, menusIn(index + 1, entries)]))

/** The menus of the home page and the workbench. Their entries stand in `entries.ts`. */
export const menusArea: Area = {
  name: 'menus',
  routes: [
    loggedIn.get('/system/menu/getAppUserMenuList', ({ user }) =>
      flatList.map((menu) => forUser(menu, user.id)),
    ),
    loggedIn.get('/system/menu/getAppUserMenuMap', () => mapOf(SHORTCUTS)),
    loggedIn.get('/system/menu/listMenu', () => applicationMenus),
    open.get('/system/menu/getAppUserMenuMapAll', () => mapOf(VISITOR_SHORTCUTS)),
  ],
}
