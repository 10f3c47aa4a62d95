import { confirm, toast } from './feedback'

/** Hands a text to the phone's share sheet; without one, copies it, or shows it to be copied. */
export async function shareText(text: string) {
  // Closing the sheet rejects too, and needs no word.
  if (navigator.share) return navigator.share({ text }).catch(() => {})
  try {
    await navigator.clipboard.writeText(text)
    toast('已复制，可粘贴发送')
  } catch {
    await confirm({ title: '请复制后发送', text, cancelText: false })
  }
}
