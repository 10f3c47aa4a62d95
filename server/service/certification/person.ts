/*
 * Certifies a person from their name, identity number and card pictures. Every way in checks the
 * form, replaces the person's earlier submission and ends in `certify`, which marks the user. By
 * phone or bank card this happens within the call; by face it waits until the keyed page is
 * confirmed, and the record's `keyHash` links the two.
 */
import { z } from 'zod'
import {
  FACE_CHECK_PAGE as FACE,
  type FaceCheck,
  type IdCard,
  type IdCardPictures,
  type Proof,
} from '@common/certification'
import { isYes } from '@common/flag'
import { startingName, users } from '../account/people'
import type { OpenCall, UserCall } from '../core/call'
import { field, filled, parse } from '../core/fields'
import { keyedAddress } from '../core/hosted'
import { Kind } from '../core/kind'
import { refuse } from '../core/reply'
import { loggedIn, open } from '../core/route'
import { digest } from '../core/secrets'
import { proveNumber } from '../profile/phone-change'
import { FACE_PAGES } from './face-page'

/** A person's latest submission. It has a key for as long as its face check is open. */
const realNames = new Kind<IdCard & IdCardPictures & { userId: number; keyHash?: string }>(
  'realName',
  { label: '实名认证', indexes: ['userId', 'keyHash'] },
)

/**
 * Takes 17 digits and then a digit or an X, in either case. The caller supplies the refusal.
 */
export const idCardNumber = (fault: string) =>
  field.text.refine((number) => /^\d{17}[\dX]$/i.test(number), fault)

const submission = z.object({
  realName: filled('请输入您的姓名'),
  idcardNum: idCardNumber('请输入正确的身份证号'),
  frontImage: filled('请上传身份证正面'),
  backImage: filled('请上传身份证反面'),
})

type Submission = z.output<typeof submission>

const bankCard = field.text.refine(
  (number) => /^\d{12,19}$/.test(number),
  '请输入本人办理的银联银行卡号',
)

function readSubmission(call: UserCall, input: unknown) {
  if (isYes(call.user.isAuth)) refuse('您已完成实名认证')
  return parse(submission, input)
}

/**
 * Deleting first leaves one record per person and ends any face check still open from an earlier
 * submission. Without a `keyHash`, no page leads to the record.
 */
function keep(call: UserCall, form: Submission, keyHash?: string) {
  realNames.removeAll(call, { userId: call.user.id })
  return realNames.insert(call, { ...form, userId: call.user.id, keyHash })
}

function certify(call: OpenCall, { userId, realName }: IdCard & { userId: number }) {
  const user = users.get(call, userId)
  // Colleagues must be able to tell who handles and who approves a record.
  const nickName = user.nickName === startingName(user.phonenumber) ? realName : user.nickName
  users.update(call, user, { isAuth: 1, realName, nickName })
}

/**
 * The app receives the address with the key, while the record keeps only its hash.
 */
function startFaceCheck(call: UserCall, form: Submission): FaceCheck {
  const { url, keyHash } = keyedAddress(FACE)
  return { recordId: keep(call, form, keyHash).id, os: 'ios', url }
}

/** The older pages: an SMS code certifies by itself, except where a face check is to follow. */
const submitWithCode = (proof: Proof) => (call: UserCall) => {
  // The older pages name the pictures differently, so they are renamed to fit the shared form.
  const { realName, idcardNum, cardUrlPositive, cardUrlOther, bankCardNum } = call.input
  const form = readSubmission(call, {
    realName,
    idcardNum,
    frontImage: cardUrlPositive,
    backImage: cardUrlOther,
  })
  // The form and the bank card are checked before the code, so a typing mistake is refused without
  // trying the code.
  if (proof === 'card') parse(bankCard, bankCardNum)
  // Runs outside the transaction below, and the routes are not atomic, so a later failure does not
  // undo what this step records.
  proveNumber(call, call.user.phonenumber)
  return call.store.transaction(() => {
    if (proof !== 'face') return certify(call, keep(call, form))
    // Cuts off the path and its slash, leaving the bare key, which these pages expect as
    // `certifyId`.
    return { certifyId: startFaceCheck(call, form).url.slice(`${FACE}/`.length) }
  })
}

const openCheck = (call: OpenCall) => realNames.first(call, { keyHash: digest(call.path.key) })

/**
 * Needs no login: the key finds the record, and the record names the user. Clearing the hash makes
 * the key work once.
 */
function passFaceCheck(call: OpenCall) {
  const record = openCheck(call)
  if (!record) return FACE_PAGES.spent
  realNames.update(call, record, { keyHash: undefined })
  certify(call, record)
  return FACE_PAGES.passed
}

/**
 * Opening the face page with GET changes nothing; only the POST from it certifies.
 */
export const personRoutes = [
  loggedIn.post('/system/realname/addKSNRealNameToFace', (call) =>
    startFaceCheck(call, readSubmission(call, call.input)),
  ),
  ...(['phone', 'card', 'face'] as const).map((proof) =>
    loggedIn.post(`/system/realname/addUserRealname/${proof}`, submitWithCode(proof), {
      atomic: false,
    }),
  ),
  loggedIn.post('/system/user/getIsRealName', ({ user }) => ({ isRealName: user.isAuth })),
  loggedIn.post('/system/realname/getLoginUserCertInfo', ({ user }) => ({ status: user.isAuth })),
  open.get(`${FACE}/:key`, (call) => (openCheck(call) ? FACE_PAGES.asking : FACE_PAGES.spent)),
  open.post(`${FACE}/:key`, passFaceCheck),
]
