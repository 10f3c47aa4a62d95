/*
 * Carries out what is done to a saved purchase order: concluding its contract, pushing it to the
 * supplier and setting its state by hand. Each action loads the order through `own` and changes it
 * through `purchaseOrderFlow`, which is given the name of the step. The checks that a flow step
 * does not cover stand before the move.
 */
import { z } from 'zod'
import { timestamp } from '@common/days'
import { chosenStateChecks, ORDER_PUSH, PURCHASE_ORDER } from '@common/purchase-order'
import { runningOn } from '../approvals/records'
import type { Call } from '../core/call'
import { field, filled, insist, parse } from '../core/fields'
import { refuse, topLevel } from '../core/reply'
import { get, post } from '../core/route'
import { besides, checkSeen } from '../core/saves'
import { receiverOf, usersBehind } from '../partners/lookups'
import { addressOf } from '../partners/sending'
import {
  callBackContract,
  isCalledOff,
  leaveElectronicContract,
  orderNews,
  WITHOUT_CONTRACT,
} from './agreement'
import { generateContract, linkedContract } from './contract-links'
import {
  ORDER_PATH,
  purchaseOrderFlow,
  purchaseOrders,
  RETURN_GOODS_PATH,
  type PurchaseOrderRecord,
} from './records'

/** Each of the three ways to a contract ends here. */
const concludeContract =
  (read: (call: Call, order: PurchaseOrderRecord) => Partial<PurchaseOrderRecord>) =>
  (call: Call) => {
    const order = purchaseOrders.own(call, call.input.id)
    // `WITHOUT_CONTRACT` is spread first, so what it resets stays reset unless the new contract
    // sets it. Details of an earlier contract thus do not linger beside the new one.
    const concluded = { ...WITHOUT_CONTRACT, ...read(call, order) }
    // Linking the same contract again leaves it alone; an upload or a different contract gives up
    // the former one.
    if (concluded.purchaseContractId !== order.purchaseContractId) {
      leaveElectronicContract(call, order)
    }
    purchaseOrderFlow.move(call, order, 'contract', concluded)
  }

const upload = z.object({
  agreementContent: filled('请先上传采购合同', field.longText),
  isSign: field.flag,
})

const uploadContract = concludeContract((call) => parse(upload, call.body))

const makeElectronicContract = concludeContract((call, order) => ({
  purchaseContractId: generateContract(call, order).id,
  isSign: 1,
}))

const linkContract = concludeContract((call, order) => ({
  purchaseContractId: linkedContract(call, order, call.input.purchaseContractId).id,
}))

/**
 * Serves both the list of people to push to and the push itself, so the two refuse an order on the
 * same grounds.
 */
function supplierOnService(call: Call, order: PurchaseOrderRecord) {
  const supplier = addressOf(call, order.payees.seller!.qualificationNum, order.sellerId)
  const firm = receiverOf(call, supplier, '该供应商尚未入驻，无法推送')
  purchaseOrderFlow.check(call, order, 'push')
  return { firmId: firm.id, userList: usersBehind(call, supplier) }
}

function pushToSupplier(call: Call) {
  const order = purchaseOrders.own(call, call.input.pushOrderId)
  call.basis.add(order.id)
  const { firmId, userList } = supplierOnService(call, order)
  if (order.pushStatus) refuse('该采购单已推送')
  // The id may arrive as text, hence `Number`. It must be among the supplier's own users, or the
  // push is refused.
  const user =
    userList.find(({ userId }) => userId === Number(call.input.pushUserId)) ??
    refuse('推送人不是该供应商的成员')
  purchaseOrderFlow.move(call, order, 'push', {
    pushStatus: ORDER_PUSH.pushed,
    pushUserId: user.userId,
    pushTime: timestamp(),
    otherFirmId: firmId,
  })
  return topLevel({ msg: '推送成功' })
}

/** Anyone of the firm may set an order's state, but not past its approvers; credits and counters follow. */
function setStatus(call: Call, id: unknown, wanted: unknown) {
  const order = purchaseOrders.own(call, id)
  // An unknown state becomes undefined here and is refused below, once a running approval has been
  // ruled out.
  const status = Object.values(PURCHASE_ORDER).find((known) => known === parse(field.id, wanted))
  // Moved under a running approval, the order could be neither adopted nor rejected.
  if (runningOn(call, order)) refuse('订单正在审批中，请先撤回审批')
  if (!status) refuse('订单状态有误')
  insist(chosenStateChecks({ isApproved: !!order.isApproved }, status))
  // What is on the road will be owed for, and the supplier counts on what it has confirmed.
  checkSeen(call, besides(order.id), '采购单已有新的发货、派车或合同确认')
  // Any state other than `sold` sets this to false, so moving an order on from `sold` opens its
  // sale again.
  const isSaleClosed = status === PURCHASE_ORDER.sold
  call.subjects.add(order.id)
  const moved = purchaseOrderFlow.move(call, order, 'set', { status, isSaleClosed })
  // News is due only when the order crosses between called off and not called off. A move from one
  // called-off state to another ends here.
  if (isCalledOff(moved) === isCalledOff(order)) return
  const news = orderNews.insert(call, { purchaseOrderId: order.id })
  // Reinstating an order also leaves news, but only calling it off calls back the contract, which
  // needs the id of the news just inserted.
  if (isCalledOff(moved)) callBackContract(call, moved, news.id)
}

/** What the list and the detail page do with a saved order. */
export const actionRoutes = [
  post(`${ORDER_PATH}/contractUpload`, uploadContract),
  post(`${ORDER_PATH}/gentLetsign`, makeElectronicContract),
  post(`${ORDER_PATH}/purchaseorderLinkContract`, linkContract),
  get(`${ORDER_PATH}/getPurchaseSupplier/:id`, (call) => ({
    userList: supplierOnService(call, purchaseOrders.own(call, call.path.id)).userList,
  })),
  post(`${ORDER_PATH}/pushOrderToSupplier`, pushToSupplier),
  post(`${ORDER_PATH}/edit`, (call) => setStatus(call, call.input.id, call.input.status)),
  post(`${RETURN_GOODS_PATH}/:id`, (call) =>
    setStatus(call, call.path.id, PURCHASE_ORDER.returned),
  ),
]
