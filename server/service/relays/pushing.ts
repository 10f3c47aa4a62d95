/*
 * Turns a buyer's plan into an open relay for the firm behind a supplier. The supplier and its
 * contact are checked before the plan's lines are copied, with empty prices for the supplier to
 * fill in. The relay holds its own copy of the lines, so the weights in it stay as they were
 * pushed.
 */
import { z } from 'zod'
import { pick } from '@common/loose'
import { RELAY, type RelayLine } from '@common/relay'
import { firms } from '../account/people'
import type { Call } from '../core/call'
import { field, parse, required } from '../core/fields'
import { refuse } from '../core/reply'
import { besides } from '../core/saves'
import { partnerOf, receiverOf, usersBehind } from '../partners/lookups'
import { ROLE } from '../partners/records'
import { planLines, plans, projects } from '../plans/records'
import { relays } from './records'

/** The supplier learns what is wanted and where, but neither the customer nor its price. */
const relayLines = (call: Call, plan: { id: number }): RelayLine[] =>
  planLines.of(call, plan).map((line) => ({
    ...pick(line, ['id', 'goodsCate', 'goodsMaterial', 'goodsSpec', 'goodsSteelmill']),
    weight: line.preWeight,
    selfLiftPrice: null,
    freightPrice: null,
    planProject: pick(projects.get(call, line.projectId), [
      'province',
      'city',
      'district',
      'receiveAddress',
    ]),
  }))

const pushForm = z.object({ planId: field.id, supplierId: field.id, userId: field.id })

export function pushPlan(call: Call) {
  const { planId, supplierId, userId } = parse(pushForm, call.body)
  const plan = plans.own(call, planId)
  call.basis.add(plan.id)
  const supplier = partnerOf(call, required(supplierId, '请选择供应商'), ROLE.supplier)
  const receiver = receiverOf(call, supplier, '该供应商尚未入驻，无法发送')
  // The contact is optional; one that is named must be among the users behind this very supplier.
  if (userId && !usersBehind(call, supplier).some((user) => user.userId === userId)) {
    refuse('请重新选择该供应商的联系人')
  }
  const itemList = relayLines(call, plan)
  // Refused before anything is created, so a plan without lines leaves no empty relay.
  if (!itemList.length) refuse('该计划没有产品，无法发送')

  // `otherFirmId` is the firm that may open and quote the relay, while `supplierId` is the buyer's
  // partner record, which the price check later names.
  const { id } = relays.create(call, {
    status: RELAY.open,
    otherFirmId: receiver.id,
    planId: plan.id,
    supplierId: supplier.id,
    userId,
    createTenantName: firms.get(call, call.firmId).entName,
    receiveTenantName: receiver.entName,
    createBy: call.user.nickName,
    createUserTel: call.user.phonenumber,
    preWeight: plan.totalWeight,
    itemList,
  })
  call.touched.add(besides(plan.id))
  return { relayId: id }
}
