import type { InvoicingForm, PreparedApplication } from '@common/invoicing'
import { dataOf } from '@/api/request'
import { getInvoiceInfo } from '@/api/statement'
import { useAssembled } from '@/composables/useRecord'
import { useQuery } from '@/kit/page'

/** The form that is made of the application that the page's `uuid` names, and both its parties. */
export function usePreparedApplication(toForm: (prepared: PreparedApplication) => InvoicingForm) {
  const { uuid = '' } = useQuery()
  return useAssembled(async () => {
    const prepared = dataOf(await getInvoiceInfo(uuid)).steelCapitalInvoiceapply
    const companies = { buyer: prepared.buyer, tenant: prepared.seller }
    return { form: toForm(prepared), companies }
  })
}
