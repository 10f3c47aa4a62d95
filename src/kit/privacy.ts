/*
 * Keeps the answer to a consent dialog in storage, where a synchronous check reads it back.
 */
import { confirm } from './feedback'
import { getStorage, setStorage } from './storage'

const AGREED = 'Dozor-Privacy'

/**
 * False after a refusal and also before any answer.
 */
export const privacyAgreed = () => getStorage(AGREED) === '1'

/** Asks for the user's consent and remembers the answer. */
export async function askPrivacyConsent() {
  const agreed = await confirm({
    title: '用户协议和隐私政策',
    text: '拨打电话、保存图片等功能需要使用您的设备权限。请确认您已阅读并同意《用户协议》和《隐私政策》。',
    confirmText: '同意',
    cancelText: '暂不同意',
  })
  setStorage(AGREED, agreed ? '1' : '0')
  return agreed
}
