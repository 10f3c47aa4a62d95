import { PEOPLE } from '@server/service/account/seed'
import { Phone } from '../../../tests/support/phone'
import type { Measure } from '../measure'

/** All the script and style that is fetched until the home page is painted, as it travels. */
export default (async ({ browser, server }) => {
  const { page } = await Phone.start(browser, server, PEOPLE.trader)
  await page.getByText('采购订单').first().waitFor()
  const sizes = await page.evaluate(() =>
    (performance.getEntriesByType('resource') as PerformanceResourceTiming[])
      .filter(({ name }) => /\.(js|css)$/.test(name))
      .map((file) => file.encodedBodySize),
  )
  await page.context().close()

  const value = sizes.reduce((total, size) => total + size) / 1000
  return [{ name: 'first screen, compressed script and style', value, unit: 'KB', atMost: 100 }]
}) satisfies Measure
