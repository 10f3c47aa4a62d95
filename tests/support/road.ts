import { once } from 'node:events'
import { createServer, type AddressInfo } from 'node:net'
import { test as base, expect, type BrowserContextOptions } from '@playwright/test'
import { LooseService } from './loose-service'
import { Phone } from './phone'
import { TestServer } from './server'

export { PEOPLE } from '@server/service/account/seed'
export { expect }

interface Fixtures {
  /** `test.use({ loose: true })` puts a road behind `SERVICE_URL`; LOOSE=1 does so for all. */
  loose: boolean
  /** The service of such a road. */
  service: LooseService | undefined
  /** The server that holds the records: this one, or that behind the loose service. */
  embedded: TestServer
  /** `test.use({ demo: false })` starts a road on an empty database. */
  demo: boolean
  server: TestServer
  /** Hands a person their phone; a visitor's where nobody is named. */
  phoneOf(person?: string, route?: string, options?: BrowserContextOptions): Promise<Phone>
}

/** Such a service fetches the uploads, so the server has to know its own address beforehand. */
async function addressesFor(service: LooseService) {
  const probe = createServer().listen(0, '127.0.0.1')
  await once(probe, 'listening')
  const PORT = String((probe.address() as AddressInfo).port)
  await new Promise((resolve) => probe.close(resolve))
  return { SERVICE_URL: service.url, PORT, PUBLIC_URL: `http://127.0.0.1:${PORT}` }
}

/** Each road has a server and a database of its own. */
export const test = base.extend<Fixtures>({
  loose: [!!process.env.LOOSE, { option: true }],
  demo: [true, { option: true }],

  async service({ loose }, use) {
    const service = loose
      ? await new LooseService(await new TestServer().start()).start()
      : undefined
    await use(service)
    await service?.dispose()
  },

  async server({ service, demo }, use) {
    const server = await new TestServer({
      ...(service && (await addressesFor(service))),
      DEMO: demo ? 'on' : 'off',
    }).start()
    // Behind a loose service, the records are that service's.
    if (service) server.arrange = (make) => service.behind.arrange(make)
    await use(server)
    await server.dispose()
  },

  async embedded({ server, service }, use) {
    await use(service?.behind ?? server)
  },

  async phoneOf({ browser, server }, use) {
    const phones: Phone[] = []
    await use(async (person, route, options) => {
      phones.push(await Phone.start(browser, server, person, route, options))
      return phones.at(-1)!
    })
    for (const phone of phones) await phone.page.context().close()
    expect(phones.flatMap((phone) => phone.errors)).toEqual([])
  },
})
