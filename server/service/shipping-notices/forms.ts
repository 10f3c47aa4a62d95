import { z } from 'zod'
import { roundWeight, sumOf, toNumber } from '@common/decimal'
import { findById, pick } from '@common/loose'
import {
  NOTICE_LINE_FIELDS,
  noticeChecks,
  noticeLines,
  noticeSubtitle,
  SHIPPING_NOTICE_OPEN,
  type NoticeFields,
  type NoticeLine,
} from '@common/shipping-notice'
import { firms } from '../account/people'
import { purchaseContractOf } from '../contracts/lookups'
import { contracts, type ContractRecord } from '../contracts/records'
import type { Call, Context } from '../core/call'
import { field, filled, insist, parse } from '../core/fields'
import { refuse } from '../core/reply'
import { partnerOf } from '../partners/lookups'
import { ROLE } from '../partners/records'
import { ownCompany } from '../partners/views'
import { plans } from '../plans/records'
import { linesOfPlan } from '../plans/views'
import { shippingNotices } from './records'

const noticeForm = z.object({
  planId: field.id,
  toEntId: field.id,
  contractId: field.id,
  fromUserId: field.id,
  fromLeaderId: field.id,
  toUserName: field.text,
  toLeaderName: field.text,
  noticeTime: field.day,
  remark: field.longText,
  itemContent: z.string().catch(''),
})

const lineForm = z.object({
  id: field.id,
  preWeight: field.weight,
  goodsSteelmills: field.list(filled('请选择品牌/产地')),
})

/** A notice holds every line of its plan. The form gives weights and origins; no price is kept. */
function readLines(call: Call, plan: { id: number }, typed: z.output<typeof lineForm>[]) {
  const planLines = linesOfPlan(call, plan)
  const changed = () => refuse('采购计划已变更，请返回后重新打开')
  if (typed.length !== planLines.length) changed()
  // Not on the plan, which may get another name meanwhile.
  for (const { id } of planLines) call.basis.add(id)
  return planLines.map((line): NoticeLine => {
    const { preWeight, goodsSteelmills } = typed.find(({ id }) => id === line.id) ?? changed()
    return { ...pick(line, NOTICE_LINE_FIELDS), preWeight: toNumber(preWeight), goodsSteelmills }
  })
}

/** What a notice has copied, as its firm, plan and contract have it by now. Weights and origins were typed. */
export function currentCopies(context: Context, notice: NoticeFields) {
  const planned = linesOfPlan(context, { id: Number(notice.planId) })
  const lines = noticeLines(notice.itemContent).map((line) => ({
    ...line,
    ...pick(findById(planned, line.id) ?? line, NOTICE_LINE_FIELDS),
  }))
  const { contractCode } = contracts.find(context, notice.contractId) ?? notice
  const { entName } = firms.get(context, notice.fromEntId)
  return { title: entName, fromEntName: entName, contractCode, itemContent: JSON.stringify(lines) }
}

/** Lists show and find a notice by the number that is stored with it. */
export function keepContractCode(context: Context, contract: ContractRecord, before = contract) {
  if (contract.contractCode === before.contractCode) return
  const { id: contractId, firmId: firm, contractCode } = contract
  const open = { firm, status: SHIPPING_NOTICE_OPEN, contractId }
  for (const notice of shippingNotices.all(context, open)) {
    shippingNotices.update(context, notice, { contractCode })
  }
}

/** An electronic contract is deleted when its order changes, whatever notices name it. */
export function checkContract(context: Context, { contractId, contractCode }: NoticeFields) {
  if (contracts.find(context, contractId)) return
  refuse(`合同${contractCode}已作废，请驳回或删除该通知单，再重新填写`)
}

/** The form names companies, people and the contract by their ids; their names are ours. */
export function readNotice(call: Call): NoticeFields & { totalWeight: number } {
  const form = parse(noticeForm, call.body)
  const typed = parse(field.list(lineForm), noticeLines(form.itemContent))
  insist(noticeChecks(form, typed))

  const plan = plans.own(call, form.planId)
  const supplier = partnerOf(call, form.toEntId, ROLE.supplier)
  const contract = purchaseContractOf(call, form.contractId)
  if (contract.sellerId !== supplier.id) refuse('该合同不属于所选供货单位')
  const own = ownCompany(call, call.firmId)
  const colleague = (id: number | null) =>
    own.userList.find((member) => member.id === id) ?? refuse('请重新选择收货单位的人员')
  const [handler, leader] = [form.fromUserId, form.fromLeaderId].map(colleague)
  const lines = readLines(call, plan, typed)

  return {
    ...form,
    planId: plan.id,
    title: own.entName,
    subtitle: noticeSubtitle(supplier.entName),
    fromEntId: own.id,
    fromEntName: own.entName,
    fromUserId: handler.id,
    fromUserName: handler.nickName,
    fromLeaderId: leader.id,
    fromLeaderName: leader.nickName,
    toEntId: supplier.id,
    toEntName: supplier.entName,
    contractId: contract.id,
    contractCode: contract.contractCode,
    itemContent: JSON.stringify(lines),
    totalWeight: roundWeight(sumOf(lines, (line) => line.preWeight)),
  }
}
