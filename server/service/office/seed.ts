/*
 * Fills the demo firm with office data through the service's own routes, so that it passes the
 * same checks as typed input. For each kind the director adds a template first, because the forms
 * made after it carry its id and its chain.
 */
import { OFFICE_APPROVAL } from '@common/approval'
import { OFFICE } from '@common/office'
import { PEOPLE } from '../account/seed'
import type { Demo } from '../core/demo'
import { chainOf, DEMO_FORMS, demoOfficeForm } from './demo'
import { OFFICES } from './records'

/**
 * The position counts: the form in the state at index 2, rejected, takes the subject at index 2 of
 * its type. Running stands last, so the pending form is the newest of its kind.
 */
const STATES = [OFFICE.approved, OFFICE.withdrawn, OFFICE.rejected, OFFICE.running]

/** What the form in each of those states is about. */
const SUBJECTS: Record<number, string[]> = {
  [OFFICE_APPROVAL.invoice]: [
    '上海浦江建设工程有限公司',
    '上海临港钢结构有限公司',
    '上海东岸市政工程有限公司',
    '上海云桥置业有限公司',
  ],
  [OFFICE_APPROVAL.payment]: ['办公室物业费', '会议室改造费', '停车位年费', '办公室季度租金'],
  [OFFICE_APPROVAL.expense]: [
    '赴唐山钢厂看货',
    '赴无锡仓库盘点',
    '赴南京参加展会',
    '赴杭州拜访客户',
  ],
  [OFFICE_APPROVAL.seal]: ['投标授权委托书', '资信证明', '提货委托书', '年度对账确认函'],
}

/** A template of each type, and under it a form in every state. */
export async function seedOffice(demo: Demo) {
  const manager = demo.as(PEOPLE.manager)
  const director = demo.as(PEOPLE.director)
  for (const { type, word } of OFFICES) {
    const movesMoney = type === OFFICE_APPROVAL.payment || type === OFFICE_APPROVAL.expense
    // Where money is paid out the director approves too; otherwise he just gets a copy.
    const chain = movesMoney ? chainOf([manager, director]) : chainOf([manager], [director])
    const template = { name: `${word}审批流程`, typeId: type, ...chain }
    const { id: approvalTempId } = await director.post('/oa/oa/approvaltemplate/addoa', template)

    for (const [at, status] of STATES.entries()) {
      const form = DEMO_FORMS[type](SUBJECTS[type][at], at + 1)
      await demoOfficeForm(demo, type, status, { ...form, ...chain, approvalTempId })
    }
  }
}
