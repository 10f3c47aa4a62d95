/*
 * Keeps the ticks as a set of ids, and derives from it and the confirmed lines what is chosen. Ids
 * still match when the block is replaced by new objects.
 */
import { computed, ref, watch } from 'vue'
import { isYes } from '@common/flag'
import type { SupplierBlock } from '@common/price-check'
import { isInUse, type PricingLine } from '@common/priced-line'

export const isConfirmed = (line: PricingLine) => isYes(line.gray) && isInUse(line)

const idOf = ({ id }: PricingLine) => id

/** The lines of a block that are ticked to be bought. A tick stays while its line can be. */
export function useBlockChoice(block: () => SupplierBlock) {
  const ticked = ref(new Set<PricingLine['id']>())
  const eligible = computed(() => block().itemList.filter(isConfirmed))
  const chosen = computed(() => eligible.value.filter(({ id }) => ticked.value.has(id)))
  // Forgets the ticks of lines that have dropped out, which would otherwise return ticked.
  watch(eligible, () => (ticked.value = new Set(chosen.value.map(idOf))))

  // Without the first check, a block with nothing eligible would count as fully chosen, 0 of 0.
  const allChosen = computed(
    () => !!chosen.value.length && chosen.value.length === eligible.value.length,
  )

  function choose(line: PricingLine) {
    // delete answers whether the id was there, so this adds it only if it was not.
    if (!ticked.value.delete(line.id)) ticked.value.add(line.id)
  }

  const chooseAll = () => (ticked.value = new Set(allChosen.value ? [] : eligible.value.map(idOf)))

  return { chosen, allChosen, choose, chooseAll }
}
