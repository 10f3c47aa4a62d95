/*
 * Checks which fault of an order is named first, and how addresses follow the lines. Each case
 * starts from a complete order, breaks a few fields and runs `orderChecks` through `firstFailure`,
 * so the order of the checks is tested along with their wording.
 */
import { expect, test } from 'vitest'
import { firstFailure } from '@common/check'
import type { GoodsItem } from '@common/goods-line'
import type { PurchaseOrderForm } from '@common/purchase-order'
import { EMPTY_LINE } from '@/features/goods/useGoodsLines'
import { formOf, markUnserved, orderChecks } from './order-form'

const line = (changes: Partial<GoodsItem> = {}) => ({
  ...EMPTY_LINE,
  goodsSteelmill: '北辰钢铁',
  preWeight: '10',
  unitPrice: '50',
  projectId: 1,
  ...changes,
})

/** A complete order of a plan with two projects, of which only the first has an address. */
const planned = (changes: Partial<PurchaseOrderForm> = {}): PurchaseOrderForm =>
  formOf({
    sellerId: 1,
    paymentStatus: 2,
    itemList: [line()],
    steelPurchasePlanProject: [
      { id: 1, projectName: '东区' },
      { id: 2, projectName: '西区' },
    ],
    receiveAddressList: [
      {
        projectId: 1,
        receiveCompany: '工地',
        receiveName: '周海',
        receiveTel: '1',
        receiveAddress: '1号',
        receiveProvince: '上海市',
        receiveCity: '上海市',
        receiveDistrict: '宝山区',
      },
    ],
    ...changes,
  })

/**
 * Undefined when every check holds.
 */
const faultOf = (form: PurchaseOrderForm) => firstFailure(orderChecks(form))

// Several cases break two rules to fix their order. With both charges set, the carrier is asked
// for before the provider. A line's missing project comes before its empty steelmill, and the
// first line's price of -1 before the second line's steelmill. A freight of -1 must not ask for a
// carrier, since that check applies above 0.
test.each<[string | undefined, Partial<PurchaseOrderForm>]>([
  [undefined, {}],
  ['请输入预付金额', { paymentStatus: 1, paymentPrice: '0.00' }],
  ['请选择承运商单位', { itemList: [line({ freight: '0.01', sundryCharges: 1 })] }],
  ['请选择服务商单位银行信息', { sunderyId: 4, itemList: [line({ sundryCharges: 1 })] }],
  ['请选择产品项目', { itemList: [line(), line({ projectId: null, goodsSteelmill: '' })] }],
  ['采购单价不能为0', { itemList: [line({ unitPrice: '-1' }), line({ goodsSteelmill: '' })] }],
  ['运费和杂费不能小于0', { itemList: [line({ freight: '-1' })] }],
])('the first fault is %s', (fault, changes) => {
  expect(faultOf(planned(changes))).toBe(fault)
})

test("a project's address is asked for only while a line goes there, and keeps its entries", () => {
  const form = planned()
  const sendTo = (projectId: number) => {
    form.itemList[0].projectId = projectId
    // Has to follow the change of project, because the checks read the `removed` flags that it
    // sets.
    markUnserved(form)
    return faultOf(form)
  }
  // `formOf` added a blank address for project 2, hidden until a line goes there. Moving back
  // hides it again and shows the filled one.
  expect(sendTo(2)).toBe('请输入收货单位')
  expect(sendTo(1)).toBeUndefined()
})
