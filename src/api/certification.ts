import { del, get, path, post, put, type Id } from './request'

const COMPANY_AUTH = '/system/tenant/companyauth'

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
  post<Bank[]>(`${COMPANY_AUTH}/queryBank`, search)

// Further certification calls, for services that offer them.
export const getIsRealName = () => post('/system/user/getIsRealName')
export const getMyRealNameInfo = () => post('/system/realname/getMyRealnameInfo')
export const getRealName = (body: object) => post('/system/realname/getMyRealnameInfo', body)
export const imageOcr = (body: object) => post('/system/common/imageOcr', body)
export const ossPolicy = () => get('/system/common/oss/policy')
export const listCompanyauth = (query: object) => get(`${COMPANY_AUTH}/list`, query)
export const getCompanyauth = (id: Id) => get(COMPANY_AUTH + path`/${id}`)
export const addCompanyauth = (body: object) => post(COMPANY_AUTH, body)
export const updateCompanyauth = (body: object) => put(COMPANY_AUTH, body)
export const delCompanyauth = (id: Id) => del(COMPANY_AUTH + path`/${id}`)
export const getAlipayFaceUrl = (body: object) => post(`${COMPANY_AUTH}/getAlipayFaceUrl`, body)
export const getAlipayFaceResult = (id: Id) => post(COMPANY_AUTH + path`/getAlipayFaceResult/${id}`)
export const getAuthLicence = (body: object) => post(`${COMPANY_AUTH}/getAuthLicence`, body)
export const getHasAgentAuthInfo = (body: object) =>
  post(`${COMPANY_AUTH}/getHasAgentAuthInfo`, body)
export const submitCompanyAuth = (body: object) => post(`${COMPANY_AUTH}/submitCompanyAuth`, body)
export const submitCompanyAuthSmscode = (body: object) =>
  post(`${COMPANY_AUTH}/submitCompanyAuthSmscode`, body)
