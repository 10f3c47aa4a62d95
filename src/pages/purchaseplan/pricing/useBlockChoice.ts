import { computed, ref, watch } from 'vue'
import { isYes } from '@common/flag'
import type { SupplierBlock } from '@common/price-check'
import { isInUse, type PricingLine } from '@common/priced-line'

export const isConfirmed = (line: PricingLine) => isYes(line.gray) && isInUse(line)

/** The lines of a block that are ticked to be bought. A block that is read anew has none. */
export function useBlockChoice(block: () => SupplierBlock) {
  const ticked = ref(new Set<PricingLine>())
  watch(block, () => ticked.value.clear())

  const eligible = computed(() => block().itemList.filter(isConfirmed))
  const chosen = computed(() => eligible.value.filter((line) => ticked.value.has(line)))
  const allChosen = computed(
    () => !!chosen.value.length && chosen.value.length === eligible.value.length,
  )

  function choose(line: PricingLine) {
    if (!ticked.value.delete(line)) ticked.value.add(line)
  }

  const chooseAll = () => (ticked.value = new Set(allChosen.value ? [] : eligible.value))

  return { chosen, allChosen, choose, chooseAll }
}
