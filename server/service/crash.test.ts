/*
 * Hands a contract form to a child process that is killed by a signal, then reopens the same
 * database file to see which saves survived. The parent counts the goods lines first, and closes
 * its own service before the child gets the file.
 */
import { spawnSync } from 'node:child_process'
import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { expect, onTestFinished, test } from 'vitest'
import { copyDemoDatabase } from '../../tests/support/demo-database'
import { readSettings } from '../settings'
import { createService } from '.'
import { PEOPLE } from './account/seed'
import { contractForm, demoContract } from './contracts/demo'
import { contracts } from './contracts/records'
import { lineKind } from './goods-lines/lines'
import { PARTNERS } from './partners/seed'

test('a process that is killed in mid-save keeps the save before it, and nothing of that one', async () => {
  const folder = mkdtempSync(join(tmpdir(), 'kestrine-'))
  onTestFinished(() => rmSync(folder, { recursive: true }))
  const file = copyDemoDatabase(folder)

  const before = await createService(readSettings(), file)
  const lineCount = lineKind().count(before.context)
  const form = await contractForm(before.demo.as(PEOPLE.trader), {
    contractCode: '',
    contractName: '断电时的合同',
    partner: PARTNERS.customer,
    lines: [['螺纹钢 HRB400E Φ20 北辰钢铁', 2, 4000]],
  })
  before.close()

  const command = ['--import', 'tsx', 'tests/support/dying-save.ts', file, JSON.stringify(form)]
  // The signal is null when a child ends by itself, so one that finished or threw an error fails
  // here.
  expect(spawnSync(process.execPath, command, { stdio: 'inherit' }).signal).toBe('SIGKILL')

  const { context, demo, close } = await createService(readSettings(), file)
  // Vitest runs these hooks in reverse, so the database closes before its folder is removed.
  onTestFinished(() => void close())
  expect(demoContract(demo.as(PEOPLE.trader), 'WHOLE').totalPrice).toBe(8000)
  expect(contracts.all(context, { contractCode: 'HALF' })).toEqual([])
  // The one line of WHOLE, 2 × 4000; a line left over from HALF would make it two.
  expect(lineKind().count(context)).toBe(lineCount + 1)
}, 60_000)
