export const isOnline = () => navigator.onLine

export const onNetworkBack = (handler: () => unknown) =>
  window.addEventListener('online', () => handler())
