import type { Component } from 'vue'

/** Filled by the app, which declares its page table here as `table`. */
// eslint-disable-next-line @typescript-eslint/no-empty-object-type
export interface AppPages {}

export type PageName = AppPages extends { table: infer Table } ? keyof Table & string : string

/** The full route of a page of the app; any other text fails to compile. */
export type Route = `/pages/${PageName}`

export interface BarButton {
  text: string
  /** Shown in place of the text, which then only names the button. */
  icon?: string
  strong?: boolean
}

export interface PageStyle {
  title: string
  /** White where absent. "own": the page draws it. "clear": opaque only once scrolled. */
  bar?: 'blue' | 'grey' | 'clear' | 'clear-white' | 'own' | 'none'
  button?: BarButton
  bounce?: boolean
}

export interface Tab {
  route: Route
  label: string
  icon: string
}

/** What the app tells the page runtime about itself. */
export interface PageTable {
  tabs: Tab[]
  /** Undefined for a route that is not a page. */
  styleOf(route: string): PageStyle | undefined
  load(route: string): Promise<Component>
  /** Asked before any page is opened; going back is never guarded. */
  mayOpen(route: string): boolean | Promise<boolean>
}
