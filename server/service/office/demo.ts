import { OFFICE_APPROVAL, OFFICE_FORM } from '@common/approval'
import { addDate, today } from '@common/days'
import { OFFICE } from '@common/office'
import { PEOPLE } from '../account/seed'
import { approvalOf } from '../approvals/demo'
import type { Actor, Demo } from '../core/demo'
import { DEMO_FILES } from '../core/demo-files'
import { officeOf } from './records'

const entryOf = ({ call }: Actor) => ({ sysUserId: call.user.id })

/** The part of a body that names the approvers, one to a level, and the copy recipients. */
export const chainOf = (approvers: Actor[], copies: Actor[] = []) => ({
  blockList: approvers.map((approver) => ({ appprovalUserList: [entryOf(approver)] })),
  ccUserList: copies.map(entryOf),
})

const cost = (costType: number, expenseMoney: number, expenseContent: string) => ({
  costType,
  expenseMoney,
  expenseContent,
  expenseTime: addDate(today(), -3),
  expenseUrl: DEMO_FILES.voucher,
})

/** A filled-in form of each type, about `subject`. `size` keeps the amounts of several apart. */
export const DEMO_FORMS: Record<number, (subject?: string, size?: number) => object> = {
  [OFFICE_APPROVAL.invoice]: (invoiceRise = '上海浦江建设工程有限公司', size = 1) => ({
    oaApproveRise: [
      {
        riseType: 1,
        invoiceRise,
        qualificationNum: `91310115MA1KS0010${size}`,
        unitAddress: '上海市浦东新区张杨路500号',
        riseNumber: '021-58000010',
        bankDeposit: '上海浦东支行',
        bankNum: `3100150000000010${size}`,
        bankMoney: 86_400 * size,
      },
    ],
  }),
  [OFFICE_APPROVAL.payment]: (paymentMatter = '办公室季度租金', size = 1) => ({
    paymentMatter,
    paymentMoney: 12_600.5 * size,
    paymentWay: 1,
    paymentTime: addDate(today(), 3),
    collectionName: '上海友谊物业管理有限公司',
    bankNum: '31001500000000201',
    bankDeposit: '上海宝山支行',
    paymentUrl: DEMO_FILES.contract,
  }),
  [OFFICE_APPROVAL.expense]: (expenseMatter = '赴唐山钢厂看货', size = 1) => ({
    expenseType: 1,
    expenseMatter,
    oaApproveExpense: [cost(1, 286.5 * size, '往返车票'), cost(2, 320 * size, '住宿')],
  }),
  [OFFICE_APPROVAL.seal]: (sealName = '投标授权委托书', size = 1) => ({
    sealMatter: `${sealName}需加盖印章后寄出`,
    sealType: 1,
    sealName,
    sealSize: size + 1,
    sealTime: addDate(today(), 1),
    sealUrl: DEMO_FILES.contract,
  }),
}

/**
 * Files a form as the trader, to the manager and then the director unless `changes` names another
 * chain, and takes it to `status`. Answers its id.
 */
export async function demoOfficeForm(
  demo: Demo,
  type: number,
  status: number = OFFICE.running,
  changes: object = {},
) {
  const chain = chainOf([demo.as(PEOPLE.manager), demo.as(PEOPLE.director)])
  const body = { ...DEMO_FORMS[type](), ...chain, ...changes }
  const { id } = await demo.as(PEOPLE.trader).post<{ id: number }>(officeOf(type).path, body)

  const approval = approvalOf(demo, type, id, OFFICE_FORM)
  if (status === OFFICE.approved) await approval.approve()
  if (status === OFFICE.rejected) await approval.reject()
  if (status === OFFICE.withdrawn) await approval.withdraw()
  return id
}
