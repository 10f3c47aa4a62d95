import { z } from 'zod'
import type { LicenceText } from '@common/certification'
import { plainTaxNumber } from '@common/company'
import { isYes } from '@common/flag'
import { firms, type Firm } from '../account/people'
import type { UserCall } from '../core/call'
import { field, filled } from '../core/fields'
import { refuse } from '../core/reply'

/** A credit code has 18 characters, the older registration number 15 digits. */
export const isTaxNumber = (text: string) => /^([\dA-Z]{18}|\d{15})$/.test(text)

export const licenceForm = z.object({
  entLicense: filled('请上传营业执照'),
  entName: filled('请输入企业名称').refine((name) => name.length <= 60, '企业名称过长'),
  entQualificationNum: field.text
    .transform(plainTaxNumber)
    .refine(isTaxNumber, '请输入正确的统一社会信用代码或工商注册号'),
})

/**
 * The company that a licence would certify, since no call names one: the caller's company that
 * bears its name or number, or else their blank one. A name or number that any other company
 * bears is never handed over.
 */
export function firmFor(call: UserCall, { entName, entQualificationNum }: LicenceText): Firm {
  const bearers = firms
    .all(call)
    .filter((firm) => firm.qualificationNum === entQualificationNum || firm.entName === entName)
  const own = call.user.firmIds.map((id) => firms.get(call, id))
  const firm = bearers[0] ?? own.find((firm) => !firm.qualificationNum)

  if (!firm) refuse('企业名称与您名下待认证的企业不符')
  if (isYes(firm.isAuth) && !call.user.firmIds.includes(firm.id)) {
    refuse(`${firm.entName}已完成认证，请联系平台管理员将您添加为该企业的成员`)
  }
  if (bearers.length > 1 || !call.user.firmIds.includes(firm.id)) {
    refuse('该企业名称或信用代码已被其他企业使用')
  }
  return isYes(firm.isAuth) ? refuse('该企业已完成认证') : firm
}
