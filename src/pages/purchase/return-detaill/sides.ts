/*
 * Ties each side of a return to its calls and to the fields that hold its weight and total, so
 * that the same code can serve both.
 */
import {
  listPurchasereplenish,
  listPurchasereturn,
  updatePurchaseOrder,
  updatePurchasesteelPurchaseReplenishes,
} from '@/api/purchaseretrieve'

/** All that the returned lines and the replenished ones differ in. */
export const SIDES = [
  {
    name: '退货',
    weightField: 'ruturnWeight',
    totalField: 'ztotalPrice',
    list: listPurchasereturn,
    save: updatePurchaseOrder,
  },
  {
    name: '补货',
    weightField: 'replenishWeight',
    totalField: 'ztotalPrice1',
    list: listPurchasereplenish,
    save: updatePurchasesteelPurchaseReplenishes,
  },
] as const

/**
 * A union of the two entries, with their field names as literal types.
 */
export type ReturnSide = (typeof SIDES)[number]
