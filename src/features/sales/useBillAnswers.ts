import type { salesBills } from '@/api/bills'
import { useSave } from '@/composables/useSave'

/** Confirming and returning a sent bill, under the seller's path or the customer's. */
export const useBillAnswers = (calls: typeof salesBills, id: string, reload: () => unknown) => ({
  confirm: useSave({
    question: { title: '是否确认对账单？' },
    send: () => calls.confirmSalesbill(id),
    success: '确认成功',
    refused: '确认失败',
    after: reload,
  }).save,

  sendBack: useSave({
    question: { title: '是否确认退回对账单？' },
    send: () => calls.backSalesbill(id),
    success: '退回成功',
    refused: '退回失败',
    after: reload,
  }).save,
})
