import { shallowRef, type Ref } from 'vue'
import type { DictEntry } from '@common/dictionary'
import { getDicts } from '@/api/dict'
import { isOutOfReach } from '@/api/request'
import { appEvents } from '@/kit/events'

const known = new Map<string, Ref<DictEntry[]>>()
const asked = new Set<string>()
/** Those that the service was not there to answer. Others may be empty for good. */
const missed = new Set<string>()

function read(type: string, entries: Ref<DictEntry[]>) {
  if (entries.value.length || asked.has(type)) return
  asked.add(type)
  getDicts(type)
    .then(({ data }) => (entries.value = data))
    // The page's own read reports the trouble.
    .catch(() => {})
    .finally(() => {
      asked.delete(type)
      if (isOutOfReach()) missed.add(type)
    })
}

appEvents.on('answeredAgain', () => {
  const types = [...missed]
  missed.clear()
  for (const type of types) read(type, known.get(type)!)
})

/** The entries of a dictionary, empty until they arrive. Once read, all pages share them. */
export function useDict(type: string): Readonly<Ref<DictEntry[]>> {
  const entries = known.get(type) ?? shallowRef([])
  known.set(type, entries)
  read(type, entries)
  return entries
}
