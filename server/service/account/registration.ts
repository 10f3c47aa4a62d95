import type { Context } from '../core/call'
import { refuse } from '../core/reply'
import { addBlankFirm, addUser, startingName, userByPhone } from './people'

/** Nobody gets in without a company, so a new account has a blank one of its own to certify. */
export function createAccount(context: Context, phonenumber: string, passwordHash: string) {
  if (userByPhone(context, phonenumber)) refuse('该手机号已注册，请直接登录')
  const nickName = startingName(phonenumber)
  const firm = addBlankFirm(context, { phonenumber })
  const profile = { nickName, avatar: '', isAuth: 0, firmIds: [firm.id] }
  return addUser(context, { phonenumber, passwordHash, ...profile })
}
