import type { ServiceContext } from './core/area'
import type { Dispatch } from './core/call'
import { createDemo } from './core/demo'
import { overPastWeeks } from './core/demo-clock'
import { Kind } from './core/kind'

/** Its one record is stored with the first content: a database without it is still new. */
const setups = new Kind<object>('setup', { label: '初始数据' })

/** Runs the seeds of all areas, and tells `onSaved` of each of their calls that wrote something. */
async function runSeeds(context: ServiceContext, dispatch: Dispatch, onSaved: () => void) {
  const demo = createDemo(context, async (record) => {
    const writesBefore = context.store.writes()
    const reply = await dispatch(record)
    if (context.store.writes() > writesBefore) onSaved()
    return reply
  })
  for (const { name, seed } of context.areas) {
    try {
      await seed?.(demo)
    } catch (cause) {
      throw new Error(`The demo records of ${name} are at fault`, { cause })
    }
  }
}

/** A rehearsal counts the seeds' steps, so that they can be spread evenly over the past weeks. */
async function makeDemoBusiness(context: ServiceContext, dispatch: Dispatch) {
  let steps = 0
  await context.store.rehearse(() => runSeeds(context, dispatch, () => steps++))
  await overPastWeeks(steps, (tick) => runSeeds(context, dispatch, tick))
}

/** Brings the reference data up to date, and gives a new database its demo; all of it or nothing. */
export const setUp = (context: ServiceContext, dispatch: Dispatch) =>
  context.store.batch(async () => {
    for (const area of context.areas) area.reference?.(context)
    if (setups.count(context)) return
    if (context.settings.demo) await makeDemoBusiness(context, dispatch)
    setups.insert(context, {})
  })
