import type { InvoicingForm } from '@common/invoicing'
import { totalFigures } from '../sales/figures'

/** The weight and the amount under the lines of an invoice application. */
export const invoicedTotals = ({ totalWeight, invoiceTotalPrice }: InvoicingForm) =>
  totalFigures({ totalWeight, totalPrice: invoiceTotalPrice })
