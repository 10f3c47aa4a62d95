/*
 * Looks up trucks, by company or across carriers, and keeps the vehicle licences. Most calls share
 * the licence base, but the lookups by company and by driver go to other addresses.
 */
import type { TruckRow } from '@common/fleet'
import type { Id, ListQuery } from '@common/protocol'
import { del, get, list, path, post, put, readByPost } from '../request'

const BASE = '/express/express/drivinglicense'

/**
 * Answers trucks, as the address lies under `truckCompanybind`. The export of the same name in
 * `truckCompanybind.ts` asks `drivercompanybind` instead, so mind which module an import comes
 * from.
 */
export const findListByCompanyId = (companyId: Id) =>
  get<TruckRow[]>(path`/express/tms/truckCompanybind/findListByCompanyId/${companyId}`)
/** Searches the trucks of all carriers by `truckNum`. */
export const listtruckByCarrier = (query: ListQuery) =>
  list<TruckRow>(`${BASE}/listByCarrier`, query)

// The upkeep of vehicle licences, for services that offer it.
export const listByCarrier = listtruckByCarrier
export const listDrivinglicense = (query: ListQuery) => list(`${BASE}/list`, query)
export const getDrivinglicense = (id: Id) => get(BASE + path`/${id}`)
export const addDrivingLicense = (body: object) => post(`${BASE}/addDrivingLicense`, body)
export const updateDrivinglicense = (body: object) => put(BASE, body)
export const delDrivinglicense = (id: Id) => del(BASE + path`/${id}`)
/**
 * This and `refuse` send the id and nothing else, so no reason can be given along with a refusal.
 */
export const adopt = (id: Id) => post(BASE + path`/adopt/${id}`)
export const refuse = (id: Id) => post(BASE + path`/refuse/${id}`)
export const getTracks = (id: Id) => readByPost(BASE + path`/getTracks/${id}`)
export const listByDriver = (id: Id) => get(path`/express/express/driver/listTrunkByDriver/${id}`)
export const selectDriverListByCompany = (query: object) =>
  get(`${BASE}/selectDriverListByCompany`, query)
export const selectTrucksByDriver = (query: object) => get(`${BASE}/selectTrucksByDriver`, query)
