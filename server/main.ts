/*
 * Reads the settings, opens the port and prints where the server runs; a failure on the way ends
 * the process with code 1. The time zone import stands first, so it is evaluated before the
 * modules below it.
 */
import './time-zone'
import { createApp } from './app'
import { readSettings } from './settings'

async function start() {
  const settings = readSettings()
  const { app, service } = await createApp(settings)
  const address = await app.listen({ port: settings.port, host: settings.host })
  return { app, address, description: await service.describe() }
}

function giveUp({ code, message, cause }: NodeJS.ErrnoException): never {
  const advice =
    code === 'EADDRINUSE'
      ? '. Kestrine may still be running: stop it, or set PORT to a free one.'
      : ''
  console.error(`Kestrine cannot start: ${message}${advice}`)
  if (cause) console.error(cause)
  process.exit(1)
}

const { app, address, description } = await start().catch(giveUp)

console.log(`Kestrine is running at ${address}\n\n${description}\n`)

// After the first signal Node's default returns, so repeating it ends the process even if closing
// hangs.
for (const signal of ['SIGINT', 'SIGTERM']) process.once(signal, () => app.close())
