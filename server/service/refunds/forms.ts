import { z } from 'zod'
import { roundMoney } from '@common/decimal'
import { field } from '../core/fields'

const terms = z.object({
  totalPrice: field.number.transform(roundMoney),
  payEndTime: field.day,
  payType: field.id,
  payReason: field.longText,
  enclosure: field.longText,
})

export const refundForm = terms.extend({ remark: field.longText })

export const salesRefundForm = terms.extend({ customerBankId: field.id })
