/*
 * The `open` flag drives a Vant picture viewer: turning it false closes the viewer, and the
 * viewer's own closing turns it false, so both ways end in one state.
 */
import { showImagePreview } from 'vant'
import 'vant/es/image-preview/style'
import { onScopeDispose, ref, watch } from 'vue'
import { mouseAsFinger } from './mouse'
import { useCloseOnBack } from './page'

/** Pictures over the whole screen, to swipe through and zoom. Going back closes them first. */
export function useImagePreview() {
  const open = ref(false)
  let preview: ReturnType<typeof showImagePreview>
  useCloseOnBack(open)
  watch(open, (isOpen, _, onClosed) => {
    if (!isOpen) return preview?.toggle(false)
    const closed = new AbortController()
    onClosed(() => closed.abort())
    mouseAsFinger(closed.signal)
  })
  // The watcher stops with the scope and would no longer see `open` change, so the viewer is
  // closed directly.
  onScopeDispose(() => open.value && preview?.toggle(false))

  return (images: string[], startPosition = 0) => {
    open.value = true
    preview = showImagePreview({
      images,
      startPosition,
      closeable: true,
      closeIcon: 'cross',
      closeOnPopstate: false,
      onClose: () => (open.value = false),
    })
  }
}
