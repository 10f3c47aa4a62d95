/*
 * Checks which replies `useRecognition` lets into a form, and which fields they may overwrite.
 * Replies are held back and then given newest first, so that older ones come too late. Each reply
 * repeats the name of the back picture it was asked for, so a field shows which photo filled it.
 */
import { flushPromises } from '@vue/test-utils'
import { expect, test } from 'vitest'
import { reactive } from 'vue'
import type { ApiResult } from '@common/protocol'
import { useRecognition } from './useRecognition'

interface Texts {
  name: string | null
  number: string
}

/** A form with the two pictures of a paper, and the replies that are still to come for them. */
function startForm() {
  const pictures = reactive({ front: 'front', back: '' })
  const form = reactive<Texts>({ name: '', number: '' })
  const answers: ((read: Partial<Texts>) => void)[] = []
  useRecognition(
    () => ({ ...pictures }),
    ({ back }) =>
      new Promise<ApiResult<Texts>>((resolve) =>
        answers.push((read) =>
          resolve({ code: 200, msg: '', data: { name: back, number: back, ...read } }),
        ),
      ),
    () => form,
    (paper) => paper,
  )
  return {
    form,
    answers,
    async show(back: string) {
      pictures.back = back
      await flushPromises()
    },
    async answerNewestFirst(read: Partial<Texts> = {}) {
      // `splice(0)` empties the list, so a later count covers only the reads begun since.
      for (const answer of answers.splice(0).reverse()) answer(read)
      await flushPromises()
    },
  }
}

test('only the reply for the pictures now shown fills the form', async () => {
  const { form, answers, show, answerNewestFirst } = startForm()
  await show('removed')
  // With a picture missing nothing is sent, but this still counts as the newest reading and so
  // overtakes the one for "removed".
  await show('')
  await answerNewestFirst()
  expect(form.name).toBe('')

  await show('replaced')
  await show('kept')
  expect(answers).toHaveLength(2)
  await answerNewestFirst()
  expect(form.name).toBe('kept')
})

test('a better photo corrects what the first has filled in, but nothing that the user has typed', async () => {
  const { form, show, answerNewestFirst } = startForm()
  await show('blurred')
  form.name = 'typed'
  await answerNewestFirst({ name: null })
  expect(form).toEqual({ name: 'typed', number: 'blurred' })

  // `number` still equals what was filled in, "blurred", so it may be replaced. `name` differs
  // from what was filled in and stays.
  await show('sharp')
  await answerNewestFirst()
  expect(form).toEqual({ name: 'typed', number: 'sharp' })
})
