import { expect, test } from 'vitest'
import type { Receivable } from '@common/receivable'
import { ownCompany, partnerById } from '../partners/views'
import { demoReceivable } from '../receivables/demo'
import { RECEIVABLE_PATH } from '../receivables/records'
import { testService } from '../testing'
import { demoSalesRefund } from './demo'
import { salesRefunds } from './records'

const { context, demo, trader, supplierTrader } = await testService()

/** 25.92 more has come than was due. */
async function overpaid() {
  const receivable = await demoReceivable(demo, { received: 234_052.9 })
  const [account] = partnerById(context, receivable.customerId).bankList
  return {
    receivable,
    account,
    refund: (amount: number | string, more = {}, by = trader) =>
      demoSalesRefund(by, receivable, amount, more),
    read: () => trader.get<Receivable>(`${RECEIVABLE_PATH}/${receivable.id}`),
  }
}

test("refunds lower what is received, down to the total, and go to the customer's own account", async () => {
  const { receivable, account, refund, read } = await overpaid()
  const { id } = await refund('20.5', { customerBankNum: '1', customerName: '别人' })
  expect(await read()).toMatchObject({ receivedPrice: 234_032.4, balancePrice: -5.42 })
  expect(id).not.toBe(receivable.id)
  expect(salesRefunds.get(context, id)).toMatchObject({
    customerName: account.tenantName,
    customerBankNum: account.tenantBankNum,
  })

  await expect(refund(20.5)).rejects.toThrow('不能大于多收的5.42元')
  await refund(5.42)
  expect(await read()).toMatchObject({ receivedPrice: receivable.totalPrice, balancePrice: 0 })
})

test('a refund is refused that is negative, has no voucher, or is for strangers', async () => {
  const { receivable, refund, read } = await overpaid()
  const customerBankId = ownCompany(context, trader.call.firmId).bankList[0].id
  await expect(refund(-5)).rejects.toThrow('请输入退款金额')
  await expect(refund(5, { enclosure: ',' })).rejects.toThrow('请上传收款凭证')
  await expect(refund(5, { customerBankId })).rejects.toThrow('请重新选择')
  await expect(refund(5, {}, supplierTrader)).rejects.toThrow('无权查看')
  expect(await read()).toEqual(receivable)
})
