import { roundWeight, sumOf } from '@common/decimal'
import {
  loadingAddress,
  REQUIREMENT,
  unloadingAddress,
  type RequirementFields,
  type RequirementForm,
  type UnloadingSide,
} from '@common/requirement'
import type { Context } from '../core/call'
import { defineFlow } from '../core/flow'
import { FirmKind, type Owned } from '../core/kind'

export const REQUIREMENT_PATH = '/express/express/consignor/require'

interface StoredRequirement extends RequirementFields {
  /** Its dispatch was finished before. Open again to replace a truck, it needs no user to finish it. */
  finishesItself?: true
  /** Where its order sent the goods when this last followed it, and where it sent them itself by then. */
  followed?: { order: UnloadingSide; own: string }
}

export type RequirementRecord = Owned<StoredRequirement>

export const requirements = new FirmKind<StoredRequirement>('requirement', {
  label: '运输需求',
  indexes: ['purchaseOrderId'],
  search: (requirement) => [
    requirement.id,
    requirement.purchaseOrderId,
    ...requirement.itemList.map((line) => line.goodsCate),
    requirement.deliverFullAddress,
    requirement.receiveFullAddress,
    requirement.sysUserName,
  ],
})

/** What replies hold of a requirement. */
export const requirementRow = ({ followed, ...requirement }: RequirementRecord) => requirement

export const requirementsOf = (context: Context, order: { id: number }) =>
  requirements.all(context, { purchaseOrderId: order.id })

type Destination = UnloadingSide & Pick<RequirementFields, 'receiveFullAddress'>

export const destinationOf = (own: Destination) =>
  [own.receiveFullAddress, own.publishReceiveCompany, own.consigneeName, own.consigneeTel].join(
    '\n',
  )

/** Notes where the order sends the goods. What differs from that on the requirement was typed there. */
export const noteFollowed = (order: UnloadingSide | undefined, own: Destination) => ({
  followed: order && { order, own: destinationOf(own) },
})

/** An older version of the program changes the destination without a note. The last one holds no more then. */
export const lastFollowed = (requirement: RequirementRecord) =>
  requirement.followed?.own === destinationOf(requirement) ? requirement.followed.order : undefined

const { published, dispatched, finished } = REQUIREMENT

export const requirementFlow = defineFlow(requirements, {
  edit: { from: [published, dispatched], refusal: '已完成派单，不能再修改' },
  dispatch: {
    from: [published, dispatched],
    to: dispatched,
    refusal: '已完成派单，不能再指派。还有余货的，请待车辆装完后，在采购单中重新发货',
  },
  finish: { from: [published, dispatched], to: finished, refusal: '已完成派单，请勿重复操作' },
  reopen: { from: [finished], to: dispatched, by: 'service' },
})

/** The form, with the fields that follow from it. */
export const completed = (form: RequirementForm) => ({
  ...form,
  deliverFullAddress: loadingAddress(form),
  receiveFullAddress: unloadingAddress(form),
  actualWeight: roundWeight(sumOf(form.itemList, (line) => line.publishWeight)),
})
