// Numbers that name something, as people type and paste them: with gaps, with the full-width digits
// of Chinese keyboards, and with unseen marks that phones copy along.

export const halfWidth = (text: string) => text.normalize('NFKC').replace(/\p{Cf}/gu, '')

/** A code of letters and digits. */
export const withoutGaps = (text: string) => halfWidth(text).replace(/\s/g, '')

/** The number of an account or an invoice. */
export const onlyDigits = (text: string) => halfWidth(text).replace(/\D/g, '')

/** That of an identity card, which may end in X. */
export const idNumber = (text: string) =>
  halfWidth(text)
    .toUpperCase()
    .replace(/[^\dX]/g, '')

/**
 * A mobile number without gaps, hyphens, stray letters and country code, so that its owner is known
 * by it. Any other text stays, as an extension or a second number would else run into the first.
 */
export function telephone(text: string) {
  const typed = halfWidth(text)
  const mobile = /^(?:(?:\+|00)?86)?(1\d{10})$/.exec(typed.replace(/[\s\p{Pd}()a-z]/giu, ''))
  return mobile?.[1] ?? typed
}
