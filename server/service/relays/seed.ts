/*
 * Leaves one relay sent, one quoted and one open, by pushing three different plans to the same
 * supplier. The first plan is made here, while the other two must already have been seeded.
 */
import { RELAY } from '@common/relay'
import { PEOPLE } from '../account/seed'
import { CONTRACTS } from '../contracts/seed'
import type { Demo } from '../core/demo'
import { demoPlan, makePlan } from '../plans/demo'
import { PLANS, SITES } from '../plans/seed'
import { demoRelay } from './demo'

export async function seedRelays(demo: Demo) {
  const trader = demo.as(PEOPLE.trader)
  const quoted = await makePlan(trader, {
    name: '学校操场看台钢筋询价',
    contractCode: CONTRACTS.rebar,
    sites: [SITES.school],
  })
  await demoRelay(demo, quoted, RELAY.sent)
  await demoRelay(demo, demoPlan(trader, PLANS.secondSections), RELAY.quoted)
  await demoRelay(demo, demoPlan(trader, PLANS.plate))
}
