const { userAgent, maxTouchPoints } = navigator

/** An iPad calls itself a Mac, and no Mac has a touch screen. */
export const isIOS =
  /iPhone|iPad|iPod/.test(userAgent) || (/Macintosh/.test(userAgent) && maxTouchPoints > 1)
export const isAndroid = /Android/.test(userAgent)
