import { test as base, expect, type BrowserContextOptions } from '@playwright/test'
import { Phone } from './phone'
import { TestServer } from './server'

export { PEOPLE } from '@server/service/account/seed'
export { expect }

interface Fixtures {
  server: TestServer
  /** Hands a person their phone; a visitor's where nobody is named. */
  phoneOf(person?: string, route?: string, options?: BrowserContextOptions): Promise<Phone>
}

/** Each road has a server and a database of its own. */
export const test = base.extend<Fixtures>({
  // eslint-disable-next-line no-empty-pattern -- Playwright reads the fixtures off this pattern
  async server({}, use) {
    const server = await new TestServer().start()
    await use(server)
    await server.dispose()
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
