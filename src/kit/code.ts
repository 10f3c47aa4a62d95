import { defineAsyncComponent, watch, type Component, type Ref } from 'vue'
import { NETWORK_FAILURE } from './cloud'
import { toast } from './feedback'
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

/** Fetches a part of the app. After a failure it can be asked for again. */
export async function loadCode<Part>(load: () => Promise<Part>): Promise<Part> {
  // Older browsers never try again for a script that has failed once.
  if (!(await isOnline())) throw new Error('No network')
  await Promise.all([...failedStyles].map(fetchAgain))
  return load()
}

/** A component fetched at its first opening. A failure closes it, so the next tap tries again. */
export const loadWhenOpened = <Part extends Component>(
  open: Ref<boolean>,
  load: () => Promise<{ default: Part }>,
) =>
  defineAsyncComponent({
    loader: () => loadCode(load),
    onError(_, retry) {
      toast(NETWORK_FAILURE)
      open.value = false
      watch(open, retry, { once: true })
    },
  })

/** Fetches a part as soon as a finger touches the screen: after the first screen, before the tap. */
export function loadAtFirstTouch(load: () => Promise<unknown>) {
  // Whoever needs the part asks again, and tells the user if it fails.
  document.addEventListener('pointerdown', () => loadCode(load).catch(() => {}), { once: true })
}
