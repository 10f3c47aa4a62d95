import { pick } from '@common/loose'
import { WORK_ORDER, type WorkOrder, type WorkOrderItem } from '@common/work-order'
import { users } from '../account/people'
import type { Area } from '../core/area'
import type { Call } from '../core/call'
import { listPage, resource } from '../core/resource'
import { get, post } from '../core/route'
import { history, workOrders, type StoredOrder } from './records'
import { seedWorkOrders } from './seed'
import { assign, close, PROBLEMS, raise, reply, URGENCIES } from './steps'

const PATH = '/steel/steel/workorder'

function authorOf(call: Call, { sysUserId }: { sysUserId: number }) {
  const { nickName, avatar } = users.get(call, sysUserId)
  return { sysUserId, sysUserName: nickName, avatarUrl: avatar }
}

const view = (order: StoredOrder, call: Call): WorkOrder => ({
  ...pick(order, ['id', 'status', 'title', 'orderLever', 'accepStatus', 'content', 'createTime']),
  ...authorOf(call, order),
  userNameVos: order.acceptors.map((userId) => ({
    userId,
    nickName: users.get(call, userId).nickName,
  })),
})

function listHistory(call: Call) {
  const scope = { firm: call.firmId, orderId: workOrders.own(call, call.input.orderId).id }
  return listPage(call, history, scope, {
    row: (entry): WorkOrderItem => ({ ...entry, ...authorOf(call, entry) }),
  })
}

/**
 * Problems that the staff raise among themselves. Everybody sees all those of their firm, may
 * reply, and may assign one that nobody has yet. Otherwise assigning and closing are for whoever
 * raised it and those it is assigned to. The description is stored as the first reply. HTML is kept
 * as it comes, and cleaned where it is shown.
 */
export const workOrdersArea: Area = {
  name: 'work-orders',
  routes: [
    ...resource(PATH, workOrders, {
      list: { leavesOut: ['content'], row: view },
      getVisible: view,
    }),
    post(PATH, raise),
    post(`${PATH}/relayWorkorder`, (call) => reply(call, workOrders.own(call, call.input.id)), {
      adds: true,
    }),
    post(`${PATH}/assignWorkorder`, (call) => assign(call, workOrders.own(call, call.input.id)), {
      adds: true,
    }),
    post(`${PATH}/closeWorkorder/:id`, (call) => close(call, workOrders.own(call, call.path.id))),
    get('/steel/steel/workorderitem/list', listHistory),
  ],
  dictionaries: {
    work_order_lever: URGENCIES,
    work_order_accep: PROBLEMS,
    work_order_status: [
      [WORK_ORDER.unassigned, '待受理', 'warning'],
      [WORK_ORDER.assigned, '处理中', 'primary'],
      [WORK_ORDER.closed, '已关闭', 'info'],
    ],
  },
  seed: seedWorkOrders,
}
