import { sameId } from '@common/loose'
import { pageHolder } from '@/api/holder'
import { loginToCompany } from '@/api/tenant'
import { useFollowUp } from '@/composables/useFollowUp'
import { useSave } from '@/composables/useSave'
import { adoptLogin } from '@/kit/auth'
import { withLoading } from '@/kit/feedback'
import { closeFrom, switchTab } from '@/kit/navigation'
import { stack, topPage } from '@/kit/stack'
import { useUserStore } from '@/store/modules/user'

const LOGIN = '/pages/login/login'

/**
 * Completes a login: binds its token to a company and stores it. Who was logged in before, for the
 * same company, goes on with the page under the login page; anybody else goes home.
 */
export function useCompanyEntry() {
  const followUp = useFollowUp()

  async function goOn(token: string, companyId: number) {
    const [former, open] = [pageHolder(), stack.value]
    adoptLogin(token)
    // The guard must know this user and company before the first tap on the home page.
    await useUserStore().GetInfo()
    // The service names no company that is not certified yet.
    const isForSame = !former?.firm || sameId(former.firm, companyId)
    const isSame = !!former && former === pageHolder() && isForSame
    const leave = () => (isSame && closeFrom(LOGIN)) || switchTab('/pages/index/new_index')
    // Whoever has gone back meanwhile can stay there, but not on what was opened for somebody else.
    const isOthers = !!former && !isSame && open.includes(topPage.value)
    await (isOthers || topPage.value?.route === LOGIN ? leave() : followUp(leave))
  }

  return useSave({
    send: (token: string, companyId: number) => withLoading(loginToCompany(token, companyId)),
    success: '登录成功',
    failure: '登录失败',
    after: (_, token, companyId) => goOn(token, companyId),
  }).save
}
