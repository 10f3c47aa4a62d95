/** The field in which an input method has not finished: fields report their text only after that. */
let field: EventTarget | undefined

/** What stands in the field counts for the button that is tapped, even if the field keeps the focus. */
function finish({ target }: Event) {
  if (target === field) return
  field?.dispatchEvent(new CompositionEvent('compositionend', { bubbles: true }))
}

export function listenToInputMethods() {
  document.addEventListener('compositionstart', ({ target }) => (field = target!), true)
  document.addEventListener('compositionend', () => (field = undefined), true)
  document.addEventListener('click', finish, true)
}
