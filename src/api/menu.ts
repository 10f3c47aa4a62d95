import type { Menu, MenuMap } from '@common/menu'
import type { Id } from '@common/protocol'
import { del, get, path, post, put } from './request'
import { withLists } from './with-lists'

export const getAppUserMenuList = () =>
  withLists(get<Menu[]>('/system/menu/getAppUserMenuList'), [{ children: [] }])
export const getAppUserMenuMap = () => get<MenuMap>('/system/menu/getAppUserMenuMap')
/** What visitors are offered. */
export const getAppUserMenuMapAll = () => get<MenuMap>('/system/menu/getAppUserMenuMapAll')

// The upkeep of menus and rights, for services that offer it.
export const listMenu = (query: object) => get('/system/menu/list', query)
export const getMenu = (id: Id) => get(path`/system/menu/${id}`)
export const addMenu = (menu: Partial<Menu>) => post('/system/menu', menu)
export const updateMenu = (menu: Partial<Menu>) => put('/system/menu', menu)
export const delMenu = (id: Id) => del(path`/system/menu/${id}`)
export const treeselect = () => get('/system/menu/treeselect')
export const listbyuser = () => get('/system/menu/listbyuser/system')
export const roleMenuTreeselect = (role: Id) => get(path`/system/menu/roleMenuTreeselect/${role}`)
export const subSystemMenuTreeselect = (system: Id) =>
  get(path`/system/menu/subSystemMenuTreeselect/${system}`)
export const defaultSubSystemMenuTreeselect = (system: Id) =>
  get(path`/system/menu/defaultSubSystemMenuTreeselect/${system}`)
export const subSystemCompanyMenuTreeselect = (system: Id, company: Id) =>
  get(path`/system/menu/subSystemCompanyMenuTreeselect/${system}/${company}`)
export const subSystemCompanyDeptMenuTreeselect = (system: Id, company: Id, dept: Id) =>
  get(path`/system/menu/subSystemCompanyDeptMenuTreeselect/${system}/${company}/${dept}`)
export const getMenuListBySubsystemCompany = (system: Id, company: Id) =>
  get(path`/system/menu/getMenuListBySubsystemCompany/${system}/${company}`)
