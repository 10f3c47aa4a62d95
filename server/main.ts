import { createApp } from './app'
import { PEOPLE } from './service/account/seed'
import { readSettings } from './settings'

async function start() {
  const settings = readSettings()
  const app = await createApp(settings)
  const address = await app.listen({ port: settings.port, host: settings.host })
  return { settings, app, address }
}

function giveUp({ code, message }: NodeJS.ErrnoException): never {
  const advice = code === 'EADDRINUSE' ? '. Set PORT to a free one.' : ''
  console.error(`Kestrine cannot start: ${message}${advice}`)
  process.exit(1)
}

const { settings, app, address } = await start().catch(giveUp)

console.log(`Kestrine is running at ${address}`)
if (!settings.serviceUrl) {
  // A password that the deployment chose is a secret; the well-known default is not.
  const password = process.env.DEMO_PASSWORD ? 'as set in DEMO_PASSWORD' : settings.demoPassword
  console.log(`
Demo logins (password ${password}):
  buying firm     ${PEOPLE.trader} trader, ${PEOPLE.manager} manager, ${PEOPLE.director} director
  supplying firm  ${PEOPLE.supplierTrader} trader, ${PEOPLE.supplierManager} manager
  not certified   ${PEOPLE.newcomer}
`)
}

for (const signal of ['SIGINT', 'SIGTERM']) process.once(signal, () => app.close())
