/*
 * Hands each caller a fresh object of empty payment terms.
 */
import type { PaymentTerms } from '@common/payment-application'

export const blankTerms = (): PaymentTerms => ({
  payEndTime: '',
  payType: '',
  payReason: '',
  remark: '',
  invoiceAgreementContent: '',
})
