import type { InvoicingForm, PreparedApplication } from '@common/invoicing'
import { getCustomer, initTenantInfo } from '@/api/company'
import { dataOf } from '@/api/request'
import { getInvoiceInfo } from '@/api/statement'
import { useAssembled } from '@/composables/useRecord'
import { useQuery } from '@/kit/page'

/** The form that is made of the application that the page's `uuid` names, and both its parties. */
export function usePreparedApplication(toForm: (prepared: PreparedApplication) => InvoicingForm) {
  const { uuid = '' } = useQuery()
  return useAssembled(async () => {
    const prepared = dataOf(await getInvoiceInfo(uuid)).steelCapitalInvoiceapply
    // Asked at each opening of their accounts: a colleague may have corrected one. The application isn't
    // read again for that, or its statements would count as seen as they are now.
    const companies = {
      buyer: async () => dataOf(await getCustomer(prepared.buyer.id)),
      tenant: async () => dataOf(await initTenantInfo()),
    }
    return { form: toForm(prepared), companies }
  })
}
