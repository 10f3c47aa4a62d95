/** A device without any network can still reach a server that runs on it. */
export async function isOnline() {
  if (navigator.onLine) return true
  return fetch('/', { method: 'HEAD', cache: 'no-store' }).then(
    () => true,
    () => false,
  )
}

export const onNetworkBack = (handler: () => unknown) =>
  window.addEventListener('online', () => handler())
