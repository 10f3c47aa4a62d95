import { pageHolder } from '@/api/holder'
import { loginToCompany } from '@/api/tenant'
import { useSave } from '@/composables/useSave'
import { adoptLogin } from '@/kit/auth'
import { withLoading } from '@/kit/feedback'
import { closeFrom, switchTab } from '@/kit/navigation'
import { useUserStore } from '@/store/modules/user'

/**
 * Completes a login: binds its token to a company and stores it. Who was logged in before, for the
 * same company, goes on with the page under the login page; anybody else goes home.
 */
export const useCompanyEntry = () =>
  useSave({
    send: (token: string, companyId: number) => withLoading(loginToCompany(token, companyId)),
    success: '登录成功',
    failure: '登录失败',
    async after(_, token) {
      const former = pageHolder()
      adoptLogin(token)
      // The guard must know this user and company before the first tap on the home page.
      await useUserStore().GetInfo()
      const goesOn = !!former && former === pageHolder()
      if (!goesOn || !(await closeFrom('/pages/login/login')))
        await switchTab('/pages/index/new_index')
    },
  }).save
