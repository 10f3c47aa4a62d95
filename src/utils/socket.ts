import { getToken } from '@/kit/auth'
import { deployment } from '@/kit/deployment'
import { appEvents } from '@/kit/events'
import { openLink, type Link } from '@/kit/socket'
import { useUserStore } from '@/store/modules/user'

const HEARTBEAT_MS = 15_000
const RETRY_MS = 3_000
/** After so many, it tries once a minute. */
const RETRIES = 5
const PATIENT_RETRY_MS = 60_000

let link: Link | undefined
let heartbeat: ReturnType<typeof setInterval> | undefined
let retry: ReturnType<typeof setTimeout> | undefined
/** Until a link is open again. */
let isLost = false

/** Another window may have replaced the login since the link was opened. */
const isOfPresentLogin = () => link?.token === getToken()

/** Whether messages for the user arrive. */
export const socketIsOpen = () => !!link?.isOpen()

/** Whether what the user sends counts for the present login, too. */
export const socketTakes = () => socketIsOpen() && isOfPresentLogin()

/** Sends a record as one frame. False where no link takes it: the record has reached nobody. */
export function socketSend(record: object): boolean {
  if (!socketTakes()) return false
  link!.send(JSON.stringify(record))
  return true
}

export function closeSocket() {
  clearInterval(heartbeat)
  clearTimeout(retry)
  link?.close()
  link = undefined
}

function connect(retriesLeft: number) {
  closeSocket()
  const { userid } = useUserStore()
  const token = getToken()
  if (!userid || !token) return

  // Our server takes the link before a service behind it can refuse, so opening proves nothing:
  // the attempts are counted anew once a link has lasted until its first beat.
  function beat() {
    retriesLeft = RETRIES
    link!.send(JSON.stringify({ text: 'ping' }))
  }

  link = openLink(`/websocket/websocket/message/${deployment.appCode}/${userid}`, token, {
    opened() {
      heartbeat = setInterval(beat, HEARTBEAT_MS)
      appEvents.emit('socketOpened')
      if (isLost) appEvents.emit('reconnected')
      isLost = false
    },
    received: (text) => appEvents.emit('onMsg', text),
    lost() {
      closeSocket()
      isLost = true
      const next = () => connect(Math.max(0, retriesLeft - 1))
      retry = setTimeout(next, retriesLeft ? RETRY_MS : PATIENT_RETRY_MS)
    },
  })
}

/** Opens the logged-in user's message link, in place of any earlier one. */
export const connectSocketInit = () => connect(RETRIES - 1)

/** Dials at once, unless a link is open or being opened. */
export const wakeSocket = () => link || connectSocketInit()

/** The same for whoever has something to send. */
export const wakeSocketToSend = () => isOfPresentLogin() || connectSocketInit()

/** The same for a lost link alone, which could otherwise wait for a minute. */
export const redialSocket = () => isLost && wakeSocket()
