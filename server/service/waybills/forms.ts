import { z } from 'zod'
import { field } from '../core/fields'
import { timestamp } from '../core/time'

/** NaN for what cannot be read, so that the refusal can name the goods. */
const typedWeight = field.number.catch(NaN)

/** A picked time arrives in UTC, an untouched one as it was sent out; null when left out. */
const moment = field.text
  .refine((text) => !text || !Number.isNaN(Date.parse(text)), '时间有误')
  .transform((text) => (text ? timestamp(new Date(text)) : null))

const proof = (fault: string) => field.longText.refine(Boolean, fault)
const lines = <Line extends z.ZodType>(line: Line) =>
  field.list(line).refine((list) => list.length, '请至少保留一条货物明细')

export const loadingForm = z.object({
  itemList: lines(z.object({ externalCode: field.id, actualWeight: typedWeight })),
  deliverImages: proof('请上传装车凭证'),
  deliveryTime: moment.refine(Boolean, '请上传装车时间'),
})

export const unloadingForm = z.object({
  itemList: lines(z.object({ id: field.id, dischargeWeight: typedWeight })),
  dischargeImages: proof('请上传卸车凭证'),
  dischargeTime: moment.refine(Boolean, '请上传卸车时间'),
})

export const correctionForm = z.object({
  status: field.id,
  deliveryTime: moment,
  dischargeTime: moment,
  itemList: field.list(
    z.object({ id: field.id, actualWeight: typedWeight, dischargeWeight: typedWeight }),
  ),
})
