import { shallowRef, watch, type Ref } from 'vue'
import type { DictEntry } from '@common/dictionary'
import { UNREADABLE } from '@common/protocol'
import { getDicts } from '@/api/dict'
import { appEvents } from '@/kit/events'
import { topPage } from '@/kit/stack'

const known = new Map<string, Ref<DictEntry[]>>()
const asked = new Set<string>()
/** Those that could not be read. Others may be empty for good. */
const missed = new Set<string>()

function read(type: string, entries: Ref<DictEntry[]>) {
  if (entries.value.length || asked.has(type)) return
  asked.add(type)
  missed.delete(type)
  getDicts(type)
    .then(({ code, data }) => {
      if (code === UNREADABLE) missed.add(type)
      entries.value = data
    })
    // The page's own read reports the trouble.
    .catch(() => missed.add(type))
    .finally(() => asked.delete(type))
}

function readMissed() {
  for (const type of missed) read(type, known.get(type)!)
}
appEvents.on('answeredAgain', readMissed)
appEvents.on('reconnected', readMissed)
// Another window may have logged in since.
watch(topPage, readMissed)

/** The entries of a dictionary, empty until they arrive. Once read, all pages share them. */
export function useDict(type: string): Readonly<Ref<DictEntry[]>> {
  const entries = known.get(type) ?? shallowRef([])
  known.set(type, entries)
  read(type, entries)
  return entries
}
