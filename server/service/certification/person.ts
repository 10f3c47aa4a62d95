import { z } from 'zod'
import type { FaceCheck, IdCard, IdCardPictures } from '@common/certification'
import { startingName, users } from '../account/people'
import type { OpenCall, UserCall } from '../core/call'
import { field, filled, parse } from '../core/fields'
import { HOSTED, keyedAddress } from '../core/hosted'
import { Kind } from '../core/kind'
import { refuse } from '../core/reply'
import { loggedIn, open } from '../core/route'
import { digest } from '../core/secrets'
import { FACE_PAGES } from './face-page'

const FACE = `${HOSTED}/face`

/** A person's latest submission. It has a key for as long as its face check is open. */
const realNames = new Kind<IdCard & IdCardPictures & { userId: number; keyHash?: string }>(
  'realName',
  { label: '实名认证', indexes: ['userId', 'keyHash'] },
)

export const idCardNumber = (fault: string) =>
  field.text.refine((number) => /^\d{17}[\dX]$/i.test(number), fault)

const submission = z.object({
  realName: filled('请输入您的姓名'),
  idcardNum: idCardNumber('请输入正确的身份证号'),
  frontImage: filled('请上传身份证正面'),
  backImage: filled('请上传身份证反面'),
})

function submit(call: UserCall): FaceCheck {
  if (call.user.isAuth === 1) refuse('您已完成实名认证')
  const form = parse(submission, call.input)
  realNames.removeAll(call, { userId: call.user.id })
  const { url, keyHash } = keyedAddress(FACE)
  const { id } = realNames.insert(call, { ...form, userId: call.user.id, keyHash })
  return { recordId: id, os: 'ios', url }
}

const openCheck = (call: OpenCall) => realNames.first(call, { keyHash: digest(call.path.key) })

function passFaceCheck(call: OpenCall) {
  const record = openCheck(call)
  if (!record) return FACE_PAGES.spent
  realNames.update(call, record, { keyHash: undefined })
  const { realName } = record
  const user = users.get(call, record.userId)
  // Colleagues must be able to tell who handles and who approves a record.
  const nickName = user.nickName === startingName(user.phonenumber) ? realName : user.nickName
  users.update(call, user, { isAuth: 1, realName, nickName })
  return FACE_PAGES.passed
}

export const personRoutes = [
  loggedIn.post('/system/realname/addKSNRealNameToFace', submit),
  loggedIn.post('/system/realname/getLoginUserCertInfo', ({ user }) => ({ status: user.isAuth })),
  open.get(`${FACE}/:key`, (call) => (openCheck(call) ? FACE_PAGES.asking : FACE_PAGES.spent)),
  open.post(`${FACE}/:key`, passFaceCheck),
]
