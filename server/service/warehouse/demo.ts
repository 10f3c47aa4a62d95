/*
 * Makes demo warehouses and orders by sending the same requests as a user would, so the usual
 * checks and stock counts apply to them.
 */
import { MOVEMENT, type WarehouseOrder } from '@common/warehouse'
import { goodsNamed } from '../catalogue/demo'
import { skus } from '../catalogue/records'
import type { Actor } from '../core/demo'
import { WAREHOUSE_ORDER_PATH, WAREHOUSE_PATH } from './records'

export const demoWarehouse = async (actor: Actor, name: string, fields = {}): Promise<number> =>
  (await actor.post(WAREHOUSE_PATH, { name, ...fields })).id

/** A row of an inbound order, from "name material model origin". */
export function inboundRow(
  { call }: Actor,
  goods: string,
  changeWeight: number,
  unitPrice: number,
) {
  const { goodsCate, goodsMaterial, goodsSpec, goodsSteelmill } = goodsNamed(goods)
  // The goods must be in the catalogue already; without a match, reading `sku!.id` below throws.
  const sku = skus.first(call, {
    breedName: goodsCate,
    materialName: goodsMaterial,
    modelName: goodsSpec,
  })
  return { goodsSkuId: sku!.id, goodsSteelmill, changeWeight, unitPrice, totalUnit: '吨' }
}

const save =
  (type: number) =>
  async (actor: Actor, warehouseId: number, itemList: object[], party = {}) => {
    // The answer to a new order is only its id, so the order is read back: callers need the ids of
    // its rows, which outbound rows refer to.
    const { id } = await actor.post(WAREHOUSE_ORDER_PATH, { ...party, type, warehouseId, itemList })
    return actor.get<WarehouseOrder>(`${WAREHOUSE_ORDER_PATH}/${id}`)
  }

export const demoInbound = save(MOVEMENT.inbound)
export const demoOutbound = save(MOVEMENT.outbound)
