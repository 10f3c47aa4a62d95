/*
 * Checks publishing to a single address through the route, from the refusals to what is stored.
 * One order of 30 tonnes serves all steps, so each step depends on what the earlier ones
 * published.
 */
import { expect, test } from 'vitest'
import { PURCHASE_ORDER } from '@common/purchase-order'
import { demoOrder, demoOrderLine } from '../purchase/demo'
import { ORDER_PATH } from '../purchase/records'
import { testService } from '../testing'
import { REQUIREMENT_PATH } from './records'

const { demo, trader } = await testService()

/**
 * The addresses are single texts here, without province, city or district.
 */
const SIDES = {
  pushCompany: '丰港仓储',
  pushName: '韩磊',
  pushTel: '13600000101',
  publishDeliverAddress: '唐山市丰南区钢城路1号',
  publishDeliverTime: '2027-03-02',
  shipperName: '田雨',
  shipperTel: '13600000102',
  publishReceiveAddress: '上海市环湖西二路36号',
  consigneeName: '顾明',
  consigneeTel: '13600000103',
}

test("publishing to one place carries the order's goods, and no more than is left", async () => {
  const itemList = [demoOrderLine('螺纹钢 HRB400E Φ20 北辰钢铁', 30, 3680)]
  const order = await demoOrder(demo, PURCHASE_ORDER.awaitsDelivery, { itemList })
  // The line argument spoils or changes the one goods line, and changes does the same for the form
  // around it.
  const publish = (line: object, changes = {}) =>
    trader.post(`${ORDER_PATH}/expressPublish`, {
      ...SIDES,
      purchaseOrderId: order.id,
      itemList: [{ ...order.itemList[0], ...line }],
      ...changes,
    })

  // Each of these asks for all 30 tonnes, so if one were stored, the 20 tonnes below would be
  // refused.
  await expect(publish({}, { purchaseOrderId: null })).rejects.toThrow('没有可发货的采购单')
  await expect(publish({}, { publishReceiveAddress: null })).rejects.toThrow('请输入卸货地址')
  await expect(publish({ id: 1 })).rejects.toThrow('已有变动')

  // The weight arrives as text and is stored as a number, while the typed goodsCate gives way to
  // the order's.
  const { id } = await publish({ preWeight: '20', goodsCate: '黄金' })
  expect(await trader.get(`${REQUIREMENT_PATH}/${id}`)).toMatchObject({
    receiveFullAddress: SIDES.publishReceiveAddress,
    itemList: [{ goodsCate: '螺纹钢', publishWeight: 20 }],
  })
  // 30 ordered less 20 published leaves 10, so 11 is too much.
  await expect(publish({ preWeight: 11 })).rejects.toThrow('只剩10.000吨')
})
