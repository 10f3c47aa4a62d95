import type { FastifyInstance } from 'fastify'
import type { Dispatch } from '../service/core/call'
import type { Settings } from '../settings'
import { askCaller } from './backend'

/** In characters. No call that the app makes without a login is as long. */
const MOST_WITHOUT_LOGIN = 100_000

/** The login in a call's text. Typed text can't look like it: its quotes have a "\" before them. */
const LOGIN = /"authorization"\s*:\s*"Bearer ([^"\\]+)"/i

/** Reads a long call only with a login, since everybody waits while one with many fields is read. */
export function limitLongCalls(app: FastifyInstance, dispatch: Dispatch, { appCode }: Settings) {
  const parse = app.getDefaultJsonParser('error', 'error')

  async function isFromStranger(text: string) {
    const token = LOGIN.exec(text)?.[1]
    return !token || (await askCaller(dispatch, token, appCode)).code === 401
  }

  app.addContentTypeParser<string>(
    'application/json',
    { parseAs: 'string' },
    (request, text, done) => {
      if (text.length <= MOST_WITHOUT_LOGIN) return parse(request, text, done)
      isFromStranger(text).then((isStranger) => {
        if (isStranger) done(Object.assign(new Error(), { statusCode: 401 }))
        else parse(request, text, done)
      }, done)
    },
  )
}
