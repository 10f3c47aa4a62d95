import { shallowRef, type Ref } from 'vue'
import type { DictEntry } from '@common/dictionary'
import { getDicts } from '@/api/dict'

const known = new Map<string, Ref<DictEntry[]>>()
const asked = new Set<string>()

/** The entries of a dictionary, empty until they arrive. Once read, all pages share them. */
export function useDict(type: string): Readonly<Ref<DictEntry[]>> {
  const entries = known.get(type) ?? shallowRef([])
  known.set(type, entries)
  if (!entries.value.length && !asked.has(type)) {
    asked.add(type)
    getDicts(type)
      .then(({ data }) => (entries.value = data))
      // Labels stay out until the next page asks; the page's own read reports the trouble.
      .catch(() => {})
      .finally(() => asked.delete(type))
  }
  return entries
}
