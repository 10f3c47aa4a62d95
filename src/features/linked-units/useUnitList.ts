import type { Id } from '@common/protocol'
import { getSteelCompanyList } from '@/api/steelcompany'
import { usePagedList } from '@/composables/usePagedList'
import { navigateTo } from '@/kit/navigation'
import { onNavigationBarButtonTap } from '@/kit/page'

export const openUnit = (companyId: Id) =>
  navigateTo('/pages/maillist/company-detail', { companyId })

/** The rows of a page that lists the linked units, and its button for adding one. */
export function useUnitList() {
  onNavigationBarButtonTap(() => navigateTo('/pages/steelcompany/company-add'))
  return usePagedList(getSteelCompanyList, { query: { pageSize: 15 } })
}
