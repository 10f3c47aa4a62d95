/*
 * Gives the demo a set of sales orders that covers six statuses, and sets up the trade that runs
 * the other way between the two demo firms. The contract comes first: the supplying firm is
 * entered as a customer, then a contract naming it is posted and approved. After that one
 * delivered purchase supplies the goods for all the sales orders. Each step is awaited because the
 * next one uses the records it leaves behind.
 */
import { APPROVAL } from '@common/approval'
import { SALES_ORDER } from '@common/sales-order'
import { PEOPLE, SUPPLYING_FIRM } from '../account/seed'
import { approvalOf } from '../approvals/demo'
import { contractForm } from '../contracts/demo'
import { CONTRACT_PATH } from '../contracts/records'
import { PROJECTS } from '../contracts/seed'
import type { Demo } from '../core/demo'
import { demoPartner } from '../partners/demo'
import { ROLE } from '../partners/records'
import { demoOrderLine } from '../purchase/demo'
import { demoDelivered, demoSalesOrder, type Prices } from './demo'

/** The buying firm's approved sales contract with the supplying firm, which answers its bills. */
export const CONTRACT_WITH_FIRM = 'XS-2408'

/** The two demo firms trade in both directions. */
async function contractWithSupplyingFirm(demo: Demo) {
  const trader = demo.as(PEOPLE.trader)
  const { bankList, contactsList, ...firm } = demoPartner(trader, SUPPLYING_FIRM.entName)
  // The new customer reuses the details of the partner found by name. The ids of the firm, its
  // bank account and its contact are cleared so that they are not sent as those of existing
  // records.
  await trader.post('/system/tenant/company/insertCompany', {
    ...firm,
    id: null,
    relationType: ROLE.customer,
    bankList: [{ ...bankList[0], id: null }],
    contactsList: [{ ...contactsList[0], id: null }],
  })
  const form = await contractForm(trader, {
    contractCode: CONTRACT_WITH_FIRM,
    contractName: '华东钢筋调货合同',
    partner: SUPPLYING_FIRM.entName,
    projects: [PROJECTS.depot],
    lines: [
      ['螺纹钢 HRB400E Φ20 北辰钢铁', 300, 3820],
      ['盘螺 HRB400E Φ8 澜江钢铁', 80, 4050],
    ],
  })
  const { id } = await trader.post(CONTRACT_PATH, form)
  await approvalOf(demo, APPROVAL.contract, id).approve()
}

const { draft, inApproval, rejected, approved, inModificationApproval, reopened } = SALES_ORDER

const TRUCKLOAD: Prices = [
  [3850, -15, 85],
  [3790, 12.5, 85],
]

export async function seedSalesOrders(demo: Demo) {
  await contractWithSupplyingFirm(demo)

  // Each order sells one truck, and the last truck stays on offer.
  const states = [reopened, inModificationApproval, rejected, approved, inApproval, draft]
  // Six states make seven trucks. Each truck's weights differ slightly: the first carries 19.862
  // and 12.118 tonnes, the seventh 20.18 and 11.896.
  const purchase = await demoDelivered(demo, {
    itemList: [
      demoOrderLine('螺纹钢 HRB400E Φ16 北辰钢铁', 140, 3690, { freight: 85 }),
      demoOrderLine('螺纹钢 HRB400E Φ25 北辰钢铁', 84, 3640, { freight: 85 }),
    ],
    trucks: Array.from({ length: states.length + 1 }, (_, at) => [
      19.862 + 0.053 * at,
      12.118 - 0.037 * at,
    ]),
  })
  for (const status of states)
    await demoSalesOrder(demo, status, { purchases: [purchase], prices: TRUCKLOAD })
}
