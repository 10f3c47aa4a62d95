/*
 * Decides how a tapped message is shown: an address that cannot be opened ends in a toast,
 * pictures go to the preview, videos and PDFs to their own pages, and what is left is downloaded.
 */
import type { Ref } from 'vue'
import type { Msg } from '@common/conversation'
import { toast } from '@/kit/feedback'
import { downloadFile } from '@/kit/files'
import { useImagePreview } from '@/kit/media'
import { navigateTo } from '@/kit/navigation'
import { fileKind, isOpenable } from '@/utils/files'
import type { Line } from './outbox'

/** Opens what a message carries; a picture opens among all the pictures of the chat. */
export function useOpenAttachment(lines: Readonly<Ref<Line[]>>) {
  const preview = useImagePreview()

  function showPicture(tapped: Msg) {
    // Whole messages are filtered, not their addresses, so that indexOf compares by identity: of
    // two pictures with the same address, the tapped one opens.
    const pictures = lines.value
      .map((line) => line.message)
      .filter(({ type, content }) => type === 'image' && isOpenable(content ?? ''))
    preview(
      pictures.map(({ content }) => content!),
      pictures.indexOf(tapped),
    )
  }

  return async (message: Msg) => {
    const url = message.content ?? ''
    if (!isOpenable(url)) return toast('无法打开该地址')
    if (message.type === 'image') return showPicture(message)
    if (message.type === 'video') return navigateTo('/pages/video/video', { videoUrl: url })
    if (fileKind(url) === 'pdf') return navigateTo('/pages/pdfshow/pdfshow', { pdf: url })
    await downloadFile(url, url.split('/').at(-1)!)
  }
}
