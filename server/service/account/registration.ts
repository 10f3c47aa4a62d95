import type { Context } from '../core/call'
import { refuse } from '../core/reply'
import { addUser, firms, startingName, userByPhone } from './people'

/** Nobody gets in without a company, so a new account has a blank one of its own to certify. */
export function createAccount(context: Context, phonenumber: string, passwordHash: string) {
  if (userByPhone(context, phonenumber)) refuse('该手机号已注册，请直接登录')
  const nickName = startingName(phonenumber)
  const firm = firms.insert(context, {
    entName: `${nickName}的企业`,
    qualificationNum: '',
    isAuth: 0,
    corporateName: '',
    tel: phonenumber,
    province: '',
    city: '',
    district: '',
    address: '',
  })
  const profile = { nickName, avatar: '', isAuth: 0, firmIds: [firm.id] }
  return addUser(context, { phonenumber, passwordHash, ...profile })
}
