import { get, path, post, put, type Id } from './request'

export interface Profile {
  nickName: string
  /** null leaves the stored address as it is. */
  email: string | null
}

/** An SMS code, with the `uuid` of its sending. */
export interface SmsProof {
  smscode: string
  uuid: string
}

const PROFILE = '/system/user/profile'

export const getUserProfile = () => get<Profile & { tel: string }>(PROFILE)
export const updateUserProfile = (profile: Profile) => put(PROFILE, profile)
export const updateUserPwd = (oldPassword: string, newPassword: string) =>
  put(`${PROFILE}/updatePwd`, { oldPassword, newPassword })
export const editAvatar = (body: { avatar: string }) => post(`${PROFILE}/editAvatar`, body)

/** The code goes to the user's own number, or to the `tel` that is to replace it. */
export const getSmsCodeByUser = (body: { tel?: string }) =>
  post<{ uuid: string }>('/system/sms/getSmsCodeByUser', body)
export const validateSmsByUser = (proof: SmsProof) => post('/system/sms/validateSmsByUser', proof)
export const editUserPhone = (change: SmsProof & { tel: string }) =>
  post(`${PROFILE}/editUserPhone`, change)

export interface TruckDriver {
  userId: number
  realName: string
  phonenumber: string
  avatar?: string
}

export const findDriverList = (truckNumber: string, carrierId: Id) =>
  get<TruckDriver[]>(path`/tms/truckCompanybind/findDriverList/${carrierId}/${truckNumber}`)
