import { toast } from '@/kit/feedback'
import { useImagePreview } from '@/kit/media'
import { navigateTo } from '@/kit/navigation'
import { fileKind, isOpenable } from '@/utils/files'

/** Opens a file in its viewer; a picture opens among the other pictures of its set. */
export function useOpenFile() {
  const preview = useImagePreview()

  return (url: string, set = [url]) => {
    if (!isOpenable(url)) return toast('无法打开该地址')
    const kind = fileKind(url)
    if (kind === 'pdf') navigateTo('/pages/pdfshow/pdfshow', { pdf: url })
    if (kind === 'video') navigateTo('/pages/video/video', { videoUrl: url })
    if (kind === 'picture') {
      const pictures = set.filter((other) => fileKind(other) === 'picture' && isOpenable(other))
      preview(pictures, pictures.indexOf(url))
    }
  }
}
