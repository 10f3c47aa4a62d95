import { nextTick, onMounted, onScopeDispose, type Ref } from 'vue'
import { isIOS } from './platform'

/**
 * Keeps iOS from zooming in at each field that is typed into, and staying so. Fingers zoom past
 * this limit there; other systems would obey it.
 */
export function stopZoomAtFields() {
  const meta = document.querySelector<HTMLMetaElement>('meta[name=viewport]')
  if (isIOS && meta) meta.content += ', maximum-scale=1'
}

let zoom: number | undefined

/** How much larger than its styles say the browser draws all text, as those within messengers can. */
export function textZoom() {
  if (zoom) return zoom
  const probe = document.createElement('i')
  // What sizes are adjusted by where the styles allow it is another matter.
  const unadjusted = '-webkit-text-size-adjust: none; text-size-adjust: none'
  probe.style.cssText = `font-size: 100px; ${unadjusted}`
  document.body.append(probe)
  zoom = parseFloat(getComputedStyle(probe).fontSize) / 100
  probe.remove()
  return zoom
}

/**
 * Calls `handler` when the element comes into view, and `onLeft` when it is out of view. Answers a
 * function that looks again, for when the element may have stayed in view through a change of
 * content.
 */
export function onInView(
  element: Readonly<Ref<Element | null>>,
  handler: () => unknown,
  onLeft?: () => unknown,
) {
  const observer = new IntersectionObserver((entries) =>
    entries.at(-1)?.isIntersecting ? handler() : onLeft?.(),
  )
  function lookAgain() {
    observer.disconnect()
    if (element.value) observer.observe(element.value)
  }
  onMounted(lookAgain)
  onScopeDispose(() => observer.disconnect())
  return lookAgain
}

/** Whether the browser itself keeps what is on screen in its place while things come or go above it. */
export const holdsPlace = CSS.supports('overflow-anchor', 'auto')

const footOf = (element: Element) => element.getBoundingClientRect().bottom

/**
 * Puts what is on screen back where it is now, once the content has changed. It goes by the foot of the
 * first of `elements` there that stays; `later` answers the one that then shows the same.
 */
export async function holdStill(
  scroller: Element,
  elements: Element[],
  later = (at: number): Element | undefined => elements[at],
) {
  const edge = scroller.getBoundingClientRect().top
  const feet = elements.map(footOf)
  await nextTick()
  const held = feet.findIndex((foot, at) => foot > edge && later(at)?.isConnected)
  const moved = held < 0 ? 0 : footOf(later(held)!) - feet[held]
  // Setting the offset at all would stop a fling on iOS.
  if (Math.abs(moved) >= 1) scroller.scrollTop += moved
}

/** With less than this above the keyboard, there is no room for both a field and what is around it. */
const LEAST_FITTED_PX = 190

/**
 * Keeps a full-screen element within what the keyboard leaves of the screen, and the field that is
 * typed into in view. Android shrinks the whole page for its keyboard; iOS lays it over the page and
 * slides the page away under it, which alone shows the field where little is left.
 */
export function fitAboveKeyboard(element: HTMLElement) {
  const viewport = window.visualViewport
  if (!viewport) return
  const fit = () => {
    const { offsetTop, height, scale } = viewport
    const below = document.documentElement.clientHeight - offsetTop - height
    const fits = scale <= 1 && height >= LEAST_FITTED_PX
    element.style.insetBlock = fits ? `${offsetTop}px ${Math.max(below, 0)}px` : ''
  }
  const showField = () => {
    const field = element.querySelector(':is(input, textarea):focus')
    if (viewport.scale <= 1) field?.scrollIntoView({ block: 'nearest' })
  }
  const listening = new AbortController()
  const { signal } = listening
  for (const event of ['resize', 'scroll']) viewport.addEventListener(event, fit, { signal })
  viewport.addEventListener('resize', showField, { signal })
  onScopeDispose(() => {
    listening.abort()
    element.style.insetBlock = ''
  })
}
