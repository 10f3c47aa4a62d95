/** Where a configured entry is shown; the first two are on the older home page. */
export const SHOW_STYLE = { carousel: 1, grid: 2, personalCentre: 4, guide: 6 } as const

/** The `textStyle` of frequently asked questions. */
export const FAQ = 1

/** An entry that the service configures for one of the app's screens. */
export interface AppConfig {
  title: string
  image?: string
  /** A glyph, shown where there is no `image`. */
  icon?: string
  showStyle: number
  /** 1 page, 2 tab, 3 outside the app, 4 web page viewer, 5 nothing, 6 clear the cache. */
  openStyle: number
  openPath: string
  /** The count on its badge. */
  num?: number
  /** The sort key. */
  paixu?: number
}

export interface Notice {
  title: string
  /** The page that a tap opens. */
  path: string
}

export interface AppArticle {
  title: string
  /** HTML. */
  content: string
}

/** A question of the help page and its answer. */
export interface AppText {
  id: number
  title: string
  content: string
  /** The page that tells more, with its query. */
  openPath?: string
}

export interface ShareInfo {
  /** What the QR code says. */
  shareUrl: string
  /** The addresses of the posters. */
  imageList: string[]
}

export interface InstalledVersion {
  /** Without its dots: "182". */
  version: string
  /** As it is shown: "1.8.2". */
  versionStr: string
}

export interface AppVersion {
  forceUpdate: boolean
  downloadUrl: string
}

export interface PushRegistration {
  cid: string
  userId: number | null
  source: '3'
}
