/** Kept across launches. A key that was never written reads as the empty text. */
export const getStorage = (key: string) => localStorage.getItem(key) ?? ''
export const setStorage = (key: string, value: string) => localStorage.setItem(key, value)
export const removeStorage = (key: string) => localStorage.removeItem(key)
