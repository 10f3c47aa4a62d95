/*
 * Puts the service together over one database file. The dispatcher and the demo actors are made
 * from the same context, and so work on the same store. The caller owns the result and must call
 * `close`, which closes that store.
 */
import type { Settings } from '../settings'
import { areas } from './areas'
import type { ServiceContext } from './core/area'
import { createDemo } from './core/demo'
import { createDispatcher } from './core/dispatch'
import { Store } from './core/store'
import { setUp } from './setup'

/** The embedded business service over the database in `file`. */
export async function createService(
  settings: Settings,
  file: string,
  notify: ServiceContext['notify'] = () => {},
) {
  const context: ServiceContext = { store: new Store(file), settings, areas, notify }
  const dispatch = createDispatcher(context)
  const demo = createDemo(context, dispatch)
  // Setup works through the dispatcher, and nobody gets the service before it is done.
  await setUp(context, dispatch)
  return { context, dispatch, demo, close: () => context.store.close() }
}

export type Service = Awaited<ReturnType<typeof createService>>
