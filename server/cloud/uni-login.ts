import type { FastifyInstance } from 'fastify'
import { z } from 'zod'
import { LOGIN_TYPE } from '@common/user'
import type { Dispatch } from '../service/core/call'

const verification = z.object({
  /** The phone number. */
  openid: z.string(),
  /** Its proof: the `uuid` of an SMS and the code in it, joined by ":". */
  access_token: z.string(),
  loginFrom: z.number(),
  loginRole: z.number(),
  ksnAppCode: z.string(),
})

/** The one-tap login: trades the proof of a phone number for a login at the business service. */
export function uniLogin(app: FastifyInstance, dispatch: Dispatch) {
  app.post('/cloud/uniLogin', async (request, reply) => {
    const { data } = verification.safeParse(request.body)
    if (!data) return reply.code(400).send({ result: { code: 400, msg: '请求格式有误' } })

    const { openid, access_token, ...source } = data
    const [smsuuid, smscode] = access_token.split(':')
    const login = {
      method: 'post',
      url: '/auth/ksnlogin',
      data: { ...source, loginType: LOGIN_TYPE.sms, username: openid, smsuuid, smscode },
      header: { BaseSource: '3' },
    }
    const result = await dispatch(login, request.ip)
    return { result }
  })
}
