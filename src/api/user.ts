/*
 * Reads and changes the user's own profile, password, picture and phone number, and looks up or
 * keeps drivers and their trucks. A new phone number takes several calls: `getSmsCodeByUser` has a
 * code sent, and `editUserPhone` hands in the proof together with the new `tel`. The calls for
 * drivers are spread over several addresses, which are not interchangeable.
 */
import type { TruckDriver } from '@common/fleet'
import type { Id } from '@common/protocol'
import type { Profile, SmsProof } from '@common/user'
import { get, path, post, put, readByPost } from './request'

const PROFILE = '/system/user/profile'

export const getUserProfile = () => get<Profile & { tel: string }>(PROFILE)
export const updateUserProfile = (profile: Profile) => put(PROFILE, profile)
export const updateUserPwd = (oldPassword: string, newPassword: string) =>
  put(`${PROFILE}/updatePwd`, { oldPassword, newPassword })
export const editAvatar = (body: { avatar: string }) => post(`${PROFILE}/editAvatar`, body)

/** The code goes to the user's own number, or to the `tel` that is to replace it. */
export const getSmsCodeByUser = (body: { tel?: string }) =>
  post<{ uuid: string }>('/system/sms/getSmsCodeByUser', body)
/**
 * Checks a proof by itself, without a new number. `editUserPhone` sends its proof along with the
 * change, so it does not build on this call.
 */
export const validateSmsByUser = (proof: SmsProof) => post('/system/sms/validateSmsByUser', proof)
export const editUserPhone = (change: SmsProof & { tel: string }) =>
  post(`${PROFILE}/editUserPhone`, change)

/**
 * The address names the carrier before the truck, the other way round than the parameters.
 */
export const findDriverList = (truckNumber: string, carrierId: Id) =>
  get<TruckDriver[]>(path`/tms/truckCompanybind/findDriverList/${carrierId}/${truckNumber}`)

// The upkeep of users and drivers, for services that offer it.
export const listCompanyById = (id: Id) => get(path`/system/user/listCompanyById/${id}`)
export const getDriverByTruck = (truck: Id) =>
  readByPost(path`/system/user/getDriverByTruck/${truck}`)
/**
 * Saves driver and truck in one call under `/express/jxcDriver`, while `addJxcDriver` below posts
 * to `/express/driver`.
 */
export const addDriver = (body: object) => post('/express/jxcDriver/addDriverAndTruck', body)
export const updateDriverAndTruck = (body: object) =>
  post('/express/jxcDriver/updateDriverAndTruck', body)
export const selectDriverAndTruckInfoByUserId = (id: Id) =>
  get(path`/express/jxcDriver/selectDriverAndTruckInfoByUserId/${id}`)
export const selectJxcDriverList = (query: object) =>
  get('/express/jxcDriver/selectJxcDriverList', query)
export const addJxcDriver = (body: object) => post('/express/driver/addJxcDriver', body)
export const updateJxcDriver = (body: object) => post('/express/driver/updateJxcDriver', body)
/**
 * Belongs to `/express/driver`, like the two calls above it. `selectDriverAndTruckInfoByUserId`
 * asks `/express/jxcDriver` instead, by the id of a user.
 */
export const selectJxcDriverInfo = (id: Id) => get(path`/express/driver/selectJxcDriverInfo/${id}`)
