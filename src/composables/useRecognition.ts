import { watch } from 'vue'
import type { ApiResult } from '@common/protocol'
import { toast } from '@/kit/feedback'
import { newestOnly } from '@/utils/async'
import { usePageUploads } from './usePageUploads'

/**
 * Has the service read a paper whenever one of its pictures changes and none is missing. What
 * was read goes to `fill`; a refusal, or a reply for pictures since replaced, fills nothing. Until
 * then the page can't be saved, as during an upload.
 */
export function useRecognition<Pictures extends Record<keyof Pictures, string>, Paper>(
  pictures: () => Pictures,
  read: (pictures: Pictures) => Promise<ApiResult<Paper>>,
  fill: (paper: Paper) => unknown,
  onRefused = (reason: string): unknown => reason && toast(reason),
) {
  const readNewest = newestOnly(async (taken: Pictures) =>
    Object.values(taken).every(Boolean) ? read(taken) : undefined,
  )

  const ofPage = usePageUploads()

  watch(pictures, async (taken) => {
    const reading = {}
    ofPage.add(reading)
    const reply = await readNewest(taken).finally(() => ofPage.delete(reading))
    if (reply?.code === 200) fill(reply.data)
    else if (reply) onRefused(reply.msg)
  })
}
