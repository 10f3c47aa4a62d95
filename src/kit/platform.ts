const { userAgent, maxTouchPoints } = navigator

/** An iPad calls itself a Mac, and no Mac has a touch screen. */
export const isIOS =
  /iPhone|iPad|iPod/.test(userAgent) || (/Macintosh/.test(userAgent) && maxTouchPoints > 1)
export const isAndroid = /Android/.test(userAgent)

const isAndroidWebView = /; wv\)/.test(userAgent)
/** These leave out "Safari/", as does the installed app, which does keep files. */
const isIOSWebView =
  isIOS && !/Safari\//.test(userAgent) && !matchMedia('(display-mode: standalone)').matches

/** In a browser within another app, which ignores downloads and doesn't say so. */
export const ignoresDownloads = isAndroidWebView || isIOSWebView
