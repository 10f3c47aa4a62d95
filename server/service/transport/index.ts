import { REQUIREMENT, type RequirementDetail } from '@common/requirement'
import type { Area } from '../core/area'
import type { Call } from '../core/call'
import { listPage, resource } from '../core/resource'
import { get, post } from '../core/route'
import { ORDER_PATH, purchaseOrders } from '../purchase/records'
import { purchaseOrderView } from '../purchase/views'
import { readCorrections } from './editing'
import { publishToOnePlace } from './one-place'
import { checkPublishable, publishDelivery } from './publishing'
import { REQUIREMENT_PATH, requirementRow, requirements, type RequirementRecord } from './records'
import { seedRequirements } from './seed'

const detail = (requirement: RequirementRecord, call: Call): RequirementDetail => ({
  ...requirementRow(requirement),
  createBy: requirement.sysUserName,
  deliveryList: purchaseOrderView(call, purchaseOrders.get(call, requirement.purchaseOrderId))
    .deliveryList,
})

/**
 * Publishing an order's delivery makes one requirement for each receiving address, with the goods
 * of that address's project. Trucks are dispatched to a requirement until the user finishes that,
 * even without any. If one of them drops out later, while others still wait for loading, the
 * requirement takes trucks again until none waits. An order may be published in parts: each of its
 * lines keeps its `publishedWeight`, and what the trucks of a finished requirement did not take can
 * be published again.
 *
 * A delivered order of which a tonne or more is left can send it too: it awaits its delivery again,
 * and until that is complete the ordered weights count. While a return or an offset is submitted
 * that is refused, because its weights could not follow.
 */
export const transportArea: Area = {
  name: 'transport',
  routes: [
    get(`${ORDER_PATH}/checkDeliverGoods/:id`, checkPublishable),
    post(`${ORDER_PATH}/deliver`, publishDelivery),
    post(`${ORDER_PATH}/expressPublish`, publishToOnePlace),
    get('/express/express/fahuo/list', (call) =>
      listPage(
        call,
        requirements,
        { firm: call.firmId },
        { equal: ['purchaseOrderId'], row: requirementRow },
      ),
    ),
    ...resource(REQUIREMENT_PATH, requirements, { getVisible: detail, update: readCorrections }),
  ],
  dictionaries: {
    express_require_status: [
      [REQUIREMENT.published, '待派单', 'warning'],
      [REQUIREMENT.dispatched, '已派单', 'primary'],
      [REQUIREMENT.finished, '已完成', 'success'],
    ],
  },
  seed: seedRequirements,
}
