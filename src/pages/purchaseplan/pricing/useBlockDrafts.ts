/*
 * Holds the supplier blocks that the form edits and the actions on them. New and copied blocks are
 * built by one function, so they have the same shape, and a stored check adds its id to them. A
 * line is edited on another page: its position travels there and comes back with the result, which
 * then replaces the line at that position.
 */
import { ref } from 'vue'
import type { Partner } from '@common/company'
import { blankLine, isLive, type BlockDraft } from '@common/price-check'
import { pricedContent, type PricingLine } from '@common/priced-line'
import type { Id } from '@common/protocol'
import { useFormRows } from '@/composables/useFormRows'
import { onLineEdited, openLineEditor } from '@/composables/useLineEditor'
import { toastSuccess } from '@/kit/feedback'
import type { PlanWithContract } from '../plan/readPlan'

export const REMOVAL = {
  title: '提示',
  text: '确认删除,是否继续？',
  confirmText: '确认',
  deletes: true,
}

/** The supplier blocks on the form of a new price check, or of the stored one `pricingId`. */
export function useBlockDrafts(plan: PlanWithContract, stored: BlockDraft[], pricingId?: Id) {
  /** Deleted blocks that the service has to hear of stay in their places. */
  const blocks = ref([...stored])

  const { add, remove: removeBlock } = useFormRows(() => blocks.value, {
    question: pricingId ? { text: '确认删除, 是否继续?', deletes: true } : REMOVAL,
    // A block with an `id` is kept and marked, so the list can hold blocks that are no longer
    // live; positions count them too.
    staysMarked: ({ id }) => !!id,
    onRemoved: () => pricingId && toastSuccess('删除成功'),
  })

  function blockOf(itemList: PricingLine[]): BlockDraft {
    const added = pricingId ? { pricingId, newsAdd: true } : {}
    return { ...added, planId: plan.id, supplierId: null, remark: '', itemList }
  }

  function blankBlock() {
    const periods = plan.contract?.steelContractPricing ?? []
    return blockOf(plan.itemList.map((line) => blankLine(plan, line, periods)))
  }

  const addBlock = () => add(blankBlock())
  // Needs at least one live block, because the last one is read without a check.
  const copyLastBlock = () =>
    add(blockOf(blocks.value.filter(isLive).at(-1)!.itemList.map(pricedContent)))

  const takeSupplier = (block: BlockDraft, { id, entName }: Partner) =>
    Object.assign(block, { supplierId: id, memberFullname: entName })

  const editLine = (cIndex: number, pid: number) =>
    openLineEditor('/pages/purchaseplan/purchase-addproduct', blocks.value[cIndex].itemList[pid], {
      cIndex,
      pid,
    })

  // The position is split off before the line is stored, and converted because it may come back as
  // text.
  onLineEdited('updateData', ({ cIndex, pid, ...line }) => {
    blocks.value[Number(cIndex)].itemList[Number(pid)] = line
  })

  // A new check opens with one blank block; a stored one shows just what was handed in.
  if (!pricingId) blocks.value.push(blankBlock())
  return { blocks, addBlock, copyLastBlock, takeSupplier, removeBlock, editLine }
}
