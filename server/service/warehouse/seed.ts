/*
 * Fills the demo business with three warehouses and a short history of stock: goods come in, a
 * weighing slip is attached, part goes out, and more comes in. The order of the steps matters,
 * because outbound rows need the ids of inbound rows already stored.
 */
import { WAREHOUSE } from '@common/warehouse'
import { PEOPLE } from '../account/seed'
import type { Actor, Demo } from '../core/demo'
import { DEMO_FILES } from '../core/demo-files'
import { demoPartner } from '../partners/demo'
import { PARTNERS } from '../partners/seed'
import { demoInbound, demoOutbound, demoWarehouse, inboundRow } from './demo'
import { WAREHOUSE_ORDER_PATH } from './records'

// prettier-ignore
const WAREHOUSES = [
  ['江宁旧货场', '江苏省 南京市 江宁区 天元东路9号 周建国 13611110003', WAREHOUSE.closed, 0],
  ['无锡惠山钢材库', '江苏省 无锡市 惠山区 钱桥大街120号 孙丽 13611110002', WAREHOUSE.open, 0],
  ['宝山吴淞一号库', '上海市 上海市 宝山区 铁山路258号 赵海 13611110001', WAREHOUSE.open, 1],
] as const

/**
 * Splits at single spaces into six parts: province, city, district, address, contact and phone.
 * None of them may contain a space, or the later ones would shift.
 */
function particulars(text: string) {
  const [warehouseProvince, warehouseCity, warehouseDistrict, ...rest] = text.split(' ')
  const [warehouseAddress, warehouseContactName, warehouseContactTel] = rest
  const place = { warehouseProvince, warehouseCity, warehouseDistrict, warehouseAddress }
  return { ...place, warehouseContactName, warehouseContactTel, warehouseGrade: 4 }
}

/** Names the partner both ways; each type of order reads its own fields. */
function party(trader: Actor, name: string) {
  const { id, contactsList, province, city, district } = demoPartner(trader, name)
  // The partner must have at least one contact, or this throws.
  const contactId = contactsList[0].id
  const ids = {
    supplierId: id,
    customerId: id,
    supplierContactId: contactId,
    buyerContactId: contactId,
  }
  return { ...ids, areaInfo: [province, city, district] }
}

export async function seedWarehouses(demo: Demo) {
  const trader = demo.as(PEOPLE.trader)
  const ids = []
  for (const [name, text, status, isDefault] of WAREHOUSES) {
    ids.push(await demoWarehouse(trader, name, { ...particulars(text), status, isDefault }))
  }
  // Follows the order of `WAREHOUSES`; the first one is closed and gets no orders.
  const [, inland, harbour] = ids
  const [supplier, customer] = [party(trader, PARTNERS.supplier), party(trader, PARTNERS.customer)]
  const rebar = (weight: number, price: number) =>
    inboundRow(trader, '螺纹钢 HRB400E Φ20 北辰钢铁', weight, price)
  // Kept in a variable because its exact weight is needed again, to take the coil out whole.
  const coil = inboundRow(trader, '盘螺 HRB400E Φ8 澜江钢铁', 18.263, 3895)
  const plate = inboundRow(trader, '中厚板 Q355B 20×2200 云岭特钢', 41.448, 4120)

  const first = await demoInbound(trader, harbour, [rebar(62.517, 3650), coil], supplier)
  await demoInbound(trader, inland, [plate], supplier)
  await trader.post(`${WAREHOUSE_ORDER_PATH}/editUrl`, {
    id: first.id,
    warehouseUrl: DEMO_FILES.weighingSlip,
    remark: '过磅单',
  })

  // The rebar goes out in part, the coil whole.
  const drawings = [
    [0, 30, 3780],
    [1, coil.changeWeight, 4010],
  ]
  // Makes an outbound order for each drawing. `at` is the place of the row in the first inbound
  // order: 0 is the rebar, of which 62.517 - 30 = 32.517 tonnes remain, and 1 the coil, which
  // drops to 0.
  for (const [at, changeWeight, unitPrice] of drawings) {
    const { id, goodsSteelmill, totalUnit } = first.itemList[at]
    const row = {
      orderNoId: id,
      goodsSteelmill,
      totalUnit,
      changeWeight,
      unitPrice,
      endStockWeight: 150,
    }
    await demoOutbound(trader, harbour, [row], customer)
  }
  // The same product and origin at another price, so it adds to the same stock line: 32.517 +
  // 31.815 = 64.332 tonnes of rebar.
  await demoInbound(trader, harbour, [rebar(31.815, 3620)], supplier)
}
