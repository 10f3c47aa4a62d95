import { post } from './request'

export interface IdCardPictures {
  frontImage: string
  backImage: string
}

export interface IdCard {
  realName: string
  idcardNum: string
}

export interface RealNameForm extends IdCardPictures, IdCard {
  /** The recognition that name and number came from, if any. */
  ocrId: number | ''
}

export interface FaceCheck {
  recordId: number
  os: 'android' | 'ios'
  /** The service's own page that does the check. */
  url: string
}

/** What a business licence says. */
export interface LicenceText {
  entName: string
  entQualificationNum: string
  corporateName: string
}

/** A head bank or one of its branches. */
export interface Bank {
  code: string
  name: string
}

export const idcardOcr = (pictures: IdCardPictures) =>
  post<IdCard & { id: number }>('/system/common/idcardOcr', { ...pictures, sendFrom: 3 })
export const entLicenseOcr = (picture: { fileImage: string }) =>
  post<LicenceText>('/system/common/entLicenseOcr', { ...picture, sendFrom: 3 })

export const addKSNRealNameToFace = (form: RealNameForm) =>
  post<FaceCheck>('/system/realname/addKSNRealNameToFace', form)
/** `status` 1: the logged-in user is certified. */
export const getLoginUserCertInfo = () =>
  post<{ status: number }>('/system/realname/getLoginUserCertInfo')

/** Head banks; with `code`, the branches of that bank. */
export const queryBank = (search: { name: string; code?: string | null }) =>
  post<Bank[]>('/system/tenant/companyauth/queryBank', search)
