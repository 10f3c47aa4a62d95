import type { Settings } from '../settings'
import { areas } from './areas'
import type { Context } from './core/call'
import { createDemo, type Demo } from './core/demo'
import { createDispatcher } from './core/dispatch'
import { Kind } from './core/kind'
import { Store } from './core/store'

const seeded = new Kind<{ area: string }>('seeded', { label: '初始数据', indexes: ['area'] })

/** Seeds the areas that this database has not met yet, each whole or not at all. */
async function seedAreas(demo: Demo) {
  const { context } = demo
  for (const { name, seed } of context.areas) {
    if (!seed || seeded.first(context, { area: name })) continue
    await context.store.batch(async () => {
      await seed(demo)
      seeded.insert(context, { area: name })
    })
  }
}

/** The embedded business service over the database in `file`. */
export async function createService(
  settings: Settings,
  file: string,
  notify: Context['notify'] = () => {},
) {
  const context: Context = { store: new Store(file), settings, areas, notify }
  const dispatch = createDispatcher(context)
  const demo = createDemo(context, dispatch)
  await seedAreas(demo)
  return { context, dispatch, demo, close: () => context.store.close() }
}

export type Service = Awaited<ReturnType<typeof createService>>
