/** Where cookies are blocked, reading `localStorage` fails already. */
function findStorage() {
  try {
    return localStorage
  } catch {
    return undefined
  }
}

const stored = findStorage()
/** What the phone has no room for, or keeps nowhere, lasts until the app is closed. */
const unwritten = new Map<string, string>()

/** Kept across launches. A key that was never written reads as the empty text. */
export const getStorage = (key: string) => unwritten.get(key) ?? stored?.getItem(key) ?? ''

/** Answers whether the value is kept across launches. */
export function setStorage(key: string, value: string) {
  // A value that can't be replaced must not come back at the next launch.
  removeStorage(key)
  try {
    stored!.setItem(key, value)
    return true
  } catch {
    unwritten.set(key, value)
    return false
  }
}

export function removeStorage(key: string) {
  unwritten.delete(key)
  stored?.removeItem(key)
}
