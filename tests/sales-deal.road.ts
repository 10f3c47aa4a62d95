import { demoContract } from '@server/service/contracts/demo'
import { demoDelivered } from '@server/service/sales-orders/demo'
import { CONTRACT_WITH_FIRM } from '@server/service/sales-orders/seed'
import {
  answerBill,
  approveBill,
  billIs,
  billLine,
  openBill,
  saveBill,
  sendBill,
  startBill,
} from './support/deal/bill'
import {
  approveSalesOrder,
  openSalesOrder,
  priceLines,
  saveSale,
  startSale,
} from './support/deal/sale'
import { expect, PEOPLE, test } from './support/road'
import { isRefused, submitForApproval } from './support/steps'

// Every figure below was worked out by hand. Two trucks have brought 10.245 t of rebar with
// 18.263 t of coil, and 31.815 t of rebar; the customer is the other demo firm.

test('delivered goods are sold and billed, and the figures agree to the cent', async ({
  server,
  phoneOf,
}) => {
  test.slow()
  const purchase = await server.arrange((demo) =>
    demoDelivered(demo, {
      contractId: demoContract(demo.as(PEOPLE.trader), CONTRACT_WITH_FIRM).id,
    }),
  )
  const trader = await phoneOf(PEOPLE.trader)
  const approvers = [await phoneOf(PEOPLE.manager), await phoneOf(PEOPLE.director)]
  const customer = await phoneOf(PEOPLE.supplierTrader)

  const order =
    await test.step('the delivered lines are priced, and become a sales order', async () => {
      await startSale(trader, purchase.id)
      await priceLines(trader, [
        ['3736', '-20', '85'],
        ['3960', '15.5', '85'],
      ])
      await trader.sees('单价3801.00总价38941.25', '总重量：28.508吨总金额：113098.16元')
      await isRefused(trader, '请输入调整幅度')
      // A telephone call must not cost what was typed.
      await trader.setHidden(true)
      await trader.setHidden(false)
      await priceLines(trader, [['3736', '-20', '85']], 2)
      await trader.sees('总重量：60.323吨总金额：234026.98元')
      return saveSale(trader)
    })

  await test.step('the manager and the director approve it', async () => {
    await openSalesOrder(trader, order)
    await trader.sees('38941.25', '74156.91', '120928.82', '234026.98', '关联物流')
    await submitForApproval(trader)
    for (const [at, phone] of approvers.entries()) await approveSalesOrder(phone, `同意销售${at}`)
  })

  const bill =
    await test.step('it is billed with interest, one truck at a lower weight', async () => {
      await startBill(trader, order)
      await isRefused(trader, '结算数据不能为空~-~')
      await trader.tap('全选')
      for (const at of [0, 1, 2]) await trader.type('贴息费', '12.345', billLine(trader, at))
      await trader.type('结算重量:吨', '31.785', billLine(trader, 2))
      await trader.sees('39067.72', '74382.37', '121207.17', '总重量：60.293吨总金额：234657.26元')
      return saveBill(trader)
    })

  await test.step('the bill is approved and sent', async () => {
    await openBill(trader, bill)
    await submitForApproval(trader)
    for (const [at, phone] of approvers.entries()) await approveBill(phone, `同意对账${at}`)
    await openBill(trader, bill)
    await sendBill(trader)
  })

  await test.step('the customer returns it, and confirms it when it is sent again', async () => {
    await answerBill(customer, bill, '退回')
    await customer.sees('3813.345', '总重量：60.293吨总金额：234657.26元')
    await expect(customer.screen).not.toContainText(/审批|审核|同意对账|3580|3795/)

    await openBill(trader, bill)
    await billIs(trader, '已退回')
    await sendBill(trader)
    await answerBill(customer, bill, '确认')
  })
})
