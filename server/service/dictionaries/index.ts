import type { DictEntry } from '@common/dictionary'
import type { Area } from '../core/area'
import type { Context } from '../core/call'
import { loggedIn } from '../core/route'

/** The entries of a dictionary type, from the area that declares it. */
function dictEntries({ areas }: Context, type: string): DictEntry[] {
  const declared = areas.flatMap((area) => Object.entries(area.dictionaries ?? {}))
  const entries = declared.find(([name]) => name === type)?.[1] ?? []
  return entries.map(([value, dictLabel, listClass = 'default'], index) => ({
    dictLabel,
    dictValue: String(value),
    listClass,
    // Some forms send an entry's `dictSort` as the chosen value.
    dictSort: typeof value === 'number' ? value : index,
  }))
}

/** Hands out the `dictionaries` of all areas: the labels of states, types and choices. */
export const dictionariesArea: Area = {
  name: 'dictionaries',
  routes: [
    loggedIn.get('/system/dict/data/type/:type', (call) => dictEntries(call, call.path.type)),
  ],
}
