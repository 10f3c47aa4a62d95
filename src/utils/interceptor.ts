import { isNo } from '@common/flag'
import { SESSION_EXPIRED } from '@/api/request'
import { getToken } from '@/kit/auth'
import { navigateTo } from '@/kit/navigation'
import type { Route } from '@/kit/page-table'
import { topPage } from '@/kit/stack'
import { useUserStore } from '@/store/modules/user'
import { wait } from './async'
import { isBlank } from './ksnutil'

const LOGIN = '/pages/login/login'
const PERSON = '/pages/person/person'
const COMPANY_LIST = '/pages/my/company/company-list/company-list'

/** Open to anybody. */
const whiteList = [
  '/pages/index/startup',
  '/pages/index/guide',
  '/pages/index/index',
  '/pages/index/new_index',
  '/pages/common/webview/index',
  // The guide tells how to register.
  '/pages/my/aboutus/aboutus',
  LOGIN,
  '/pages/login/register',
  '/pages/my/edition/edition',
  '/pages/my/my',
  '/pages/upgrade/upgrade',
]

/** Need a login, but neither certification nor a company. */
const authWhiteList = [
  PERSON,
  '/pages/person/card',
  '/pages/person/phone',
  '/pages/person/face',
  '/pages/person/iosface',
  '/pages/my/settings/settings/settings',
  COMPANY_LIST,
  '/pages/webview/webview',
]

/** Need a certified person, but no company: here a company gets certified in the first place. */
const companyWhiteList = [
  '/pages/enterprise/enterprise',
  '/pages/enterprise/faren-self',
  '/pages/enterprise/daili',
  '/pages/enterprise/success',
  '/pages/fileDownload/fileDownload',
]

/** The page on which the logged-in user can get what `route` asks for and they lack. */
function detourFor(route: string) {
  const user = useUserStore()
  if (isNo(user.isrealname)) return PERSON
  if (isBlank(user.tenantid) && !companyWhiteList.includes(route)) return COMPANY_LIST
}

function passUnless(detour?: Route) {
  if (detour) navigateTo(detour)
  return !detour
}

/** What "重新加载" does. Where a reading failed because the login has ended, only a new one helps. */
export const readAgainOrLogIn = (failure: string | undefined, read: () => unknown) =>
  failure === SESSION_EXPIRED && !getToken() ? navigateTo(LOGIN) : read()

/** On a slow line the tap is answered by what is known. */
const PATIENCE_MS = 2_000
let reading: Promise<void> | undefined

/** A second tap waits for the same reply, so that nothing opens twice. */
const readAgain = () =>
  (reading ??= Promise.race([useUserStore().GetInfo(), wait(PATIENCE_MS)])
    // The guard then goes by what is known.
    .catch(() => {})
    .finally(() => (reading = undefined)))

/**
 * The route guard. It only spares the user dead ends: the service checks every call itself. What is known
 * of the user may be out of date, so they are read again before they are turned away.
 */
export function mayOpen(route: string): boolean | Promise<boolean> {
  if (whiteList.includes(route)) return true
  if (!getToken()) return passUnless(LOGIN)
  if (authWhiteList.includes(route)) return true

  const user = useUserStore()
  if (user.isGetInfo) {
    if (!detourFor(route)) return true
    const from = topPage.value
    return readAgain().then(
      // Who has gone on meanwhile is led nowhere.
      () => topPage.value === from && passUnless(getToken() ? detourFor(route) : LOGIN),
    )
  }
  user.GetInfo().then(
    () => passUnless(detourFor(route)),
    // With a dead token the next opening leads to the login page.
    () => {},
  )
  return true
}
