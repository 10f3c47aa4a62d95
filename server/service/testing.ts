import { afterAll, afterEach, beforeEach } from 'vitest'
import { readSettings } from '../settings'
import { createService } from '.'
import { PEOPLE } from './account/seed'

/**
 * A seeded service in memory, and the demo people as its callers. Call it at the top of a test
 * file; what one test writes is gone before the next.
 */
export async function testService(env: NodeJS.ProcessEnv = {}) {
  const frames: { userId: number; frame: object }[] = []
  const settings = readSettings({ DEMO_CODE: '1234', ...env })
  const service = await createService(settings, ':memory:', (userId, frame) =>
    frames.push({ userId, frame }),
  )
  const { store } = service.context

  beforeEach(() => {
    frames.length = 0
    store.sql('BEGIN').run()
  })
  afterEach(() => void store.sql('ROLLBACK').run())
  afterAll(service.close)

  const { as } = service.demo
  return {
    ...service,
    frames,
    trader: as(PEOPLE.trader),
    manager: as(PEOPLE.manager),
    director: as(PEOPLE.director),
    supplierTrader: as(PEOPLE.supplierTrader),
    supplierManager: as(PEOPLE.supplierManager),
    newcomer: as(PEOPLE.newcomer),
  }
}
