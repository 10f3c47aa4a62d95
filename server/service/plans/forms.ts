import { z } from 'zod'
import { CONTRACT } from '@common/contract'
import { toNumber } from '@common/decimal'
import { planChecks } from '@common/plan'
import { salesContractOf } from '../contracts/lookups'
import type { Call } from '../core/call'
import { field, insist, parse } from '../core/fields'
import { refuse } from '../core/reply'
import { goodsLine } from '../goods-lines/fields'
import { projects, type LineFields, type Plan } from './records'

const planLine = goodsLine.extend({
  preWeight: field.weight,
  unitPrice: field.number.refine((price) => !price || price > 0, '单价不能小于0'),
  warehouse: field.flag,
  projectId: field.id,
})

const planForm = z.object({
  name: field.text,
  salesContractId: field.id,
  project: field.longText,
  filesListContent: field.longText,
  itemList: field.list(planLine),
})

/** The head of a new plan, or of the `stored` one after its edit. */
export function readPlan(call: Call, stored?: Plan) {
  const form = parse(planForm, call.body)
  insist(planChecks({ ...form, id: stored?.id }))

  const contract = salesContractOf(call, form.salesContractId)
  // A plan keeps its contract, whatever has become of that since.
  if (contract.id !== stored?.salesContractId && contract.status !== CONTRACT.approved) {
    refuse('请选择审批通过的销售合同')
  }
  return {
    name: form.name,
    project: form.project,
    filesListContent: form.filesListContent,
    salesContractId: contract.id,
    contractName: contract.contractName,
    buyerFullName: contract.buyerFullName ?? '',
  }
}

/** The lines of a form that `readPlan` has accepted. */
export const readLines = (call: Call): LineFields[] =>
  parse(planForm, call.body).itemList.map((line) => ({
    ...line,
    preWeight: toNumber(line.preWeight),
    projectId: projects.own(call, line.projectId).id,
  }))
