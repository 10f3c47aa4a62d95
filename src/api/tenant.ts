/*
 * Covers the companies that a user works for: finding them, logging in to one, switching between
 * them and having one certified. Right after a login, `getCompanyListByUserId` lists them with the
 * token it is handed, and `loginToCompany` takes a token and the chosen company. Later,
 * `getMyCompanyList` and `switchCompany` need no token from the caller. The certification steps
 * share one helper and pass a `CertificationCase` from step to step. Lists of carriers and mail
 * contacts, and the upkeep of tenants, are plain calls.
 */
import type { ApiResult, Id, ListQuery } from '@common/protocol'
import type {
  AgentApplication,
  Carrier,
  CertificationCase,
  Licence,
  LogisticsCarrier,
  MailList,
} from '@common/tenant'
import type { FreshLogin, Tenant } from '@common/user'
import { removeStoredUser } from '@/kit/auth'
import { LOGIN_SOURCE } from './login'
import { del, get, list, numberOf, path, post, put, readByPost, request } from './request'
import { withLists } from './with-lists'

type Companies = { companyList: Tenant[] }

/**
 * The token comes from the login in the argument and is set on this one request, so the call does
 * not depend on a login having been stored. It is a post that changes nothing, hence `isReading`.
 */
export function getCompanyListByUserId({ userId, access_token }: FreshLogin) {
  const reply = request<ApiResult<Companies>>({
    url: '/system/tenant/company/getMyTenantListByUserId',
    method: 'post',
    isReading: true,
    data: { userId, systemId: 2, roleId: 2 },
    headers: { isToken: false },
    header: { Authorization: `Bearer ${access_token}` },
  })
  return withLists(reply, { companyList: [] })
}

export const loginToCompany = (token: string, companyId: number) =>
  post('/system/tenant/company/loginToCompany', {
    token,
    companyId,
    loginFrom: LOGIN_SOURCE.loginFrom,
  })
export const getMyCompanyList = () =>
  withLists(get<Companies>('/system/tenant/company/getMyTenantList'), { companyList: [] })
/**
 * The stored user is dropped before the call leaves and is not put back if it fails, since a lost
 * reply cannot tell whether the switch went through.
 */
export function switchCompany(id: number) {
  // From now until the user is read again, no window knows for which company the login works.
  removeStoredUser()
  const url = path`/system/tenant/company/switchToCompany/${id}`
  return request({ url, method: 'post', anyHolder: true })
}

/**
 * `getLegalPerson` and `getAgencyPerson` answer the case. The other steps send it back, some with
 * one field more, such as `smsCode` or `verifyAmount`, so a caller has to keep it between the
 * steps.
 */
const certify = <Data = unknown>(step: string, data: object) =>
  post<Data>(`/system/tenant/companyauth/${step}`, data)

/**
 * `sendFrom` stands after the spread, so it wins over a field of that name in the licence.
 */
export const getLegalPerson = (licence: Licence) =>
  certify<CertificationCase>('submitCorporateCert', { ...licence, sendFrom: 3 })
export const sendSmscode = (data: CertificationCase) => certify('sendEntAuthSmscode', data)
export const submitSmscode = (data: CertificationCase & { smsCode: string }) =>
  certify('submitEntAuthSmscode', data)
export const getAgencyPerson = (application: AgentApplication) =>
  certify<CertificationCase & { authLicenceUrl: string }>('submitAgentCert', {
    ...application,
    sendFrom: 3,
  })
/**
 * Despite its name, this submits the `authLicense` for the case and does not fetch one.
 */
export const getAuthLicense = (data: CertificationCase & { authLicense: string }) =>
  certify('submitAuthLicense', data)
export const submitVerifyAmount = (data: CertificationCase & { verifyAmount: string }) =>
  certify('submitVerifyAmount', data)
export const getVerifyResult = (data: CertificationCase) => certify('getVerifyResult', data)

export const getCarrierlist = (query: ListQuery) => list<Carrier>('/system/syscarrier/list', query)
export const wuliuCarrierList = (query: ListQuery) =>
  list<LogisticsCarrier>('/system/tenant/company/wuliuCarrierList', query)

export const getMyMailList = () =>
  withLists(readByPost<MailList>('/system/tenant/company/steelAppMailList', { noLoading: true }), {
    userList: [],
  })

/** 4: the user may not filter lists by handler. */
export const UserPermission = () => numberOf(get<number>('/system/user/userPermission'))

// Further calls, for services that offer them.
const TENANT = '/system/tenant/tenant'

export const addTenant = (body: object) => post(TENANT, body)
export const updateTenant = (body: object) => put(TENANT, body)
export const emptyTenantData = (id: Id) => post(TENANT + path`/emptyTenantData/${id}`)
export const initTenant = (id: Id) => post(TENANT + path`/initTenant/${id}`)
/**
 * Goes through `get`, not `list` like the carrier lists above, so its reply has no row type.
 */
export const listTenant = (query?: ListQuery) => get(`${TENANT}/list`, query)
export const delTenant = (id: Id) => del(TENANT + path`/${id}`)
export const getTenant = (id: Id) => get(TENANT + path`/${id}`)
