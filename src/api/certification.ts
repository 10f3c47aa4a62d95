/*
 * Wraps the service's calls for certifying a person or a company: reading the text off pictures of
 * cards and licences, handing in a real name, and the company authorisation under one base path.
 * Each function passes its path and body to a helper from `./request` and returns what that
 * answers, so no state is kept between calls. Several questions, such as the login's own
 * certification state, go through `readByPost`, apart from the `post` calls that hand something
 * in.
 */
import type {
  Bank,
  FaceCheck,
  IdCard,
  IdCardPictures,
  LicenceText,
  OlderRealNameForm,
  Proof,
  RealNameForm,
} from '@common/certification'
import type { Id } from '@common/protocol'
import { del, get, path, post, put, readByPost } from './request'

/**
 * Used bare by `addCompanyauth` and `updateCompanyauth`, which differ in the helper alone, and as
 * a prefix by the other company calls.
 */
const COMPANY_AUTH = '/system/tenant/companyauth'

/**
 * `sendFrom` stands after the spread, so the body carries 3 even if the pictures object had a
 * field of that name. The caller's object is copied, not changed.
 */
export const idcardOcr = (pictures: IdCardPictures) =>
  post<IdCard & { id: number }>('/system/common/idcardOcr', { ...pictures, sendFrom: 3 })
export const entLicenseOcr = (picture: { fileImage: string }) =>
  post<LicenceText>('/system/common/entLicenseOcr', { ...picture, sendFrom: 3 })

export const addKSNRealNameToFace = (form: RealNameForm) =>
  post<FaceCheck>('/system/realname/addKSNRealNameToFace', form)
/** `status` 1: the logged-in user is certified. */
export const getLoginUserCertInfo = () =>
  readByPost<{ status: number }>('/system/realname/getLoginUserCertInfo')

// The older certification pages. `ocrResult` 1: recognised; `isRealName` 1: certified.
export const idcardFrontOcr = (picture: { cardUrlPositive: string }) =>
  post<IdCard & { ocrResult?: number }>('/system/realname/idcardOcr', picture)
/**
 * The proof becomes the last segment of the path and the form is the body. `certifyId` is optional
 * in the reply, so a caller has to cope with a success that brings none.
 */
export const addUserRealname = (proof: Proof, form: Partial<OlderRealNameForm>) =>
  post<{ certifyId?: string }>(path`/system/realname/addUserRealname/${proof}`, form)
export const getIsRealName = () => readByPost<{ isRealName: number }>('/system/user/getIsRealName')

/** Head banks; with `code`, the branches of that bank. */
export const queryBank = (search: { name: string; code?: string | null }) =>
  readByPost<Bank[]>(`${COMPANY_AUTH}/queryBank`, search)

// Further certification calls, for services that offer them.
export const getMyRealNameInfo = () => readByPost('/system/realname/getMyRealnameInfo')
/**
 * Asks the same address as `getMyRealNameInfo`; the difference is the body sent along.
 */
export const getRealName = (body: object) => readByPost('/system/realname/getMyRealnameInfo', body)
export const imageOcr = (body: object) => post('/system/common/imageOcr', body)
export const ossPolicy = () => get('/system/common/oss/policy')
export const listCompanyauth = (query: object) => get(`${COMPANY_AUTH}/list`, query)
export const getCompanyauth = (id: Id) => get(COMPANY_AUTH + path`/${id}`)
export const addCompanyauth = (body: object) => post(COMPANY_AUTH, body)
/**
 * No id goes into the path, unlike reading or deleting one, so the body alone can tell which
 * record is meant.
 */
export const updateCompanyauth = (body: object) => put(COMPANY_AUTH, body)
export const delCompanyauth = (id: Id) => del(COMPANY_AUTH + path`/${id}`)
export const getAlipayFaceUrl = (body: object) => post(`${COMPANY_AUTH}/getAlipayFaceUrl`, body)
export const getAlipayFaceResult = (id: Id) => post(COMPANY_AUTH + path`/getAlipayFaceResult/${id}`)
export const getAuthLicence = (body: object) => post(`${COMPANY_AUTH}/getAuthLicence`, body)
export const getHasAgentAuthInfo = (body: object) =>
  readByPost(`${COMPANY_AUTH}/getHasAgentAuthInfo`, body)
export const submitCompanyAuth = (body: object) => post(`${COMPANY_AUTH}/submitCompanyAuth`, body)
export const submitCompanyAuthSmscode = (body: object) =>
  post(`${COMPANY_AUTH}/submitCompanyAuthSmscode`, body)
