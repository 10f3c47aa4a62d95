/*
 * Lists the pages of a driver's and a truck's papers as tuples, typed by whose fields they may
 * name. Two of the papers are functions, because their caller can give the first page another
 * caption; the others are fixed.
 */
import type { DriverField, TruckField } from '@common/fleet'

/** One page of a paper: the field that holds its picture, its caption, and a drawing of it. */
export type Page<Field extends string> = [field: Field, label: string, sample: string]

/**
 * One drawing serves both pages of the qualification and both of the transport permit.
 */
const CERTIFICATE = '/static/yyzz.svg'

export const ID_CARD: Page<DriverField>[] = [
  ['cardUrlPositive', '司机身份证正面', '/static/sfzzm.svg'],
  ['cardUrlOther', '司机身份证反面', '/static/sfzfm.svg'],
]

export const DRIVING_LICENCE: Page<DriverField>[] = [
  ['licenseImagePositive', '驾驶证主页', '/static/jiashi1.svg'],
  ['licenseImageOther', '驾驶证副页', '/static/jiashi2.svg'],
]

export const qualification = (firstLabel = '从业资格证主页'): Page<DriverField>[] => [
  ['qualificationPositive', firstLabel, CERTIFICATE],
  ['qualificationBack', '从业资格证副页', CERTIFICATE],
]

export const vehicleLicence = (firstLabel = '行驶证正面'): Page<TruckField>[] => [
  ['drivingImagePositive', firstLabel, '/static/xingshi1.svg'],
  ['drivingImageCopy', '行驶证副页', '/static/jiashi2.svg'],
]

export const TRANSPORT_PERMIT: Page<TruckField>[] = [
  ['roadTransportPositive', '道路运输证主页', CERTIFICATE],
  ['roadTransportBack', '道路运输证副页', CERTIFICATE],
]
