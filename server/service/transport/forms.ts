/*
 * Field rules shared by the forms that publish a requirement and the one that corrects it, so both
 * read weights and addresses alike.
 */
import { z } from 'zod'
import { toNumber } from '@common/decimal'
import { LOADING_FAULTS, perLoadingField } from '@common/requirement'
import { field, filled } from '../core/fields'

/**
 * Zero passes here; on publishing, itemOf refuses it with the name of the goods.
 */
export const tonnes = field.weight
  .transform(toNumber)
  .refine((weight) => weight >= 0, '重量不能小于0')

export const loadingSide = z.object({
  ...perLoadingField((name) => filled(LOADING_FAULTS[name])),
  publishEndTime: filled(LOADING_FAULTS.publishEndTime, field.day),
  publishDeliverTime: filled(LOADING_FAULTS.publishDeliverTime, field.day),
})

/**
 * These are plain text fields; a form that insists on some of them overrides them after spreading
 * this shape, as one-place.ts does.
 */
export const unloadingSide = z.object({
  publishReceiveCompany: field.text,
  publishReceiveProvince: field.text,
  publishReceiveCity: field.text,
  publishReceiveDistrict: field.text,
  publishReceiveAddress: field.text,
  consigneeName: field.text,
  consigneeTel: field.text,
})
