/*
 * Tests money given back to a customer who paid too much. Such a refund is stored among the
 * receipts with a negative price, so it lowers the received sum and is read, listed and deleted
 * like a receipt. Each test starts from a new receivable that is overpaid by 25.92.
 */
import { expect, test } from 'vitest'
import { RECEIVABLE, type Receipt, type Receivable } from '@common/receivable'
import { ownCompany, partnerById } from '../partners/views'
import { demoReceivable } from '../receivables/demo'
import { RECEIPT_PATH, RECEIVABLE_PATH } from '../receivables/records'
import { testService } from '../testing'
import { demoSalesRefund } from './demo'

const { context, demo, trader, supplierTrader } = await testService()

/** 25.92 more has come than was due. */
async function overpaid() {
  // The total is 234026.98, so 25.92 of this is the excess.
  const receivable = await demoReceivable(demo, { received: 234_052.9 })
  const [account] = partnerById(context, receivable.customerId).bankList
  return {
    receivable,
    account,
    // The last parameter lets a trader of another firm try the same refund.
    refund: (amount: number | string, more = {}, by = trader) =>
      demoSalesRefund(by, receivable, amount, more),
    read: () => trader.get<Receivable>(`${RECEIVABLE_PATH}/${receivable.id}`),
  }
}

test("refunds lower what is received, down to the total, and go to the customer's own account", async () => {
  const { receivable, account, refund, read } = await overpaid()
  // The posted account number and customer name are ignored; the receipt shows those on record.
  const { id } = await refund('20.5', { customerBankNum: '1', customerName: '别人' })
  expect(await read()).toMatchObject({ receivedPrice: 234_032.4, balancePrice: -5.42 })
  expect(await trader.get(`${RECEIPT_PATH}/${id}`)).toMatchObject({
    receivePrice: -20.5,
    customerName: receivable.customerName,
    receiveName: account.tenantName,
    receiveBankNum: account.tenantBankNum,
  })

  // 25.92 - 20.50 leaves 5.42, so a second refund of the same size is too much, while 5.42 exactly
  // brings the balance to 0.
  await expect(refund(20.5)).rejects.toThrow('不能大于多收的5.42元')
  await refund(5.42)
  expect(await read()).toMatchObject({ receivedPrice: receivable.totalPrice, balancePrice: 0 })
})

test('a wrong refund is deleted among the receipts, as the receipt that it came from can be after it', async () => {
  const { receivable, refund, read } = await overpaid()
  await refund(25.92)
  const receipts = () =>
    trader.get<Receipt[]>(`${RECEIPT_PATH}/listLink`, { receivableId: receivable.id })
  const remove = ({ id }: Receipt) => trader.del(`${RECEIPT_PATH}/dell/${id}`)
  // The list puts the latest first, so the refund stands before the receipt.
  const [back, came] = await receipts()
  expect([back, came]).toMatchObject([{ receivePrice: -25.92 }, { receivePrice: 234_052.9 }])

  // Without the receipt the received sum would be -25.92, so the refund has to go first.
  await expect(remove(came)).rejects.toThrow('请先删除退款记录')
  await expect(supplierTrader.del(`${RECEIPT_PATH}/dell/${back.id}`)).rejects.toThrow('无权查看')
  await remove(back)
  // Apart from its update time the receivable is as it was before the refund.
  expect(await read()).toEqual({ ...receivable, updateTime: expect.anything() })
  await refund(20.5)
  await remove((await receipts())[0])
  await remove(came)
  expect(await read()).toMatchObject({ receivedPrice: 0, status: RECEIVABLE.unpaid })
})

test('a refund is refused that is negative, has no voucher, or is for strangers', async () => {
  const { receivable, refund, read } = await overpaid()
  // An account of the selling firm itself, which is not one of the customer's.
  const customerBankId = ownCompany(context, trader.call.firmId).bankList[0].id
  await expect(refund(-5)).rejects.toThrow('请输入退款金额')
  await expect(refund(5, { enclosure: ',' })).rejects.toThrow('请上传收款凭证')
  await expect(refund(5, { customerBankId })).rejects.toThrow('请重新选择')
  await expect(refund(5, {}, supplierTrader)).rejects.toThrow('无权查看')
  // Equal down to the update time: none of the refused attempts has written to the receivable.
  expect(await read()).toEqual(receivable)
})
