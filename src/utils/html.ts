import DOMPurify from 'dompurify'
import { isElementName } from '@/kit/elements'
import { isOpenable } from './files'

DOMPurify.addHook('afterSanitizeAttributes', (element) => {
  const href = element.getAttribute('href')
  if (href === null) return
  if (!isOpenable(href)) return element.removeAttribute('href')
  // Opened in the app's own window, a link would unload the app and all that was typed.
  element.setAttribute('target', '_blank')
  element.setAttribute('rel', 'noopener noreferrer')
})

/** A whole tag, or else a "<". Comments, and tags such as "<o:p>" of office programs, are whole too. */
const TAG_OR_SIGN =
  /<!--|<[!?][^<>]*>|<\/?([a-z][a-z\d]*)(:[a-z\d]+)?(\s+[\w:@"'/](?:"[^"<]*"|'[^'<]*'|[^"'<>])*|\s*\/?)>|</gi

/**
 * Remarks are typed as plain text, and shown as the HTML that some services make of them. A "<" that
 * belongs to no element, as in "到货量<PO数量", is a sign, and would swallow the text behind it.
 */
const withSigns = (html: string) =>
  html.replace(TAG_OR_SIGN, (found, name?: string, office?: string) =>
    found === '<' || (name && !office && !isElementName(name)) ? `&lt;${found.slice(1)}` : found,
  )

/** Keeps the formatting and drops whatever runs, asks for input or restyles the app. */
export const cleanHtml = (html: string) =>
  DOMPurify.sanitize(withSigns(html), {
    USE_PROFILES: { html: true },
    FORBID_TAGS: ['style', 'form', 'input', 'textarea', 'select', 'button', 'dialog'],
    FORBID_ATTR: ['class', 'id', 'popover'],
  })
