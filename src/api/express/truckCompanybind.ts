/*
 * Keeps a carrier's trucks, as the driver module does for drivers. A truck is read with its
 * `driverList`, and adding or editing sends the whole `Truck` in one body.
 */
import type { Truck, TruckRow } from '@common/fleet'
import type { Id, ListQuery } from '@common/protocol'
import { del, get, list, path, post, put } from '../request'
import { withLists } from '../with-lists'

const BASE = '/express/tms/truckCompanybind'

export const getTruckList = (query: ListQuery) => list<TruckRow>(`${BASE}/truckList`, query)
export const gettruckCompanybind = (id: Id) =>
  withLists(get<Truck>(BASE + path`/${id}`), { driverList: [] })
export const addTruckWithDriver = (body: Truck) => post(`${BASE}/addTruckWithDriver`, body)
export const editTruckWithDriver = (body: Truck) => put(`${BASE}/editTruckWithDriver`, body)

// Further calls on a carrier's fleet, for services that offer them.
export const deleteCarriercard = (id: Id) => del(BASE + path`/${id}`)
/**
 * The address belongs to `drivercompanybind`, so this is not the truck lookup that
 * `drivinglicense.ts` exports under the same name.
 */
export const findListByCompanyId = (companyId: Id) =>
  get(path`/express/tms/drivercompanybind/findListByCompanyId/${companyId}`)
