import { watch } from 'vue'
import { isOutOfReach } from '@/api/request'
import { getToken, PUSH, setPushStatus } from '@/kit/auth'
import { appEvents } from '@/kit/events'
import { confirm, dismissQuestion, isAsking, questionAsked } from '@/kit/feedback'
import { inForeground } from '@/kit/foreground'
import { isOnline, onNetworkBack } from '@/kit/network'
import { clearIconBadge } from '@/kit/runtime'
import { checkUpdate } from './APPUpdate'
import { wait } from './async'
import { installListeners, restoreLogin } from './listener'
import { socketIsOpen } from './socket'

const NO_NETWORK = {
  title: '网络不给力~',
  text: '无网络，请检查网络',
  confirmText: '是',
  cancelText: '不了',
  about: 'unsent',
} as const

let networkQuestion: unknown

async function checkNetwork() {
  while (!(await isOnline()) && !isAsking()) {
    const answer = confirm(NO_NETWORK)
    networkQuestion = questionAsked()
    if (!(await answer)) return
    await wait(200)
  }
}

function endNetworkQuestion() {
  if (questionAsked() === networkQuestion) dismissQuestion()
}

/** Catches up after a time out of reach. The user did not ask for it, so it fails silently. */
function resumeLogin() {
  if (getToken()) restoreLogin().catch(() => {})
}

function followForeground(shown: boolean) {
  setPushStatus(shown ? PUSH.foreground : PUSH.background)
  if (shown) checkNetwork()
  // It is out of date once the user is back, and would keep a tapped notification from opening.
  else endNetworkQuestion()
}

/** Runs once at launch, alongside the first page. */
export async function appInit() {
  installListeners()
  clearIconBadge()
  watch(inForeground, followForeground, { immediate: true })
  watch(inForeground, (shown) => shown && !socketIsOpen() && resumeLogin())
  onNetworkBack(() => {
    endNetworkQuestion()
    // A link that seems to have outlasted a change of network is as a rule dead.
    resumeLogin()
    // Who is logged in has that told by the resumed login.
    if (!getToken() && isOutOfReach()) appEvents.emit('reconnected')
  })

  if (getToken()) await restoreLogin()
  await checkUpdate()
}
