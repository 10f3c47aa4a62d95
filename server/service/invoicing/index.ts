import { INVOICING } from '@common/invoicing'
import type { Area } from '../core/area'
import { follow } from '../core/kind'
import { filterText, listPage, resource } from '../core/resource'
import { get, post, put } from '../core/route'
import { lineKind } from '../goods-lines/lines'
import { WITH_LINES } from '../sales-orders/records'
import { STATEMENT_PATH, statements } from '../statements/records'
import {
  addInvoiceApplication,
  editInvoiceApplication,
  prepareInvoiceApplication,
  readPrepared,
} from './applying'
import { addInvoices, correctInvoice, correctInvoiced } from './issuing'
import {
  addUpInvoices,
  keepInvoiced,
  keepTotals,
  lockAppliedLines,
  tellStatements,
} from './keeping'
import {
  INVOICE_APPLICATION_PATH,
  invoiceApplicationApproval,
  invoiceApplicationFlow,
  invoiceApplications,
  INVOICE_PATH,
  INVOICE_TYPE,
  invoices,
} from './records'
import { seedInvoicing } from './seed'
import { applicationRow, applicationView } from './views'

/**
 * Applications to invoice statements, and the invoices that are issued against them. An application
 * has no lines of its own: it shows its statements', and locks them once it is submitted. What
 * counts as invoiced is the sum of its invoices and a correction by hand; `keepInvoiced` refuses
 * any change that would take that below 0 or above the total.
 *
 * An invoice that was cancelled or misplaced is corrected to 0. While nothing is invoiced, an
 * approved application can be reopened, and its statements corrected.
 */
export const invoicingArea: Area = {
  name: 'invoicing',
  routes: [
    post(`${STATEMENT_PATH}/invoiceApply/:ids`, prepareInvoiceApplication),
    post(`${STATEMENT_PATH}/getInvoiceInfo/:uuid`, (call) => ({
      steelCapitalInvoiceapply: readPrepared(call),
    })),
    post(INVOICE_APPLICATION_PATH, addInvoiceApplication),
    ...resource(INVOICE_APPLICATION_PATH, invoiceApplications, {
      list: { equal: ['invoiceType'], only: WITH_LINES, row: applicationRow },
      getVisible: applicationView,
      update: editInvoiceApplication,
    }),
    post(`${INVOICE_APPLICATION_PATH}/editResidue`, correctInvoiced),
    post(`${INVOICE_APPLICATION_PATH}/overInvoice/:id`, (call) => {
      invoiceApplicationFlow.move(call, invoiceApplications.own(call, call.path.id), 'close')
    }),

    // This list sends whatever was typed into its search as `applyId`.
    get(`${INVOICE_PATH}/list`, (call) =>
      listPage(call, invoices, { firm: call.firmId, search: filterText(call.input.applyId) }),
    ),
    get(`${INVOICE_PATH}/:id`, (call) => invoices.own(call, call.path.id)),
    post(INVOICE_PATH, addInvoices),
    put(INVOICE_PATH, correctInvoice),
  ],
  approvals: [invoiceApplicationApproval],
  follows: [
    follow(lineKind(), lockAppliedLines),
    follow(statements, keepTotals),
    follow(invoices, addUpInvoices),
    follow(invoiceApplications, keepInvoiced),
    follow(invoiceApplications, tellStatements),
  ],
  dictionaries: {
    invoice_apply_status: [
      [INVOICING.draft, '待提交', 'primary'],
      [INVOICING.inApproval, '审批中', 'warning'],
      [INVOICING.rejected, '已驳回', 'danger'],
      [INVOICING.approved, '待开票', 'primary'],
      [INVOICING.underWay, '开票中', 'primary'],
      [INVOICING.closed, '开票完成', 'success'],
      [INVOICING.inModificationApproval, '修改审批中', 'warning'],
      [INVOICING.reopened, '待修改', 'info'],
    ],
    invoice_type: [
      [INVOICE_TYPE.special, '增值税专用发票', 'primary'],
      [INVOICE_TYPE.ordinary, '增值税普通发票', 'primary'],
    ],
  },
  seed: seedInvoicing,
}
