export const reachesServer = () =>
  fetch('/', { method: 'HEAD', cache: 'no-store' }).then(
    ({ status }) => status < 500,
    () => false,
  )

/** A device without any network can still reach a server that runs on it. */
export const isOnline = async () => navigator.onLine || reachesServer()

export const onNetworkBack = (handler: () => unknown) =>
  window.addEventListener('online', () => handler())
