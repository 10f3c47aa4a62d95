import type { Id, ListQuery } from '@common/protocol'
import type { Relay, RelayRow } from '@common/relay'
import { del, get, list, path, post, put } from './request'
import { withLists } from './with-lists'

const BASE = '/steel/purchase/planrelay'

export const listReceivePlanrelay = (query: ListQuery) =>
  list<RelayRow>(`${BASE}/receivelist`, query)
export const listSendPlanrelay = (query: ListQuery) => list<RelayRow>(`${BASE}/sendlist`, query)
export const listPlanrelay = (query: ListQuery) => list<RelayRow>(`${BASE}/list`, query)
export const getPlanrelay = (relayId: Id) =>
  withLists(get<Relay>(BASE + path`/${relayId}`), { itemList: [] })
export const addPlanrelay = (relay: Partial<Relay>) => post(BASE, relay)
/** Saves the supplier's quote. */
export const updatePlanrelay = (relay: Relay) => put(BASE, relay)
/** Sends the saved quote to the buyer. */
export const confirmPlanrelay = (relayId: Id) => post(BASE + path`/confirmPlanrelay/${relayId}`)
export const delPlanrelay = (relayId: Id) => del(BASE + path`/${relayId}`)
