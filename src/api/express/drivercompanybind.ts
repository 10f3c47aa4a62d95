/*
 * Keeps a carrier's drivers: listing, reading, storing and deleting them, and binding trucks.
 * Adding and editing send a whole `Driver` in one body. The truck lookup by company is passed on
 * from the licence module, so pages can import it from here as well.
 */
import type { Driver, DriverRow } from '@common/fleet'
import type { Id, ListQuery } from '@common/protocol'
import { del, get, list, path, post, put } from '../request'
import { withLists } from '../with-lists'

export { findListByCompanyId } from './drivinglicense'

const BASE = '/express/tms/drivercompanybind'

export const getDriverList = (query: ListQuery) => list<DriverRow>(`${BASE}/driverList`, query)
export const detailDriver = (id: Id) =>
  withLists(get<Driver>(BASE + path`/${id}`), { truckList: [] })
export const addDriverWithTruck = (body: Driver) => post(`${BASE}/addDriverWithTruck`, body)
export const editDriverWithTruck = (body: Driver) => put(`${BASE}/editDriverWithTruck`, body)
export const delDriver = (id: Id) => del(BASE + path`/${id}`)
/**
 * Binding and unbinding lie under `companydtbind`, outside the base of the other calls.
 */
export const bindCar = (body: object) => post('/express/tms/companydtbind/bind', body)
export const unbindCar = (body: object) => post('/express/tms/companydtbind/unbind', body)
