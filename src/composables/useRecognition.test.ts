import { flushPromises } from '@vue/test-utils'
import { expect, test } from 'vitest'
import { reactive } from 'vue'
import type { ApiResult } from '@common/protocol'
import { useRecognition } from './useRecognition'

test('only the reply for the pictures now shown fills the form', async () => {
  const pictures = reactive({ front: '', back: '' })
  const answers: (() => void)[] = []
  const filled: string[] = []
  useRecognition(
    () => ({ ...pictures }),
    ({ back }) =>
      new Promise<ApiResult<string>>((resolve) =>
        answers.push(() => resolve({ code: 200, msg: '', data: back })),
      ),
    (paper) => filled.push(paper),
  )
  async function show(changes: Partial<typeof pictures>) {
    Object.assign(pictures, changes)
    await flushPromises()
  }
  async function answerNewestFirst() {
    for (const answer of answers.splice(0).reverse()) answer()
    await flushPromises()
  }

  await show({ front: 'front' })
  expect(answers).toEqual([])

  await show({ back: 'removed' })
  await show({ back: '' })
  await answerNewestFirst()
  await show({ back: 'replaced' })
  await show({ back: 'kept' })
  await answerNewestFirst()
  expect(filled).toEqual(['kept'])
})
