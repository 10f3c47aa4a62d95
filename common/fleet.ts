export interface TruckRow {
  id: number
  /** The plate. */
  truckNum: string
  truckCate: string
  /** Picture addresses joined by ",". */
  truckImage: string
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
