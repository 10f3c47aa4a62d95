import { showImagePreview } from 'vant'
import 'vant/es/image-preview/style'
import { onScopeDispose } from 'vue'
import { onBackPress } from './page'

/** Pictures over the whole screen, to swipe through and zoom. Going back closes them first. */
export function useImagePreview() {
  let preview: ReturnType<typeof showImagePreview>

  function close() {
    const wasOpen = !!preview
    preview?.toggle(false)
    preview = undefined
    return wasOpen
  }
  onBackPress(close)
  onScopeDispose(close)

  return (images: string[], startPosition = 0) => {
    preview = showImagePreview({
      images,
      startPosition,
      closeable: true,
      closeIcon: 'cross',
      closeOnPopstate: false,
      onClose: () => (preview = undefined),
    })
  }
}
