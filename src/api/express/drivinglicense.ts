import { get, list, path, type Id, type ListQuery } from '../request'

export interface TruckRow {
  id: number
  /** The plate. */
  truckNum: string
  truckCate: string
  /** Picture addresses joined by ",". */
  truckImage: string
}

export const findListByCompanyId = (companyId: Id) =>
  get<TruckRow[]>(path`/express/tms/truckCompanybind/findListByCompanyId/${companyId}`)
/** Searches the trucks of all carriers by `truckNum`. */
export const listtruckByCarrier = (query: ListQuery) =>
  list<TruckRow>('/express/express/drivinglicense/listByCarrier', query)
