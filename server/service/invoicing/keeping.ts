import { INVOICING, INVOICING_EDITABLE } from '@common/invoicing'
import { STATEMENT_LINES } from '@common/statement'
import type { Context } from '../core/call'
import { insist } from '../core/fields'
import type { StoredLine } from '../goods-lines/lines'
import { statements, type StoredStatement } from '../statements/records'
import { applications, type Application } from './records'
import { statementsOf, statementTotals } from './views'

/** The lines of a statement are also those of its application, which its approvers rely on. */
export function lockAppliedLines(context: Context, line: StoredLine<object>) {
  if (line.bissinessType !== STATEMENT_LINES) return
  const { applyId } = statements.get(context, line.bissinessId)
  const isOpen = !applyId || INVOICING_EDITABLE.includes(applications.get(context, applyId).status)
  insist([[isOpen, '该结算单的开票申请已提交审批，不能修改']])
}

export function keepTotals(context: Context, { applyId }: StoredStatement) {
  if (!applyId) return
  const application = applications.get(context, applyId)
  const totals = statementTotals(statementsOf(context, application))
  const isSame =
    totals.totalWeight === application.totalWeight &&
    totals.invoiceTotalPrice === application.invoiceTotalPrice
  if (!isSame) applications.update(context, application, totals)
}

/** Whichever of its figures has changed, what is invoiced stays within the application's total. */
export function keepInvoiced(context: Context, application: Application) {
  const { status, invoiceAlreadyAmount, invoiceResidue, invoiceTotalPrice } = application
  insist([
    [invoiceAlreadyAmount >= 0, '已开票金额不能小于0'],
    [
      invoiceResidue >= 0,
      `已开票金额${invoiceAlreadyAmount}元不能大于含税额${invoiceTotalPrice}元`,
    ],
  ])
  if (status === INVOICING.approved && invoiceAlreadyAmount > 0) {
    applications.update(context, application, { status: INVOICING.underWay })
  }
}
