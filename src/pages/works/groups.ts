import type { Menu } from '@common/menu'

/** The groups of a flat menu list with their direct entries. Ids come as numbers or as text. */
export function groupMenus(menus: Menu[]): Menu[] {
  const within = (id: Menu['menuId']) => menus.filter((menu) => `${menu.parentId}` === `${id}`)
  return within(0).map((group) => ({
    ...group,
    children: [...group.children, ...within(group.menuId)],
  }))
}
