import { onScopeDispose, shallowReactive } from 'vue'
import { uploadFile } from '@/api/files'
import { toast } from '@/kit/feedback'
import { failureText } from '@/utils/async'
import { usePageUploads } from './usePageUploads'

export interface Upload {
  key: number
  percent: number
  cancel(): void
}

/**
 * Uploads that run side by side. Each one that succeeds hands its address to `onStored`; one that
 * fails tells the user and leaves the others alone. `useSave` waits for all of them.
 */
export function useUploads(onStored: (url: string, file: File) => unknown, failure = '上传失败~') {
  const uploads = shallowReactive(new Set<Upload>())
  const ofPage = usePageUploads()
  let lastKey = 0

  async function upload(file: File) {
    const control = new AbortController()
    const { signal } = control
    const entry = shallowReactive({ key: ++lastKey, percent: 0, cancel: () => control.abort() })
    const onProgress = (share: number) => (entry.percent = Math.floor(share * 100))

    for (const running of [uploads, ofPage]) running.add(entry)
    try {
      onStored(await uploadFile(file, { onProgress, signal }), file)
    } catch (reason) {
      if (!signal.aborted) toast(`${failure}\n${file.name}\n${failureText(reason)}`)
    } finally {
      for (const running of [uploads, ofPage]) running.delete(entry)
    }
  }

  const cancelAll = () => uploads.forEach((entry) => entry.cancel())
  // With its field gone, a file would reach no record.
  onScopeDispose(cancelAll)

  return { uploads, upload, cancelAll }
}
