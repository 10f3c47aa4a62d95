/*
 * Seeds approval templates as the director: a two-level one for each type in `TYPE_NAMES`, then
 * two more for contracts and purchase orders, so that those offer a choice.
 */
import { APPROVAL, BUSINESS_RECORD } from '@common/approval'
import { PEOPLE } from '../account/seed'
import type { Demo } from '../core/demo'
import { TYPE_NAMES } from './records'
import { templates } from './templates'

export function seedTemplates(demo: Demo) {
  const { call } = demo.as(PEOPLE.director)
  const director = call.user.id
  const manager = demo.as(PEOPLE.manager).call.user.id
  // `Object.keys` answers the type numbers as strings, hence `Number`, without which `examineType`
  // would match no task's numeric type.
  const typesOf = (types: (number | string)[]) =>
    types.map((type) => ({ taskFrom: BUSINESS_RECORD, examineType: Number(type) }))
  for (const type of typesOf(Object.keys(TYPE_NAMES))) {
    templates.create(call, {
      ...type,
      name: '两级审批',
      levels: [[manager], [director]],
      copies: [],
    })
  }
  for (const type of typesOf([APPROVAL.contract, APPROVAL.purchaseOrder])) {
    templates.create(call, { ...type, name: '经理审批', levels: [[manager]], copies: [director] })
    templates.create(call, { ...type, name: '会签审批', levels: [[manager, director]], copies: [] })
  }
}
