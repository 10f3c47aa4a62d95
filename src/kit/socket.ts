import { NETWORK_TIMEOUT } from './cloud'

interface LinkHandlers {
  opened(): void
  received(text: string): void
  /** The link could not be opened or has ended. Not called after our own `close`. */
  lost(): void
}

/** A subprotocol may not hold "/", "=" or brackets, and a real service's token may. */
const asSubprotocol = (token: string) =>
  encodeURIComponent(token).replaceAll('(', '%28').replaceAll(')', '%29')

/** A WebSocket to our own server. The token goes as subprotocol, since addresses get logged. */
export function openLink(path: string, token: string, { opened, received, lost }: LinkHandlers) {
  const socket = new WebSocket(location.origin.replace('http', 'ws') + path, asSubprotocol(token))
  const isOpen = () => socket.readyState === WebSocket.OPEN
  setTimeout(() => isOpen() || socket.close(), NETWORK_TIMEOUT)
  socket.onopen = opened
  socket.onmessage = ({ data }) => received(data)
  socket.onclose = lost

  return {
    /** The login under which the other side takes what is sent. */
    token,
    isOpen,
    send: (text: string) => socket.send(text),
    close() {
      socket.onclose = null
      socket.close()
    },
  }
}

export type Link = ReturnType<typeof openLink>
