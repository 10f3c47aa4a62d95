import { z } from 'zod'
import { myFixed, sum } from '@common/decimal'
import { goodsName, KEEP_A_LINE } from '@common/goods-line'
import { pick } from '@common/loose'
import { projectNameOf, sameProject, type ReceiveAddress } from '@common/purchase-order'
import {
  publishableLines,
  REQUIREMENT,
  unpublishedWeight,
  type RequireItem,
} from '@common/requirement'
import type { Call } from '../core/call'
import { field, filled, parse } from '../core/fields'
import type { Stored } from '../core/kind'
import { refuse } from '../core/reply'
import { besides } from '../core/saves'
import { receivingAddress } from '../purchase/forms'
import { orderLines, type OrderLine } from '../purchase/lines'
import { awaitMore, deliverableOrder } from '../purchase/progress'
import type { PurchaseOrderRecord } from '../purchase/records'
import { loadingSide, tonnes } from './forms'
import { completed, noteFollowed, requirements } from './records'

const destination = receivingAddress.extend({
  receiveProvince: filled('请选择收货地址省份'),
  receiveCity: filled('请选择收货地址市/区/县'),
  receiveDistrict: filled('请选择收货地址区/县'),
})

const delivery = z.object({
  steelItemList: field.list(z.object({ id: field.id, preWeight: tonnes, remark: field.text })),
  receiveAddressList: field.list(destination),
  remark: field.text,
})

const readLoadingSide = ({ input }: Call) =>
  parse(loadingSide, {
    ...input,
    pushTel: input.pushMobile,
    publishDeliverProvince: input.deliverProvince,
    publishDeliverCity: input.deliverCity,
    publishDeliverDistrict: input.deliverDistrict,
    publishDeliverAddress: input.deliverAddress,
    publishDeliverTime: input.deliverTime,
    shipperName: input.deliverName,
    shipperTel: input.deliverMobile,
  })

export const unloadingAt = (address: ReceiveAddress) => ({
  publishReceiveCompany: address.receiveCompany,
  publishReceiveProvince: address.receiveProvince,
  publishReceiveCity: address.receiveCity,
  publishReceiveDistrict: address.receiveDistrict,
  publishReceiveAddress: address.receiveAddress,
  consigneeName: address.receiveName,
  consigneeTel: address.receiveTel,
})

/** Where an order sends the goods of a site; undefined where it has no address for that. */
export function orderedAt(order: PurchaseOrderRecord, site: { projectId?: number | null }) {
  const address = order.receiveAddressList.find((one) => sameProject(one, site))
  return address && unloadingAt(address)
}

export const siteOf = (order: PurchaseOrderRecord, projectId: number | null) => ({
  projectId,
  projectName: projectNameOf({ projectId }, order.steelPurchasePlanProject) ?? order.project,
})

/** The order, if it has goods to publish now. */
export function publishableOrder(call: Call, id: unknown) {
  const order = deliverableOrder(call, id)
  call.basis.add(order.id)
  const lines = orderLines.of(call, order)
  if (!publishableLines(order.status, lines).length)
    refuse('该采购单的货物已全部发布，请在运输需求中查看')
  return { order, lines }
}

/** Refuses before a form is filled in what would be refused after it. */
export function checkPublishable(call: Call) {
  const { order } = publishableOrder(call, call.path.id)
  call.store.rehearse(() => awaitMore(call, order))
}

/**
 * `weight` tonnes of an order's line may be published beside the `others`. A line's first delivery
 * has no limit: bundles and coils seldom weigh what was ordered.
 */
export function checkRest(line: OrderLine, weight: number, others: number) {
  const rest = Math.max(0, sum([line.preWeight, -others]))
  if (others && weight > rest) refuse(`${goodsName(line)}只剩${myFixed(rest, 3)}吨未发布`)
}

/** What each record that carries a line's goods on copies of them. */
export const goodsOf = (line: Omit<RequireItem, 'externalCode' | 'publishWeight' | 'remark'>) =>
  pick(line, ['goodsSkuId', 'goodsCate', 'goodsMaterial', 'goodsSpec', 'goodsSteelmill'])

/** Only weight and remark come from the form; the goods are the order's. */
export function itemOf(
  line: Stored<OrderLine>,
  publishWeight: number,
  remark: string,
): RequireItem {
  if (unpublishedWeight(line) <= 0) refuse(`${goodsName(line)}已全部发布，请删除该货物`)
  if (!publishWeight) refuse(`请输入${goodsName(line)}的重量`)
  checkRest(line, publishWeight, line.publishedWeight ?? 0)
  return { ...goodsOf(line), externalCode: line.id, publishWeight, remark }
}

/** Makes one requirement for each receiving address, with the goods of that address's project. */
export function publishDelivery(call: Call) {
  const { order, lines } = publishableOrder(call, call.input.externalCode)
  const loading = readLoadingSide(call)
  const { steelItemList, receiveAddressList, remark } = parse(delivery, call.body)
  if (!steelItemList.length) refuse(KEEP_A_LINE)
  if (steelItemList.some(({ id }) => !lines.some((line) => line.id === id))) {
    refuse('采购单的货物已有变动，请返回后重新发货')
  }

  const loads = lines.flatMap((line) => {
    const asked = steelItemList.find(({ id }) => id === line.id)
    if (!asked) return []
    // Only the first address of its project, so that no goods are carried twice.
    const address = receiveAddressList.find((one) => sameProject(one, line))
    if (!address) return refuse(`${goodsName(line)}没有卸货地址`)
    return [{ address, item: itemOf(line, asked.preWeight, asked.remark) }]
  })

  const ids = receiveAddressList.flatMap((address) => {
    const itemList = loads.filter((load) => load.address === address).map(({ item }) => item)
    if (!itemList.length) return []
    const form = completed({ ...loading, ...unloadingAt(address), itemList, remark })
    return requirements.create(call, {
      ...form,
      ...noteFollowed(orderedAt(order, address), form),
      ...siteOf(order, address.projectId),
      status: REQUIREMENT.published,
      purchaseOrderId: order.id,
    }).id
  })
  call.touched.add(besides(order.id))
  awaitMore(call, order)
  return { ids }
}
