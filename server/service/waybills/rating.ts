/*
 * Lets a firm rate its waybill once and lists the ratings of one user. The mark on the waybill,
 * not a search among the ratings, tells whether it has been rated.
 */
import { z } from 'zod'
import { YES } from '@common/flag'
import { MOST_RATING_FILES } from '@common/waybill'
import type { Call } from '../core/call'
import { field, parse } from '../core/fields'
import { refuse } from '../core/reply'
import { filterNumber } from '../core/resource'
import { evaluations, waybillFlow, waybills } from './records'

/**
 * Whole stars up to 5: 4.5 and 6 are both refused.
 */
const rating = z.object({
  starStatus: field.amount.pipe(z.int().max(5)),
  content: field.longText,
  image: field
    .list(field.text)
    .refine((files) => files.length <= MOST_RATING_FILES, `最多上传${MOST_RATING_FILES}个文件`),
})

export function rateWaybill(call: Call) {
  const waybill = waybills.own(call, call.input.waybillId)
  if (waybill.evaluate) refuse('该运单已评价')
  const { id: waybillId, tenantId } = waybillFlow.move(call, waybill, 'rate', { evaluate: YES })
  evaluations.create(call, { ...parse(rating, call.body), waybillId, tenantId, type: 1 })
}

/**
 * The firm comes from the caller and only the user from the input, so another firm's user id finds
 * nothing there.
 */
export const listRatings = (call: Call) =>
  evaluations.all(
    call,
    { firm: call.firmId, handler: filterNumber(call.input.sysUserId) },
    { descending: true },
  )
