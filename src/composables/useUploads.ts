import { onScopeDispose, shallowReactive } from 'vue'
import { uploadFile } from '@/api/files'
import { confirm, isAsking, toast } from '@/kit/feedback'
import { UPLOAD_CUT_OFF } from '@/kit/files'
import { failureText } from '@/utils/async'
import { usePageUploads } from './usePageUploads'

interface Upload {
  key: number
  percent: number
  cancel(): void
}

interface Failure {
  file: File
  reason: string
  tryAgain(): unknown
}

/** Of all fields, since there is one question at a time. */
let failed: Failure[] = []

/** One notice names all the files that have failed, and offers another try to those cut off. */
async function tellFailures(title: string) {
  const told = failed
  const text = told.map(({ file, reason }) => `${file.name}\n${reason}`).join('\n')
  const cutOff = told.filter(({ reason }) => reason === UPLOAD_CUT_OFF)
  if (told.length === 1 && !cutOff.length) return toast(`${title}\n${text}`)
  const again = await confirm({
    title,
    text,
    confirmText: cutOff.length ? '重新上传' : '知道了',
    cancelText: cutOff.length ? '取消' : false,
    about: 'unsent',
  })
  // A later failure has taken the question's place, and names these files too.
  if (failed !== told) return
  failed = []
  if (again) for (const { tryAgain } of cutOff) tryAgain()
}

/**
 * Uploads that run side by side. Each one that succeeds hands its address to `onStored`; one that
 * fails leaves the others alone. `useSave` waits for all of them.
 */
export function useUploads(onStored: (url: string, file: File) => unknown, failure = '上传失败~') {
  const uploads = shallowReactive(new Set<Upload>())
  const ofPage = usePageUploads()
  let lastKey = 0

  async function upload(file: File) {
    const control = new AbortController()
    const { signal } = control
    const entry = shallowReactive({ key: ++lastKey, percent: 0, cancel })
    const end = () => [uploads, ofPage].forEach((running) => running.delete(entry))
    // One that still waits for its turn hears of it only then.
    function cancel() {
      control.abort()
      end()
    }
    const onProgress = (share: number) => (entry.percent = Math.floor(share * 100))

    // Those were told of before.
    if (!uploads.size && !isAsking()) failed = []
    for (const running of [uploads, ofPage]) running.add(entry)
    try {
      onStored(await uploadFile(file, { onProgress, signal }), file)
    } catch (reason) {
      if (signal.aborted) return
      failed = [...failed, { file, reason: failureText(reason), tryAgain: () => upload(file) }]
      tellFailures(failure)
    } finally {
      end()
    }
  }

  const cancelAll = () => uploads.forEach((entry) => entry.cancel())
  // With its field gone, a file would reach no record.
  onScopeDispose(cancelAll)

  return { uploads, upload, cancelAll }
}
