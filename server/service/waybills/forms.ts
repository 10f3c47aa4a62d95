/*
 * Describes what the yard and the office may send about a trip. The confirmations need lines, a
 * voucher and a time; a correction can do without them.
 */
import { z } from 'zod'
import { KEEP_A_LINE } from '@common/goods-line'
import { field, filled } from '../core/fields'

/** NaN for what cannot be read, so that the refusal can name the goods. */
const typedWeight = field.weight.catch(NaN)

const lines = <Line extends z.ZodType>(line: Line) =>
  field.list(line).refine((list) => list.length, KEEP_A_LINE)

export const loadingForm = z.object({
  itemList: lines(z.object({ externalCode: field.id, actualWeight: typedWeight })),
  deliverImages: filled('请上传装车凭证', field.longText),
  deliveryTime: field.time.refine(Boolean, '请上传装车时间'),
})

export const unloadingForm = z.object({
  itemList: lines(z.object({ id: field.id, dischargeWeight: typedWeight })),
  dischargeImages: filled('请上传卸车凭证', field.longText),
  dischargeTime: field.time.refine(Boolean, '请上传卸车时间'),
})

/**
 * Times may be missing here, because `editWaybill` asks for the unloading time only in states that
 * need it. It also refuses a missing line itself.
 */
export const correctionForm = z.object({
  status: field.id,
  deliveryTime: field.time,
  dischargeTime: field.time,
  itemList: field.list(
    z.object({ id: field.id, actualWeight: typedWeight, dischargeWeight: typedWeight }),
  ),
})
