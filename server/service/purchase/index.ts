import { UNFINISHED_SHOWN } from '@common/home'
import { pick } from '@common/loose'
import { PURCHASE_ORDER } from '@common/purchase-order'
import { contracts } from '../contracts/records'
import type { Area } from '../core/area'
import type { Call } from '../core/call'
import { follow } from '../core/kind'
import type { Query } from '../core/query'
import { listPage, resource } from '../core/resource'
import { get, post } from '../core/route'
import { actionRoutes } from './actions'
import { keepToOrder } from './agreement'
import { preparedForm } from './drafts'
import { addPurchaseOrder, editPurchaseOrder } from './editing'
import {
  INVOICE_STATUS,
  ORDER_PATH,
  purchaseOrderApproval,
  purchaseOrders,
  type PurchaseOrderRecord,
} from './records'
import { seedOrders } from './seed'
import { purchaseOrderRow, showPurchaseOrder } from './views'

/** The firm's own orders, and those that were pushed to it. */
function listOrders(call: Call) {
  const row = (order: PurchaseOrderRecord) => purchaseOrderRow(order, call)
  const scope = { eitherFirm: call.firmId }
  return listPage(call, purchaseOrders, scope, { equal: ['invoiceStatus'], row })
}

/** Each count is the total of the list under the filter of the same name. */
function counters(call: Call) {
  const firm = call.firmId
  const count = (query: Query<PurchaseOrderRecord> = {}) =>
    purchaseOrders.count(call, { ...query, eitherFirm: firm })
  const bought = Object.values(PURCHASE_ORDER).filter(
    (status) => status !== PURCHASE_ORDER.returned,
  )
  return {
    purchaseTotalCount: count(),
    purchaseDTJCount: count({ status: PURCHASE_ORDER.draft }),
    purchaseDSCHTCount: count({ status: PURCHASE_ORDER.awaitsContract }),
    purchaseDFHCount: count({ status: PURCHASE_ORDER.awaitsDelivery }),
    purchaseDXSCount: count({ status: PURCHASE_ORDER.awaitsSale }),
    purchaseFPWSHCount: count({ invoiceStatus: INVOICE_STATUS.none }),
    // This one reads every order, so it waits until it is asked for.
    get purchaseTotalMoney() {
      return purchaseOrders.sumMoney(call, 'goodsValue', { firm, status: bought })
    },
  }
}

function unfinished(call: Call) {
  const status = Object.values(PURCHASE_ORDER).filter(
    (state) => state !== PURCHASE_ORDER.sold && state !== PURCHASE_ORDER.returned,
  )
  const newest = purchaseOrders.all(
    call,
    { firm: call.firmId, status },
    { descending: true, limit: UNFINISHED_SHOWN },
  )
  return {
    remainPurchaseOrderList: newest.map((order) => pick(order, ['id', 'sellerFullName', 'status'])),
  }
}

/**
 * Purchase orders. `purchaseOrderFlow`, in `records.ts`, tells how an order's state moves: by its users, by
 * hand, and by the service itself, as payments, deliveries and sales follow each other. By hand an
 * order passes neither into an approval nor past its approvers. Set to be sold, its unsold rest is
 * closed until its state is set anew or more goods arrive.
 *
 * A changed order needs a new contract and a new push. Its electronic contract, an ordinary
 * purchase contract that is made as approved, is deleted, unless the supplier has confirmed it or
 * another order uses it. With supplementary agreements it stays too, but is called back from the
 * supplier, as it is when the order is called off. Edited or left behind, it goes into approval, and
 * to the supplier, only with the weight and the sum of its order.
 *
 * An order stores its payees as they were when it was saved, and its totals, so that a list reads
 * no other record. Other areas prepare an order with `prepareOrder`, and tell it of its delivery
 * through `progress.ts`.
 */
export const purchaseArea: Area = {
  name: 'purchase',
  routes: [
    get(`${ORDER_PATH}/list`, listOrders),
    ...resource(ORDER_PATH, purchaseOrders, { getVisible: showPurchaseOrder }),
    post(`${ORDER_PATH}/getPurchaseOrderByUuid/:uuid`, (call) => ({
      purchaseOrder: preparedForm(call, call.path.uuid),
    })),
    post(`${ORDER_PATH}/purchaseorderAdd`, addPurchaseOrder),
    post(`${ORDER_PATH}/purchaseOrderEdit`, editPurchaseOrder),
    ...actionRoutes,
  ],
  approvals: [purchaseOrderApproval],
  follows: [follow(contracts, keepToOrder)],
  dictionaries: {
    purchase_order_status: [
      [PURCHASE_ORDER.draft, '待提交', 'primary'],
      [PURCHASE_ORDER.inApproval, '审批中', 'warning'],
      [PURCHASE_ORDER.inModificationApproval, '执行中', 'warning'],
      [PURCHASE_ORDER.rejected, '已驳回', 'danger'],
      [PURCHASE_ORDER.awaitsContract, '待上传合同', 'primary'],
      [PURCHASE_ORDER.awaitsPrepayment, '待申请付款', 'primary'],
      [PURCHASE_ORDER.awaitsDelivery, '待发货', 'primary'],
      [PURCHASE_ORDER.awaitsSale, '待销售', 'primary'],
      [PURCHASE_ORDER.sold, '已销售', 'success'],
      [PURCHASE_ORDER.partlySold, '部分销售', 'primary'],
      [PURCHASE_ORDER.returned, '退款退货', 'danger'],
      [PURCHASE_ORDER.reopened, '待修改', 'info'],
    ],
    purchase_invoice_status: [
      [INVOICE_STATUS.none, '未收回', 'warning'],
      [INVOICE_STATUS.some, '部分收回', 'primary'],
      [INVOICE_STATUS.all, '已收回', 'success'],
    ],
  },
  counters,
  unfinished,
  seed: seedOrders,
}
