/** True when the browser has already slid the page itself, under a swipe from the screen's edge. */
let slidByBrowser = false
window.addEventListener('popstate', (event) => (slidByBrowser = !!event.hasUAVisualTransition))

/** Whether the change of page that is being made should slide. */
export function slidesWanted() {
  const unwanted =
    slidByBrowser || document.hidden || matchMedia('(prefers-reduced-motion: reduce)').matches
  slidByBrowser = false
  return !unwanted
}

/** Settles once what is in the document now has been painted. */
export const afterPaint = () =>
  new Promise((resolve) => requestAnimationFrame(() => setTimeout(resolve)))
