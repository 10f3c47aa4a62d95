import { defineAsyncComponent, watch, type Component, type Ref } from 'vue'
import { NETWORK_FAILURE } from './cloud'
import { sayLoading, toast } from './feedback'
import { codeIsKept } from './installation'
import { isOnline } from './network'

/** The bundler asks for a style sheet only once, so one that failed would be missing for good. */
const failedStyles = new Set<HTMLLinkElement>()
document.addEventListener(
  'error',
  ({ target }) => {
    if (target instanceof HTMLLinkElement && target.rel === 'stylesheet') failedStyles.add(target)
  },
  true,
)

function fetchAgain(failed: HTMLLinkElement) {
  failedStyles.delete(failed)
  const link = failed.cloneNode() as HTMLLinkElement
  return new Promise((onload, onerror) =>
    failed.replaceWith(Object.assign(link, { onload, onerror })),
  )
}

/** Fetches a part of the app. Fails with a text for the user, and can then be asked again. */
export async function loadCode<Part>(load: () => Promise<Part>): Promise<Part> {
  // Older browsers never try again for a script that has failed once.
  if (!(await isOnline()) && !(await codeIsKept())) throw NETWORK_FAILURE
  try {
    await Promise.all([...failedStyles].map(fetchAgain))
    return await load()
  } catch (error) {
    console.warn(error)
    throw NETWORK_FAILURE
  }
}

const SLOW_MS = 1000

/** Takes the sign away that something is on its way, since the user has turned to something else. */
export let stopWaiting = () => {}

function sayIfSlow(loading: Promise<unknown>) {
  stopWaiting()
  let hide: (() => void) | undefined
  const timer = setTimeout(() => (hide = sayLoading()), SLOW_MS)
  const stop = () => {
    clearTimeout(timer)
    hide?.()
  }
  stopWaiting = stop
  loading.then(stop, stop)
}

/** Settles once all has come that the user waits for. */
let awaited: Promise<unknown> = Promise.resolve()

/** For what was tapped: nothing is fetched ahead meanwhile, and the user is told if it takes long. */
export function loadFirst<Part>(load: () => Promise<Part>) {
  const loading = load()
  awaited = Promise.allSettled([awaited, loading])
  sayIfSlow(loading)
  return loading
}

/** A component fetched at its first opening. A failure closes it, so the next tap tries again. */
export const loadWhenOpened = <Part extends Component>(
  open: Ref<boolean>,
  load: () => Promise<{ default: Part }>,
) =>
  defineAsyncComponent({
    // The page around it goes on meanwhile.
    suspensible: false,
    loader: () => loadFirst(() => loadCode(load)),
    onError(_, retry) {
      toast(NETWORK_FAILURE)
      open.value = false
      watch(open, retry, { once: true })
    },
  })

/** Older phones have no word for idleness; a short pause lets a tap through as well. */
const idle = () =>
  new Promise((resolve) => (window.requestIdleCallback ?? setTimeout)(resolve as () => void))

/** Leaves some of the browser's six connections to the service's calls. */
const LANES = 3

/** Fetches parts ahead of their use, while the app has nothing else to do. */
export async function loadWhileIdle(parts: (() => Promise<unknown>)[]) {
  const left = [...parts]
  async function lane() {
    while (left.length) {
      const part = left.shift()!
      await idle()
      await awaited
      await part()
    }
  }
  // A failure ends its lane. Whoever needs a part asks again, and tells the user if that fails.
  await Promise.allSettled(Array.from({ length: LANES }, lane))
}
