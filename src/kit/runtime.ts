import { version } from '../../package.json'
import { confirm } from './feedback'
import { leave } from './navigation'
import { isIOS } from './platform'

export const installedVersion = version

/** Starts the app anew, in the version that the server has now. */
export const restartApp = () => leave(() => location.reload())
export const restartAtHome = () => leave(() => location.replace('/'))

/** Any other kind of address, "javascript:" above all, could run as the app itself. */
const isWebAddress = (url: string) => /^https?:\/\//i.test(url)

export async function openOutside(url: string, { afterCall = false } = {}) {
  if (!isWebAddress(url)) return
  // Browsers open a window only in answer to a tap. After a call, Safari opens none even where it says
  // that it would.
  const untapped = (afterCall && isIOS) || navigator.userActivation?.isActive === false
  if (untapped && !(await confirm({ title: '即将打开外部链接', text: url }))) return
  window.open(url, '_blank', 'noopener')
}

/** Of several numbers the first. An extension, as in "021-58880000转8", is dialled after a pause. */
export function makePhoneCall(text: string) {
  const [first] = text.split(/[/、;；或]/)
  const number = first.replace(/转|分机/, ',').replace(/[^\d+,-]/g, '')
  leave(() => (location.href = `tel:${number}`))
}

export const clearIconBadge = () => void navigator.clearAppBadge?.().catch(() => {})
export const setIconBadge = (count: number) => void navigator.setAppBadge?.(count).catch(() => {})
