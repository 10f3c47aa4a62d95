import { median, phoneAtRest, slowDown, tapToFrame, type Measure } from '../measure'

const SUPPLIERS = '[data-route="/pages/maillist/supplier-list"]'
const PLANS = '[data-route="/pages/purchaseplan/purchaseplan-list"]'

/** Pages opened on a phone that has never fetched their code. */
export default (async (bench) => {
  const opening = (tab: string | undefined, entry: string, content: string) =>
    median(5, async () => {
      const { page, screen } = await phoneAtRest(bench, tab)
      await slowDown(page)
      const time = await tapToFrame(screen.getByText(entry).first(), content)
      await page.context().close()
      return time
    })

  return [
    {
      name: "tap to a new page's first content, slowed 4×",
      value: await opening('通讯录', '我的供应商', `${SUPPLIERS} main *`),
      unit: 'ms',
      atMost: 100,
    },
    {
      name: 'tap to its rows from the service, slowed 4×',
      value: await opening('通讯录', '我的供应商', `${SUPPLIERS} .paged-row`),
      unit: 'ms',
    },
    {
      name: 'the very first tap, which fetches the shared machines too, slowed 4×',
      value: await opening(undefined, '采购计划', `${PLANS} main *`),
      unit: 'ms',
      atMost: 100,
    },
  ]
}) satisfies Measure
