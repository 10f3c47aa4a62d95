import type { InvoicingForm, PreparedApplication } from '@common/invoicing'
import { dataOf } from '@/api/request'
import { getInvoiceInfo } from '@/api/statement'
import { useAssembled } from '@/composables/useRecord'
import { useQuery } from '@/kit/page'

/** The form that is made of the application that the page's `uuid` names, and both its parties. */
export function usePreparedApplication(toForm: (prepared: PreparedApplication) => InvoicingForm) {
  const { uuid = '' } = useQuery()
  const read = async () => dataOf(await getInvoiceInfo(uuid)).steelCapitalInvoiceapply
  /** Asked at each opening of their accounts: a colleague may have corrected one. */
  const companies = {
    buyer: async () => (await read()).buyer,
    tenant: async () => (await read()).seller,
  }
  return useAssembled(async () => ({ form: toForm(await read()), companies }))
}
