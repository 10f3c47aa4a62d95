import { isYes } from './flag'
import type { Id } from './protocol'

export const TRUCK_CATEGORIES = ['普通货车', '重型货车', '全挂式平板', '半挂式平板', '集装箱车']

/** In characters; the longer is that of a new-energy truck. */
export const PLATE_LENGTH = { shortest: 7, longest: 8 }

/** What a form fills in of a truck, beside its plate. `truckImage` holds addresses joined by ",". */
export const TRUCK_FIELDS = [
  'truckCate',
  'overallDimension',
  'truckLoadWeight',
  'drivingImagePositive',
  'drivingImageCopy',
  'roadTransportPositive',
  'roadTransportBack',
  'truckImage',
] as const

export const DRIVER_FIELDS = [
  'realName',
  'phonenumber',
  'idcardNum',
  'cardUrlPositive',
  'cardUrlOther',
  'licenseImagePositive',
  'licenseImageOther',
  'qualificationPositive',
  'qualificationBack',
] as const

export type TruckField = (typeof TRUCK_FIELDS)[number]
export type DriverField = (typeof DRIVER_FIELDS)[number]

/** A truck or a driver, by itself or in the other's list. A new one has neither id nor time. */
export interface FleetEntry {
  id?: Id
  createTime?: string
  /** 1 asks the service to unbind a saved entry. */
  removed?: number
}

export interface TruckEntry extends FleetEntry, Partial<Record<TruckField, string | null>> {
  /** The plate. */
  truckNum: string | null
  /** The characters of a plate that is being typed. */
  carNum?: string[]
}

export interface DriverEntry extends FleetEntry, Partial<Record<DriverField, string | null>> {
  /** That of the driver's own login, where the service has one. */
  userPhone?: string | null
}

export interface OfCarrier {
  companyId?: Id | null
  companyName?: string | null
}

export interface Truck extends TruckEntry, OfCarrier {
  driverList: DriverEntry[]
}

export interface Driver extends DriverEntry, OfCarrier {
  truckList: TruckEntry[]
}

export const isUnbound = (entry: FleetEntry) => isYes(entry.removed)

export interface TruckRow {
  id: number
  /** The plate. */
  truckNum: string
  truckCate: string
  /** Picture addresses joined by ",". */
  truckImage: string
  companyName?: string | null
}

/** A driver who works for a carrier. */
export interface DriverRow {
  id: number
  realName: string
  phonenumber: string
  companyName: string
}

export interface TruckDriver {
  userId: number
  realName: string
  phonenumber: string
  avatar?: string
}
