import { watch } from 'vue'
import type { ApiResult } from '@common/protocol'
import { toast } from '@/kit/feedback'
import { newestOnly } from '@/utils/async'
import { usePageUploads } from './usePageUploads'

/**
 * Has the service read a paper whenever one of its pictures changes and none is missing. What `textsOf`
 * finds in the reply fills the form, except where the user has typed something; a refusal, or a reply for
 * pictures since replaced, fills nothing. Until then the page can't be saved, as during an upload.
 */
export function useRecognition<
  Pictures extends Record<keyof Pictures, string>,
  Paper,
  Form extends object,
>(
  pictures: () => Pictures,
  read: (pictures: Pictures) => Promise<ApiResult<Paper>>,
  form: () => Form,
  textsOf: (paper: Paper) => Partial<Form>,
  onRefused = (reason: string): unknown => reason && toast(reason),
) {
  const readNewest = newestOnly(async (taken: Pictures) =>
    Object.values(taken).every(Boolean) ? read(taken) : undefined,
  )

  /** What earlier pictures have filled in; better ones correct it. */
  const filled: Partial<Form> = {}

  function fill(texts: Partial<Form>) {
    const fields = form()
    for (const name in texts) {
      const isTyped = fields[name] && fields[name] !== filled[name]
      if (!isTyped) fields[name] = filled[name] = texts[name]!
    }
  }

  const ofPage = usePageUploads()

  watch(pictures, async (taken) => {
    const reading = {}
    ofPage.add(reading)
    const reply = await readNewest(taken).finally(() => ofPage.delete(reading))
    if (reply?.code === 200) fill(textsOf(reply.data))
    else if (reply) onRefused(reply.msg)
  })
}
