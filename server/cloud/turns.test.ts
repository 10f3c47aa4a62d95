import { expect, test } from 'vitest'
import { takeTurns } from './turns'

test('others are answered between the calls of one login', async () => {
  const answered: string[] = []
  const dispatch = takeTurns(async ({ url }) => answered.push(url))
  const send = (login: string, url: string) =>
    dispatch({ url, header: { Authorization: `Bearer ${login}` } })

  const busy = ['/first', '/second', '/third'].map((url) => send('one', url))
  await busy[0]
  await Promise.all([...busy, send('other', '/others')])
  expect(answered).toEqual(['/first', '/others', '/second', '/third'])
})
