import { PEOPLE } from '@server/service/account/seed'
import { Phone } from '../../../tests/support/phone'
import { median, slowDown, tapToFrame, type Measure } from '../measure'

const ENTRY = '我的供应商'
const ROUTE = '/pages/maillist/supplier-list'

/** A list opened from the contacts tab, each time on a phone that has never fetched its code. */
export default (async ({ browser, server }) => {
  const opening = (content: string) =>
    median(5, async () => {
      const { page, screen } = await Phone.start(
        browser,
        server,
        PEOPLE.trader,
        '/pages/maillist/maillist',
      )
      await page.waitForLoadState('networkidle')
      await slowDown(page)
      const entry = screen.getByText(ENTRY, { exact: true })
      const time = await tapToFrame(entry, `[data-route="${ROUTE}"] ${content}`)
      await page.context().close()
      return time
    })

  return [
    {
      name: "tap to a new page's first content, slowed 4×",
      value: await opening('main *'),
      unit: 'ms',
      atMost: 100,
    },
    {
      name: 'tap to its rows from the service, slowed 4×',
      value: await opening('.paged-row'),
      unit: 'ms',
    },
  ]
}) satisfies Measure
