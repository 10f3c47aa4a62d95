import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterAll, afterEach, beforeEach } from 'vitest'
import { copyDemoDatabase } from '../../tests/support/demo-database'
import { readSettings } from '../settings'
import { createService } from '.'
import { PEOPLE } from './account/seed'

/**
 * A service over a copy of the demo database, and the demo people as its callers. Call it at the top of a test
 * file; what one test writes is gone before the next. `seedHere` is for a test that watches the seeds.
 */
export async function testService(env: NodeJS.ProcessEnv = {}, { seedHere = false } = {}) {
  const frames: { userId: number; frame: object }[] = []
  const settings = readSettings({ DEMO_CODE: '1234', ...env })
  const folder = mkdtempSync(join(tmpdir(), 'kestrine-'))
  const file = seedHere ? ':memory:' : copyDemoDatabase(folder)
  const service = await createService(settings, file, (userId, frame) =>
    frames.push({ userId, frame }),
  )
  const { store } = service.context

  beforeEach(() => {
    frames.length = 0
    store.sql('BEGIN').run()
  })
  afterEach(() => void store.sql('ROLLBACK').run())
  afterAll(() => {
    service.close()
    rmSync(folder, { recursive: true })
  })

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
