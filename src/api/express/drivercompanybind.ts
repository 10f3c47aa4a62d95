import { del, get, list, path, post, put, type Id, type ListQuery } from '../request'

export { findListByCompanyId } from './drivinglicense'

/** A driver who works for a carrier. */
export interface DriverRow {
  id: number
  realName: string
  phonenumber: string
  companyName: string
}

const BASE = '/express/tms/drivercompanybind'

export const getDriverList = (query: ListQuery) => list<DriverRow>(`${BASE}/driverList`, query)
export const detailDriver = (id: Id) => get(BASE + path`/${id}`)
export const addDriverWithTruck = (body: object) => post(`${BASE}/addDriverWithTruck`, body)
export const editDriverWithTruck = (body: object) => put(`${BASE}/editDriverWithTruck`, body)
export const delDriver = (id: Id) => del(BASE + path`/${id}`)
export const bindCar = (body: object) => post('/express/tms/companydtbind/bind', body)
export const unbindCar = (body: object) => post('/express/tms/companydtbind/unbind', body)
