import DOMPurify from 'dompurify'
import { isOpenable } from './files'

DOMPurify.addHook('afterSanitizeAttributes', (element) => {
  const href = element.getAttribute('href')
  if (href === null) return
  if (!isOpenable(href)) return element.removeAttribute('href')
  // Opened in the app's own window, a link would unload the app and all that was typed.
  element.setAttribute('target', '_blank')
  element.setAttribute('rel', 'noopener noreferrer')
})

/** Keeps the formatting and drops whatever runs, asks for input or restyles the app. */
export const cleanHtml = (html: string) =>
  DOMPurify.sanitize(html, {
    USE_PROFILES: { html: true },
    FORBID_TAGS: ['style', 'form', 'input', 'textarea', 'select', 'button', 'dialog'],
    FORBID_ATTR: ['class', 'id', 'popover'],
  })
