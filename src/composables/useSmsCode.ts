import { computed, onScopeDispose, reactive, ref } from 'vue'
import type { Check } from '@common/check'
import type { ApiResult } from '@common/protocol'
import { isMobile } from '@common/user'
import { toast } from '@/kit/feedback'
import { getStorage, setStorage } from '@/kit/storage'
import { useUserStore } from '@/store/modules/user'
import { until } from '@/utils/async'
import { useSave } from './useSave'

const PAUSE_SECONDS = 60
const LAST_SENDING = 'Dozor-SMS'

interface Options {
  send(): Promise<ApiResult>
  /**
   * What the code is good for. With that, the code last sent still counts on a page that was left or loaded
   * anew while the user waited for it.
   */
  purpose?: 'login' | 'register' | 'number'
  /** The number that the user typed, to be tested first. Without one, the code goes to the user's own. */
  phone?(): string
  /** When the pause before the next sending starts: at the tap, or once the service has sent. */
  pauseFrom?: 'tap' | 'sent'
  refused?: string
}

/** Asks for an SMS code, at most once a minute. `SmsCodeField` shows it. */
export function useSmsCode({ send, purpose, phone, pauseFrom = 'tap', refused }: Options) {
  let uuid = ''
  /** Absent before the first sending; below 0 once the pause is over. */
  const secondsLeft = ref<number>()
  const pausing = computed(() => (secondsLeft.value ?? -1) >= 0)
  let timer: ReturnType<typeof setInterval> | undefined

  const label = computed(() => {
    if (secondsLeft.value === undefined) return '发送验证码'
    if (secondsLeft.value === PAUSE_SECONDS) return '发送中...'
    return pausing.value ? `${secondsLeft.value}秒重发` : '重新发送'
  })

  function pause() {
    // Counted by the clock: timers stand still while the user is away reading the SMS.
    const start = Date.now()
    secondsLeft.value = PAUSE_SECONDS
    timer = setInterval(() => {
      secondsLeft.value = PAUSE_SECONDS - Math.round((Date.now() - start) / 1000)
      if (!pausing.value) clearInterval(timer)
    }, 1000)
  }

  function reset() {
    clearInterval(timer)
    secondsLeft.value = undefined
    uuid = ''
  }
  onScopeDispose(reset)

  /** A phone may be shared, and its next user has another number. */
  const sentFor = () => `${purpose} ${phone?.() ?? useUserStore().tel}`

  const { save, saving: asking } = useSave({
    checks: (): Check[] => (phone ? [[isMobile(phone()), '请正确填写手机号码']] : []),
    send() {
      if (pauseFrom === 'tap') pause()
      return send()
    },
    failure: '发送失败',
    refused,
    aside: true,
    after({ data }: ApiResult) {
      if (pauseFrom === 'sent') pause()
      uuid = (data as { uuid?: string } | undefined)?.uuid ?? ''
      if (purpose) setStorage(LAST_SENDING, `${sentFor()} ${uuid}`)
      toast('短信已发送，请注意查收')
    },
  })

  /** What goes with the code. The SMS may arrive before the reply that brings this. */
  async function uuidOfCode() {
    if (asking.value) await until(() => !asking.value)
    const [, lastUuid = ''] = getStorage(LAST_SENDING).split(`${sentFor()} `)
    return uuid || lastUuid
  }

  return reactive({ uuidOfCode, label, pausing, reset, ask: () => pausing.value || save() })
}

export type SmsCode = ReturnType<typeof useSmsCode>
