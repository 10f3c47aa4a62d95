/*
 * Calls for the app's notices, configuration, articles, texts and version, and for push messages.
 * Each gives a path and a type to a helper of `./request`; `readByPost` serves the reads that the
 * service takes as a post.
 */
import type {
  AppArticle,
  AppConfig,
  AppText,
  AppVersion,
  InstalledVersion,
  Notice,
  PushRegistration,
  ShareInfo,
} from '@common/app-config'
import type { Id, ListQuery } from '@common/protocol'
import { get, list, path, post, readByPost } from './request'
import { withLists } from './with-lists'

export const getAppIndexConfig = () =>
  readByPost<{ noticeList: Notice[] }>('/app/app/appconfig/getAppIndexConfig')
export const getAppMyConfig = () =>
  readByPost<{ configList: AppConfig[] }>('/app/app/appconfig/getAppMyConfig')
/**
 * `configList` may be left out of this answer, though not of the one above.
 */
export const getAppGuideConfig = (query: ListQuery) =>
  readByPost<{ configList?: AppConfig[] }>('/app/app/appconfig/getAppGuideConfig', query)
/**
 * `rows` may be null here and in the notices below, so callers must allow for it.
 */
export const listAppConfig = (query: ListQuery) =>
  readByPost<{ rows: AppConfig[] | null }>('/app/app/appconfig/listAppConfig', query)
export const listAppNotice = (query: ListQuery) =>
  readByPost<{ rows: Notice[] | null }>('/app/app/appnotice/listAppNotice', query)
/**
 * The second argument tells `withLists` which field of the answer is a list.
 */
export const getAppShareInfo = () =>
  withLists(readByPost<ShareInfo>('/app/app/appconfig/getAppShareInfo'), { imageList: [] })
export const getAppVersion = (installed: InstalledVersion) =>
  readByPost<AppVersion>('/app/app/appversion/getAppVersion', installed)
export const getApparticle = (id: Id) => get<AppArticle>(path`/app/app/apparticle/${id}`)
export const listApparticle = (query: ListQuery) =>
  list<AppArticle>('/app/app/apparticle/list', query)
export const listApptext = (query: ListQuery) => list<AppText>('/app/app/apptext/list', query)
export const addUserCid = (body: PushRegistration) => post('/app/app/appcid/addUserCid', body)
export const pushMsg = () => post('/app/app/pushMsg')
