/*
 * Gives testActions the pages for transport, plans, price checks, relays and shipping notices.
 * Beyond the page and the kind, some entries set the query, the buttons to look at, or the people
 * who act.
 */
import { PLAN } from '@common/plan'
import { pricingKey } from '@common/price-check'
import { RELAY } from '@common/relay'
import { REQUIREMENT } from '@common/requirement'
import { SHIPPING_NOTICE } from '@common/shipping-notice'
import { plans, priceChecks } from '@server/service/plans/records'
import type { PriceCheck } from '@server/service/pricing/records'
import { relays } from '@server/service/relays/records'
import { shippingNotices } from '@server/service/shipping-notices/records'
import { requirements } from '@server/service/transport/records'
import { waybills } from '@server/service/waybills/records'
import { shown, supplierManager, supplierTrader, testActions } from '../../../tests/support/actions'

testActions([
  {
    page: 'express/orderneeds-detail/orderneeds-detail',
    kind: requirements,
    ends: [REQUIREMENT.finished],
  },
  {
    page: 'express/express-detail/express-detail',
    kind: waybills,
    query: ({ id }) => ({ orderId: String(id) }),
  },
  { page: 'purchaseplan/purchaseplan-detail', kind: plans },
  {
    page: 'purchaseplan/checkList/checkList',
    kind: priceChecks,
    // A pricing key is comma-separated text. The list page takes its first part, while the detail
    // page below takes the whole key.
    query: (check) => ({ id: pricingKey(check as PriceCheck).split(',')[0] }),
    // The list may show several cards, so a button counts when its card's text contains this
    // check's id. The match is by substring: id 12 would also accept a card that shows 123.
    buttons: ({ id }) =>
      shown('.list-card button').filter((button) =>
        button.closest('.list-card')!.textContent.includes(String(id)),
      ),
  },
  {
    page: 'purchaseplan/checkList/checkList-detail',
    kind: priceChecks,
    query: (check) => ({ id: pricingKey(check as PriceCheck), status: String(check.status) }),
    buttons: () => shown('.supplier-block button, .page-footer button'),
    // It is edited and submitted again from its list.
    ends: [PLAN.rejected],
  },
  {
    page: 'purchaseplan/guanlian-detail',
    kind: relays,
    scope: { otherFirm: supplierTrader.call.firmId },
    people: [supplierTrader, supplierManager],
    ends: [RELAY.sent],
  },
  {
    page: 'purchase/shippingnotice/detail',
    kind: shippingNotices,
    ends: [SHIPPING_NOTICE.approved],
  },
])
