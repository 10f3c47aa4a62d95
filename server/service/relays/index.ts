import { pick } from '@common/loose'
import { RELAY, type Relay, type RelayRow } from '@common/relay'
import type { Area } from '../core/area'
import type { Call } from '../core/call'
import { listPage, type Scope } from '../core/resource'
import { get, post, put } from '../core/route'
import { PLAN_PATH } from '../plans/records'
import { pushPlan } from './pushing'
import { saveQuote, sendQuote } from './quoting'
import { receivedRelay, RELAY_PATH as PATH, relays, type RelayRecord } from './records'
import { seedRelays } from './seed'

const row = (relay: RelayRecord): RelayRow => ({
  relayId: relay.id,
  ...pick(relay, ['status', 'createTenantName', 'receiveTenantName', 'preWeight']),
  ...pick(relay, ['createBy', 'createUserTel', 'createTime']),
})

const listOf = (call: Call, scope: Scope<RelayRecord>) => listPage(call, relays, scope, { row })

function show(call: Call): Relay {
  const relay = receivedRelay(call, call.path.id)
  return { ...row(relay), itemList: relay.itemList }
}

/**
 * A relay takes a plan's goods to a supplier, without their customer or selling price. Only the
 * supplier opens it. The quote that it sends back becomes a price check of the plan, which the
 * buyer completes before submitting it.
 */
export const relaysArea: Area = {
  name: 'relays',
  routes: [
    post(`${PLAN_PATH}/pushPlan`, pushPlan),
    get(`${PATH}/receivelist`, (call) => listOf(call, { otherFirm: call.firmId })),
    get(`${PATH}/sendlist`, (call) => listOf(call, { firm: call.firmId })),
    get(`${PATH}/:id`, show),
    put(PATH, saveQuote),
    post(`${PATH}/confirmPlanrelay/:id`, sendQuote),
  ],
  dictionaries: {
    ksn_relay_status: [
      [RELAY.open, '待报价', 'warning'],
      [RELAY.quoted, '报价待发送', 'primary'],
      [RELAY.sent, '报价已发送', 'success'],
    ],
  },
  // Nobody waits for a quote on a deleted plan; one that was sent stays as the supplier's record.
  onRemoved: (context, planId) =>
    relays.removeAll(context, { planId, status: [RELAY.open, RELAY.quoted] }),
  seed: seedRelays,
}
