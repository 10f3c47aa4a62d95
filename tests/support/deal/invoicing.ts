import type { Phone } from '../phone'
import { SAMPLES } from '../samples'
import {
  approveTodo,
  chooseAction,
  confirmAction,
  openNewest,
  pick,
  sheetCloses,
  submitForApproval,
  tapAndConfirm,
} from '../steps'

// The steps of a deal from its statement to its invoices.

export const INVOICING_LIST = '/pages/billing/billing-list/billing-list'
const INVOICING_PAGE = '/pages/billing/billing-detail/billing-detail'

/** From a statement's page to the form of its application. */
export async function startInvoicing(phone: Phone) {
  await tapAndConfirm(phone, '申请开票')
  await phone.isAt('/pages/salesstatement/invoiceapply')
}

/** From that form to the list of applications, where the new one stands first. */
export async function saveInvoicing(phone: Phone) {
  await pick(phone, '请选择发票种类', ['增值税专用发票'])
  await phone.tap('保存提交')
  await phone.isAt(INVOICING_LIST)
}

/** From wherever the phone is. */
export const openNewestInvoicing = (phone: Phone) => openNewest(phone, '开票记录', INVOICING_PAGE)

/** The trader submits the newest application, and has it open again once all have adopted it. */
export async function approveInvoicing(trader: Phone, ...approvers: Phone[]) {
  await openNewestInvoicing(trader)
  await submitForApproval(trader)
  for (const [level, approver] of approvers.entries()) {
    await approveTodo(approver, '发票申请审批', `第${level + 1}级同意开票`)
  }
  await openNewestInvoicing(trader)
}

/** From an application's page to its filled sheet. */
export async function fillInvoice(phone: Phone, number: string, amount: string) {
  await chooseAction(phone, '操作', '上传发票')
  await phone.attach(SAMPLES.picture, phone.screen.locator('.bottom-sheet:visible'))
  await phone.type('请输入发票金额', amount)
  await phone.type('请输入发票号码', number)
}

export async function uploadInvoices(phone: Phone) {
  await phone.tap('确认上传')
  await sheetCloses(phone)
}

export async function closeInvoicing(phone: Phone) {
  await confirmAction(phone, '操作', '开票完成')
  await sheetCloses(phone)
}
