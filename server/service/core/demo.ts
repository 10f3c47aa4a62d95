import { userByPhone } from '../account/people'
import { endSession, startSession } from '../account/sessions'
import type { Call, Context, Dispatch } from './call'
import { Refusal } from './reply'

// eslint-disable-next-line @typescript-eslint/no-explicit-any -- callers name the type they expect
type Loose = any

/**
 * Lets seeds and tests work as the demo people do, through the service's own operations, so that
 * what they make is always consistent.
 */
export function createDemo(context: Context, dispatch: Dispatch) {
  /**
   * A person at work for a company: their first, unless another is named. With `seen`, they work on a
   * page, which notes there what it is told of saves, and sends it back.
   */
  function as(phone: string, firmId?: number, seen?: Record<string, string>) {
    const user = userByPhone(context, phone)!
    const workingFor = firmId ?? user.firmIds[0]

    /** The whole reply, good or bad. */
    async function send(method: string, url: string, data?: unknown): Promise<Loose> {
      const token = startSession(context, user.id, workingFor)
      const header = { Authorization: `Bearer ${token}` }
      const reply = (await dispatch({ method, url, data, header, seen })) as { saves?: object }
      if (seen) Object.assign(seen, reply.saves)
      endSession(context, token)
      // As if it had travelled: undefined fields vanish.
      return JSON.parse(JSON.stringify(reply))
    }

    /** The reply's `rows` or `data`; a refusal is thrown. */
    const verb =
      (method: string) =>
      async <Result = Loose>(url: string, data?: unknown): Promise<Result> => {
        const reply = await send(method, url, data)
        if (Array.isArray(reply)) return reply as Result
        if (reply.code !== 200) throw new Refusal(reply.msg, reply.code)
        return reply.rows ?? reply.data
      }

    /** For records that no operation makes, such as the catalogue. */
    const call: Call = {
      ...context,
      user,
      firmId: workingFor,
      token: '',
      address: '',
      path: {},
      body: {},
      input: {},
      subjects: new Set(),
      basis: new Set(),
      touched: new Set(),
      seen: {},
      own: [],
      shown: {},
      changed: new Map(),
    }

    return {
      call,
      send,
      get: verb('get'),
      post: verb('post'),
      put: verb('put'),
      del: verb('delete'),
    }
  }

  return { context, as }
}

export type Demo = ReturnType<typeof createDemo>
export type Actor = ReturnType<Demo['as']>
