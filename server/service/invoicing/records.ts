import { APPROVAL } from '@common/approval'
import { sum } from '@common/decimal'
import {
  INVOICING,
  INVOICING_EDITABLE,
  INVOICING_OPEN,
  invoicingSubmitChecks,
  type InvoiceParties,
  type SalesInvoiceFields,
} from '@common/invoicing'
import { defineApproval } from '../approvals/rule'
import { insist } from '../core/fields'
import { defineFlow } from '../core/flow'
import { FirmKind, type Owned } from '../core/kind'

export const INVOICE_APPLICATION_PATH = '/steel/capital/invoiceapply'
export const INVOICE_PATH = '/steel/capital/invoice'

export const INVOICE_TYPE = { special: 1, ordinary: 2 } as const

interface Fields extends InvoiceParties {
  status: number
  examineStatus?: number | null
  buyerId: number
  tenantId: number
  project: string
  invoiceType: number | null
  remark: string
  images: string
  /** By the ids of its statements' lines, which are its own lines too. */
  taxRates: Record<number, number>
  totalWeight: number
  invoiceTotalPrice: number
  /** The sum of its invoices, and what was added to that by hand. */
  invoicesPrice: number
  correction: number
  /** Of what was taken off by hand, the part that has since been taken off the invoices too. */
  takenTwice?: number
  /** What the invoices for which that was taken off had held then, by their ids. */
  amountsThen?: Record<number, number>
  invoiceAlreadyAmount: number
  invoiceResidue: number
  isEmpty?: boolean
}

export type InvoiceApplicationRecord = Owned<Fields>

export const invoiceApplications = new FirmKind<Fields>('invoiceApplication', {
  label: '发票申请',
  search: (it) => [it.id, it.buyerName, it.tenantName, it.project, it.sysUserName],
  indexes: ['isEmpty'],
  computed({ invoiceTotalPrice, invoicesPrice, correction, takenTwice = 0, isEmpty = false }) {
    const invoiceAlreadyAmount = sum([invoicesPrice, correction, takenTwice])
    const invoiceResidue = sum([invoiceTotalPrice, -invoiceAlreadyAmount])
    return { isEmpty, invoiceAlreadyAmount, invoiceResidue }
  },
})

export const invoices = new FirmKind<SalesInvoiceFields>('salesInvoice', {
  label: '发票',
  indexes: ['applyId', 'invoiceNum'],
  search: (it) => [it.applyId, it.project, it.purchaserName],
})

/** An invoice that was cancelled, or entered in the wrong place, is corrected to 0. */
export const IN_FORCE = { totalAmount: { above: 0 } }

export const invoiceApplicationFlow = defineFlow(invoiceApplications, {
  edit: {
    from: INVOICING_EDITABLE,
    refusal: '发票申请当前状态不能修改，请先撤回审批或提交修改审核',
  },
  correct: {
    from: [...INVOICING_EDITABLE, ...INVOICING_OPEN],
    refusal: '发票申请正在审批或已开票完成，不能修改金额',
  },
  invoice: { from: INVOICING_OPEN, refusal: '只有审批通过且未开票完成的申请才能上传发票' },
  close: { from: [INVOICING.underWay], to: INVOICING.closed },
})

export const invoiceApplicationApproval = defineApproval({
  type: APPROVAL.invoiceApplication,
  kind: invoiceApplications,
  by: 'handler',
  submittedFrom: INVOICING_EDITABLE,
  running: INVOICING.inApproval,
  approved: INVOICING.approved,
  rejected: INVOICING.rejected,
  withdrawn: INVOICING.draft,
  modification: {
    from: [INVOICING.approved],
    running: INVOICING.inModificationApproval,
    adopted: INVOICING.reopened,
  },
  summary: (it) => ({
    customer: it.buyerName,
    weight: it.totalWeight,
    price: it.invoiceTotalPrice,
  }),
  onSubmitted: (_, it) => insist(invoicingSubmitChecks(it)),
})
