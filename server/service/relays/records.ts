import { RELAY, type Relay } from '@common/relay'
import type { Call } from '../core/call'
import { defineFlow } from '../core/flow'
import { FirmKind, type Owned } from '../core/kind'
import { refuse } from '../core/reply'

export const RELAY_PATH = '/steel/purchase/planrelay'

interface RelayFields extends Omit<Relay, 'relayId' | 'createTime'> {
  planId: number
  supplierId: number
  /** The supplier's contact, where one was named. */
  userId: number | null
}

export type RelayRecord = Owned<RelayFields>

/** A relay belongs to the buyer; the supplier is its other firm. */
export const relays = new FirmKind<RelayFields>('planrelay', {
  label: '关联计划',
  indexes: ['planId'],
})

const { open, quoted, sent } = RELAY

export const relayFlow = defineFlow(relays, {
  quote: { from: [open, quoted], to: quoted, by: 'otherFirm', refusal: '报价已发送，不能修改' },
  send: { from: [quoted], to: sent, by: 'otherFirm', refusal: '没有待发送的报价' },
})

/** Only the supplier opens a relay: the buyer must not read a quote before it is sent. */
export function receivedRelay(call: Call, id: unknown) {
  const relay = relays.visible(call, id)
  call.subjects.add(relay.id)
  return relay.otherFirmId === call.firmId ? relay : refuse('仅接收方可查看和报价')
}
