import { findById, joined, sameId } from '@common/loose'
import type { ApiResult, Id } from '@common/protocol'
import type { AppUser, Tenant } from '@common/user'
import { getStoredUser, getToken, setStoredUser } from '@/kit/auth'
import { appEvents } from '@/kit/events'
import { confirm } from '@/kit/feedback'
import { restartAtHome } from '@/kit/runtime'
import { forgetCovered } from '@/kit/stack'

// The windows of a browser share one stored login, and each of them may log in anew or switch to
// another company. But what is typed in a window belongs to the holder for whom its pages were
// opened: that person, at work for that company. So nothing may go out under another.

export type UserInfo = ApiResult & { user?: AppUser; tenantList?: Tenant[] }

interface Holder {
  person: Id
  /** Missing while the login works for no company. */
  firm: Id | null
}

const storedHolder = (): Holder | undefined => {
  const user = getStoredUser()?.user
  return user && { person: user.userId, firm: user.tenantId }
}
const storedLogin = () => JSON.stringify([getToken(), storedHolder()])

/** For whom the open pages are. It outlasts the login, so that the same person can go on with them. */
let holder = storedHolder()
/** The stored login when the service last named its holder; empty once this window has changed it. */
let known = storedLogin()
/** False until the service has named a holder to this window. */
let isConfirmed = false
let ownChanges = 0

appEvents.on('loginsuccess', () => {
  known = ''
  ownChanges++
})

export const pageHolder = () => holder

const isSame = (one: Holder, other: Holder) =>
  sameId(one.person, other.person) && (!one.firm || !other.firm || sameId(one.firm, other.firm))

/** Why a call was not sent. */
export const HOLDER_CHANGED = '登录已变更，没有提交'

/** Fails where the pages are by now for somebody else than the holder who began a call. */
export function insistOnHolder(former?: Holder) {
  if (former && holder && !isSame(former, holder)) throw HOLDER_CHANGED
}

let question: Promise<boolean> | undefined

/** Asks once, however many calls are held up. None of them goes out. */
async function refuse({ nickName, tenantId }: AppUser, companies: Tenant[]): Promise<never> {
  const company = findById(companies, tenantId)?.entName
  question ??= confirm({
    title: '登录已变更',
    text: `现在登录的是${joined([nickName, company], '，')}。这里的内容没有提交，请重新打开应用。`,
    confirmText: '重新打开',
    cancelText: '留在本页',
  }).finally(() => (question = undefined))
  if (await question) restartAtHome()
  throw HOLDER_CHANGED
}

/** True where another window may have changed the login since the service last named its holder. */
export const holderIsUnsure = () => !!holder && !!getToken() && storedLogin() !== known

/** Has the service name the holder. Fails where the open pages are another's. */
export async function readHolder(read: () => Promise<UserInfo>) {
  const [token, change] = [getToken(), ownChanges]
  const reply = await read()
  const { user, tenantList = [] } = reply
  // By now the login is another one, of which this reply says nothing.
  if (!user || token !== getToken() || change !== ownChanges) return reply

  const named = { person: user.userId, firm: user.tenantId }
  const isKnown = storedLogin() === known
  // A company that another window has logged in for is not named before it is certified.
  const isUnnamed = !!known && !isKnown && !!holder?.firm && !named.firm
  const isOther = holder && (isUnnamed || !isSame(holder, named))
  if (isOther) {
    // A login works for no company until the one that it is for gets certified.
    const mayDiffer = !isConfirmed || !storedHolder()?.firm
    const changedHere = !known || (mayDiffer && isKnown)
    if (!changedHere) await refuse(user, tenantList)
    forgetCovered()
  }
  if (isOther || !holder?.firm) holder = named
  setStoredUser({ user, tenantList })
  known = storedLogin()
  isConfirmed = true
  return reply
}
