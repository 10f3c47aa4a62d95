import { ref } from 'vue'
import type { Partner } from '@common/company'
import { YES } from '@common/flag'
import { blankLine, isLive, type BlockDraft } from '@common/price-check'
import { pricedContent, type PricingLine } from '@common/priced-line'
import type { Id } from '@common/protocol'
import { onLineEdited, openLineEditor } from '@/composables/useLineEditor'
import { useUnsaved } from '@/composables/useUnsaved'
import { confirm, toastSuccess } from '@/kit/feedback'
import type { PlanWithContract } from '../plan/readPlan'

const REMOVAL = { title: '提示', text: '确认删除,是否继续？', confirmText: '确认', deletes: true }

/** The supplier blocks on the form of a new price check, or of the stored one `pricingId`. */
export function useBlockDrafts(plan: PlanWithContract, stored: BlockDraft[], pricingId?: Id) {
  /** Deleted blocks that the service has to hear of stay in their places. */
  const blocks = ref([...stored])

  const unsaved = useUnsaved()

  function append(itemList: PricingLine[]) {
    const added = pricingId ? { pricingId, newsAdd: true } : {}
    const block = { ...added, planId: plan.id, supplierId: null, remark: '', itemList }
    blocks.value.push(block)
    return block
  }

  function appendBlank() {
    const periods = plan.contract?.steelContractPricing ?? []
    return append(plan.itemList.map((line) => blankLine(plan, line, periods)))
  }

  const addBlock = () => unsaved.toggle(appendBlank())
  const copyLastBlock = () =>
    unsaved.toggle(append(blocks.value.filter(isLive).at(-1)!.itemList.map(pricedContent)))

  const takeSupplier = (block: BlockDraft, { id, entName }: Partner) =>
    Object.assign(block, { supplierId: id, memberFullname: entName })

  async function removeBlock(block: BlockDraft) {
    if (!(await confirm(pricingId ? { text: '确认删除, 是否继续?', deletes: true } : REMOVAL)))
      return
    if (block.id) block.removed = YES
    else blocks.value = blocks.value.filter((other) => other !== block)
    unsaved.toggle(block)
    if (pricingId) toastSuccess('删除成功')
  }

  async function removeLine(block: BlockDraft, at: number) {
    const line = block.itemList[at]
    if (!(await confirm(REMOVAL))) return
    block.itemList = block.itemList.filter((other) => other !== line)
    unsaved.toggle(line)
  }

  const editLine = (cIndex: number, pid: number) =>
    openLineEditor('/pages/purchaseplan/purchase-addproduct', blocks.value[cIndex].itemList[pid], {
      cIndex,
      pid,
    })

  onLineEdited('updateData', ({ cIndex, pid, ...line }) => {
    blocks.value[Number(cIndex)].itemList[Number(pid)] = line
  })

  if (!pricingId) appendBlank()
  return { blocks, addBlock, copyLastBlock, takeSupplier, removeBlock, removeLine, editLine }
}
