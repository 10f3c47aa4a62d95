import { pick } from '@common/loose'
import type { ApiResult } from '@common/protocol'
import type { Bill } from '@common/sales-bill'
import { PRICE_PARTS } from '@common/sales-line'
import type { salesBills } from '@/api/bills'
import { useSave } from '@/composables/useSave'

const CHANGED = { code: 500, msg: '对账单已有变动，请核对后重新确认', data: null }

/** What a confirmation agrees to, as one text to compare. */
const termsOf = ({ remark, itemList }: Bill) =>
  JSON.stringify([remark, itemList?.map((line) => pick(line, ['statementWeight', ...PRICE_PARTS]))])

/** Confirming and returning a sent bill, under the seller's path or the customer's. */
export const useBillAnswers = (
  calls: typeof salesBills,
  id: string,
  reload: () => unknown,
  /** Said with the question whether to confirm. */
  warning?: string,
) => ({
  confirm: useSave<ApiResult, [shown: Bill]>({
    question: { title: '是否确认对账单？', text: warning },
    // The call names only the bill, which may have been recalled, changed and sent again since.
    async send(shown) {
      const current = await calls.getSalesbill(id)
      if (current.code !== 200) return current
      if (termsOf(current.data) === termsOf(shown)) return calls.confirmSalesbill(id)
      await reload()
      return CHANGED
    },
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
