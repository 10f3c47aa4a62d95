import { today } from '@common/days'
import type { OfficeForm, OfficeValues } from '@common/office'
import {
  EXPENSE_REQUEST,
  INVOICE_REQUEST,
  PAYMENT_REQUEST,
  SEAL_REQUEST,
  type OfficeKind,
} from '@common/office-forms'
import type { ApiResult, Id } from '@common/protocol'
import * as api from '@/api/office'
import type { ListSource } from '@/composables/usePagedList'

/** A kind of office form with its pages and calls. */
export interface FormKind extends OfficeKind {
  /** Below /pages/; holds "index" (the form itself), "list" and "detail". */
  folder: 'invoice' | 'payapproval' | 'expense' | 'seal'
  add(form: object): Promise<ApiResult>
  update(form: object): Promise<ApiResult>
  get(id: Id): Promise<ApiResult<OfficeForm>>
  list: ListSource<OfficeForm>
  /** What a new form holds beside its empty fields. */
  preset?(): OfficeValues
  /** The only item cannot be deleted; this keeps its "删除" in sight, greyed. */
  alwaysShowsRemove?: boolean
  toasts?: { added: string; updated: string }
}

export const INVOICE_KIND: FormKind = {
  ...INVOICE_REQUEST,
  folder: 'invoice',
  add: api.addRise,
  update: api.updateRise,
  get: api.getRise,
  list: api.listRise,
  preset: () => ({ invoiceName: '' }),
  alwaysShowsRemove: true,
}

export const PAYMENT_KIND: FormKind = {
  ...PAYMENT_REQUEST,
  folder: 'payapproval',
  add: api.addPayment,
  update: api.updatePayment,
  get: api.getPayment,
  list: api.listPayment,
  preset: () => ({ paymentTime: today() }),
}

export const EXPENSE_KIND: FormKind = {
  ...EXPENSE_REQUEST,
  folder: 'expense',
  add: api.addExpense,
  update: api.updateExpense,
  get: api.getExpense,
  list: api.listExpense,
  toasts: { added: '新增成功', updated: '修改成功' },
}

export const SEAL_KIND: FormKind = {
  ...SEAL_REQUEST,
  folder: 'seal',
  add: api.sealAdd,
  update: api.sealEdit,
  get: api.sealDetail,
  list: api.sealList,
}

export const kindOfType = (type: Id) =>
  [INVOICE_KIND, PAYMENT_KIND, EXPENSE_KIND, SEAL_KIND].find((kind) => kind.type === Number(type))

/** The query `type` of a detail page that was opened from the approval centre. */
export const FROM_CENTRE = '2'
