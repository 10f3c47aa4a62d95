/** A group of the workbench, or an entry in one. */
export interface Menu {
  menuId: number | string
  /** The group that holds the entry; 0 for a group. */
  parentId: number | string
  menuName: string
  appImage: string
  /** The route that the entry opens, with its query. */
  appPath: string
  children: Menu[]
}

/** The entries of the home page: one list for each page of its swiper. */
export type MenuMap = Record<string, Menu[]>

export type MenuEntry = Pick<Menu, 'menuId' | 'menuName' | 'appImage' | 'appPath'>

/** A group of the page on which an office form is chosen. */
export interface ApplicationMenu extends Pick<Menu, 'menuId' | 'menuName'> {
  sysMenu: MenuEntry[]
}
