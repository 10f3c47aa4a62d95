import {
  closeDialog,
  closeNotify,
  closeToast,
  showDialog,
  showNotify,
  showToast,
  type ToastOptions,
} from 'vant'
import 'vant/es/dialog/style'
import 'vant/es/notify/style'
import 'vant/es/toast/style'
import { shallowRef } from 'vue'

/**
 * Vant calls its notices dialogs: a screen reader would not read those aloud by itself, and the Tab key
 * would stop at them.
 */
const readAs = (role: 'alert' | 'status') => ({ role, tabindex: -1 })

let maskShown = false
let ending: ReturnType<typeof setTimeout>
let shown = 0

/**
 * There is one toast at a time, and it takes the place of the loading mask. Answers a function that
 * takes it away, unless another has taken its place.
 */
function show({ duration = 2000, ...options }: ToastOptions) {
  maskShown = options.type === 'loading'
  // In the middle it would lie over the buttons of an open question.
  if (isAsking()) options.position = 'top'
  // Vant's own time would run on from the first showing of a text that is repeated.
  const role = readAs(maskShown ? 'status' : 'alert')
  showToast({ wordBreak: 'break-word', ...options, ...role, duration: 0 })
  clearTimeout(ending)
  if (duration) ending = setTimeout(closeToast, duration)
  const mine = ++shown
  return () => void (mine === shown && closeToast())
}

/** What pages have said in this turn, each in its own way. */
const said = new Set<string>()

/** The text of a reply counts as said, also where a page only takes note of it. */
export function noteSaid(message: string) {
  said.add(message)
  setTimeout(() => said.delete(message))
}

const SHORTEST_MS = 2000
const MS_A_CHARACTER = 150
const timeToRead = (message: string) => Math.max(SHORTEST_MS, message.length * MS_A_CHARACTER)

/** Text alone: for failures and hints. A long one stays until it can have been read. */
export function toast(message: string) {
  noteSaid(message)
  return show({ message, position: 'middle', duration: timeToRead(message) })
}

/** For the text of a refusal, which the page that gets the reply may say itself. */
export const toastUnlessSaid = (message: string) =>
  void setTimeout(() => {
    const isSaid = [...said].some((text) => text.includes(message))
    if (!isSaid) show({ message, position: 'bottom' })
  })

export const toastSuccess = (message: string) => show({ message, type: 'success', duration: 1500 })

/** A mask that takes no taps until `hideLoading` or the next toast. */
export const showLoading = (message = '加载中') =>
  show({ message, type: 'loading', duration: 0, forbidClick: true })

function hideLoading() {
  if (maskShown) closeToast()
  maskShown = false
}

/** Says the same, and leaves all taps to what is on screen. Answers a function that takes it away. */
export const sayLoading = () => show({ message: '加载中', type: 'loading', duration: 0 })

export async function withLoading<T>(work: Promise<T>, message?: string): Promise<T> {
  showLoading(message)
  return work.finally(hideLoading)
}

const bar = (type: 'danger' | 'warning' | 'success') => (message: string) => {
  noteSaid(message)
  showNotify({ type, message, duration: timeToRead(message), ...readAs('alert') })
}

/** The message bar at the top of the screen. */
export const messageBar = { error: bar('danger'), warning: bar('warning'), success: bar('success') }

/** An old failure would lie over the outcome of a new try. */
export function clearNotices() {
  closeToast()
  closeNotify()
}

interface Question {
  title?: string
  text?: string
  confirmText?: string
  /** false leaves the cancel button out. */
  cancelText?: string | false
  /** What is agreed to deletes something: the button that does so is red. */
  deletes?: boolean
  /** What may not reach the service. A later question about that takes the place of this one. */
  about?: 'unsent'
}

/** Vant gives a dialog's title where the id of an element belongs. */
export const dialogName = (name?: string) => ({ 'aria-label': name, 'aria-labelledby': undefined })

/** Settles the question on screen. Vant settles one only by its buttons. */
const answer = shallowRef<(agreed: boolean) => void>()

export const isAsking = () => !!answer.value
/** Stands for the question on screen. */
export const questionAsked = (): unknown => answer.value

/** Takes the question on screen as declined; true where there was one. */
export function dismissQuestion() {
  if (!answer.value) return false
  answer.value(false)
  closeDialog()
  return true
}

let last: Pick<Question, 'about'> & { answered?: Promise<boolean> } = {}

/**
 * Asks in a modal dialog; true when the user agrees. A question on screen is answered first: taking its
 * place would decline it.
 */
export async function confirm({ title, text, deletes, about, ...buttons }: Question) {
  const { confirmText = '确定', cancelText = '取消' } = buttons
  while (isAsking() && !(about && about === last.about)) await last.answered
  dismissQuestion()
  // A notice would lie over the buttons, and the mask would take the taps on them.
  closeToast()
  const answered = new Promise<boolean>((resolve) => {
    answer.value = (agreed) => {
      answer.value = undefined
      resolve(agreed)
    }
    showDialog({
      title,
      message: text,
      confirmButtonText: confirmText,
      className: deletes && 'deletes',
      showCancelButton: cancelText !== false,
      cancelButtonText: cancelText || undefined,
      closeOnPopstate: false,
      ...dialogName(title ?? text),
    }).then(
      () => answer.value?.(true),
      () => answer.value?.(false),
    )
  })
  last = { about, answered }
  return answered
}

/** Calls fail with a text for the user; anything else is a fault of ours. */
export function reportFailure(reason: unknown) {
  if (typeof reason === 'string') toast(reason)
  else console.error(reason)
}

export function reportUnhandledFailures() {
  window.addEventListener('unhandledrejection', (event) => {
    event.preventDefault()
    reportFailure(event.reason)
  })
}
