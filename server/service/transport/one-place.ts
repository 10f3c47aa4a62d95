/*
 * Publishes an order's goods as a single requirement with the addresses typed in the form. It
 * first makes sure that the order has goods to publish, then reads the form, matches the typed
 * weights to the order's lines and stores the result. The checks on weights are those of
 * publishing.ts, so parts published either way count against the same ordered weight.
 */
import { z } from 'zod'
import { KEEP_A_LINE } from '@common/goods-line'
import { REQUIREMENT } from '@common/requirement'
import type { Call } from '../core/call'
import { field, filled, parse, required } from '../core/fields'
import { refuse } from '../core/reply'
import { besides } from '../core/saves'
import { awaitMore } from '../purchase/progress'
import { loadingSide, tonnes, unloadingSide } from './forms'
import { itemOf, publishableOrder } from './publishing'
import { completed, requirements } from './records'

/** This form has each address as one text, and no last day for quotations. */
const form = z.object({
  ...loadingSide.shape,
  publishEndTime: field.day,
  publishDeliverProvince: field.text,
  publishDeliverCity: field.text,
  publishDeliverDistrict: field.text,
  ...unloadingSide.shape,
  publishReceiveAddress: filled('请输入卸货地址'),
  consigneeName: filled('请填写卸货联系人'),
  consigneeTel: filled('请填写卸货联系人电话'),
  publishReceiveTime: field.day,
  itemList: field.list(z.object({ id: field.id, preWeight: tonnes, remark: field.text })),
  remark: field.text,
})

/** 发货找车: one requirement for an order's goods, whatever receiving addresses the order has. */
export function publishToOnePlace(call: Call) {
  const orderId = required(call.input.purchaseOrderId, '没有可发货的采购单，请从采购单发货')
  const { order, lines } = publishableOrder(call, orderId)
  // Everything but the goods stays together in sides and goes to completed, which derives the full
  // addresses from it.
  const { itemList: asked, ...sides } = parse(form, call.body)
  if (!asked.length) refuse(KEEP_A_LINE)

  // Going through the order's lines, not the typed ones, keeps the order's sequence and takes the
  // goods from there. Lines that were not asked for are left out.
  const itemList = lines.flatMap((line) => {
    const typed = asked.find(({ id }) => id === line.id)
    return typed ? itemOf(line, typed.preWeight, typed.remark) : []
  })
  // A typed id that matches no line of the order adds nothing above, so a shorter result shows
  // that goods were asked for which the order no longer has.
  if (itemList.length < asked.length) refuse('采购单的货物已有变动，请返回后重新发货')

  // The goods may belong to several projects, so projectId is null and the name is the order's
  // own. No followed note is stored, as the destination was typed and not taken from the order.
  const { id } = requirements.create(call, {
    ...completed({ ...sides, itemList }),
    status: REQUIREMENT.published,
    purchaseOrderId: order.id,
    projectId: null,
    projectName: order.project,
  })
  call.touched.add(besides(order.id))
  awaitMore(call, order)
  return { id }
}
