/*
 * Fills the demo with three work orders by posting to the app's own routes, so they pass the same
 * checks and get the same history as any other. The trader raises, assigns and closes, and the
 * manager replies. The calls run one after another, as the later ones need the id that raising
 * returns.
 */
import { WORK_ORDER_PROBLEM } from '@common/work-order'
import { PEOPLE } from '../account/seed'
import type { Demo } from '../core/demo'
import { DEMO_FILES } from '../core/demo-files'

const PATH = '/steel/steel/workorder'

/** One closed, one that is being dealt with, and one that nobody has yet. */
export async function seedWorkOrders(demo: Demo) {
  const trader = demo.as(PEOPLE.trader)
  const manager = demo.as(PEOPLE.manager)
  const userNameVos = [{ userId: manager.call.user.id }]

  async function raise(title: string, orderLever: number, content: string) {
    // Raised as open, so nobody need be named and the order stays unassigned until `answer` runs.
    const order = { title, orderLever, content, accepStatus: WORK_ORDER_PROBLEM.open }
    return (await trader.post<{ id: number }>(PATH, order)).id
  }
  async function answer(id: number, content: string) {
    await trader.post(`${PATH}/assignWorkorder`, { id, userNameVos })
    await manager.post(`${PATH}/relayWorkorder`, { id, content })
  }

  const printer = await raise('开票用的打印机无法连接', 1, '<div>今早起一直显示脱机。</div>')
  await answer(printer, '<div>已更换网线，请再试一次。</div>')
  await trader.post(`${PATH}/closeWorkorder/${printer}`)

  const slip = `<img src="${DEMO_FILES.weighingSlip}" alt="图像">`
  const text = `<div>客户复磅比我方<b>少0.36吨</b>，磅单如下。</div><div>${slip}</div>`
  const weights = await raise('工地复磅重量与出库磅单不符，客户要求今天答复', 3, text)
  await answer(weights, '<div>已请仓库调取过磅记录，<u>下午三点前</u>给结果。</div>')

  await raise('申请更新客户报价单的格式', 2, '<div>现有格式缺少产地一栏。</div>')
}
