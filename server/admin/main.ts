/*
 * Runs one admin command from the shell and prints its answer, or prints the message of whatever
 * was thrown to the error output. The store is opened only once the settings and the file have
 * passed their checks, and is closed however the command ends.
 */
import '../time-zone'
import { existsSync } from 'node:fs'
import { areas } from '../service/areas'
import { refuse } from '../service/core/reply'
import { Store } from '../service/core/store'
import { databaseFile, readSettings } from '../settings'
import { HELP, runCommand } from './commands'

function answer(words: string[]) {
  if (!words.length || ['help', '--help', '-h'].includes(words[0])) return HELP

  const settings = readSettings()
  const file = databaseFile(settings)
  if (settings.serviceUrl) refuse('SERVICE_URL is set: use the back office of that service.')
  if (!existsSync(file)) refuse(`There is no ${file}. Start the server once, or set DATA_DIR.`)

  const store = new Store(file, { mayUpdate: false })
  try {
    return runCommand({ store, settings, areas, notify: () => {} }, words)
  } finally {
    store.close()
  }
}

try {
  console.log(answer(process.argv.slice(2)))
} catch (error) {
  console.error((error as Error).message)
  // Unlike `process.exit`, this lets pending output be written first.
  process.exitCode = 1
}
