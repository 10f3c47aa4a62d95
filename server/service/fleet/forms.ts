/*
 * Turns what was typed for a truck or a driver into the text that is stored, and refuses what
 * cannot be stored. Plates and phone numbers get one spelling here, because saving looks records
 * up by exactly these values.
 */
import { z } from 'zod'
import { PLATE_LENGTH, TRUCK_CATEGORIES } from '@common/fleet'
import { telephone } from '@common/typed'
import { field, filled } from '../core/fields'

const { text } = field
const capitals = text.transform((typed) => typed.toUpperCase())

/**
 * Both limits are included; only the length is judged, not the characters.
 */
const isWholePlate = ({ length }: string) =>
  length >= PLATE_LENGTH.shortest && length <= PLATE_LENGTH.longest

/**
 * An empty weight passes, since `Number('')` is 0; '-3' and 'abc' do not.
 */
export const truckForm = z.object({
  truckNum: filled('请输入车牌号', capitals).refine(isWholePlate, '请输入完整车牌号'),
  truckCate: text.refine((name) => !name || TRUCK_CATEGORIES.includes(name), '请选择货车类型'),
  overallDimension: text,
  truckLoadWeight: text.refine(
    (tonnes) => Number(tonnes) >= 0 && Number.isFinite(Number(tonnes)),
    '载重量须为不小于0的数字',
  ),
  drivingImagePositive: text,
  drivingImageCopy: text,
  roadTransportPositive: text,
  roadTransportBack: text,
  truckImage: field.longText,
})

/**
 * The phone number may stay empty here. Saving a driver directly asks for it separately.
 */
export const driverForm = z.object({
  realName: text,
  phonenumber: text.transform(telephone),
  idcardNum: capitals,
  cardUrlPositive: text,
  cardUrlOther: text,
  licenseImagePositive: text,
  licenseImageOther: text,
  qualificationPositive: text,
  qualificationBack: text,
})

/** A truck's drivers, or a driver's trucks. Their own fields are read only where they stay bound. */
export const entryList = field.list(z.looseObject({ id: field.id, removed: field.flag }))
