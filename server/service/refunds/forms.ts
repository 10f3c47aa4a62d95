/*
 * Describes the fields read from refund requests: both forms share the same terms and differ in
 * one field.
 */
import { z } from 'zod'
import { field } from '../core/fields'

const terms = z.object({
  totalPrice: field.money,
  payEndTime: field.day,
  payType: field.id,
  payReason: field.longText,
  enclosure: field.longText,
})

export const refundForm = terms.extend({ remark: field.longText })

export const salesRefundForm = terms.extend({ customerBankId: field.id })
