/*
 * Tests the office forms through their routes, acting as several people of one demo firm and one
 * from another firm. One service serves the whole run, so forms and templates made by one test are
 * still there in the next. The tests therefore look for a form by its id, or take the first row of
 * a list that puts the newest first. They cover who may read, change and decide a form, what the
 * service works out itself, which bodies it refuses, and how templates are kept apart from those
 * of business records.
 */
import { expect, test } from 'vitest'
import { BUSINESS_RECORD, OFFICE_APPROVAL, OFFICE_FORM } from '@common/approval'
import { OFFICE, OFFICE_TASKS, type OfficeTask } from '@common/office'
import { approvalOf } from '../approvals/demo'
import type { Actor } from '../core/demo'
import { testService } from '../testing'
import { chainOf, DEMO_FORMS, demoOfficeForm } from './demo'
import { officeOf, OFFICES } from './records'

/**
 * The supplier's trader belongs to another firm, which makes him a forbidden approver for the
 * trader's forms and gives the template test a list without seeded templates.
 */
const { demo, trader, manager, director, supplierTrader } = await testService()
const { invoice, payment, expense, seal } = OFFICE_APPROVAL

const EXPENSE = officeOf(expense).path
const TEMPLATE = '/oa/oa/approvaltemplate'

/**
 * Later spreads win, so `changes` can replace a demo value as well as the default chain, in which
 * the manager is the sole approver.
 */
const formOf = (type: number, changes: object = {}) => ({
  ...DEMO_FORMS[type](),
  ...chainOf([manager]),
  ...changes,
})

/**
 * Each person sees their own tasks, so `type` picks a list of the approval centre here, not a type
 * of form.
 */
const tasksOf = (person: Actor, type: number) =>
  person.get<OfficeTask[]>('/oa/oa/task/listAppWait', { type })

/** The lists of the approval centre in which a form stands, as often as it does. */
async function placesOf(id: number) {
  // Rows are collected without removing repeats, so a form that stood twice in a list would give
  // two equal entries and fail the comparison.
  const places = []
  for (const [name, person] of Object.entries({ trader, manager, director })) {
    for (const [list, type] of Object.entries(OFFICE_TASKS)) {
      // `remark6` carries the id of the form, which is the one way to tell its rows from those of
      // other tests.
      const rows = (await tasksOf(person, type)).filter((row) => row.remark6 === id)
      places.push(...rows.map(({ status }) => `${name} ${list} ${status}`))
    }
  }
  return places
}

// The manager approves these forms but files none, and the list is limited to the caller's own,
// hence his empty answer.
test('the demo firm has each form in every state', async () => {
  for (const { path } of OFFICES) {
    const rows = await trader.get<{ status: number }[]>(`${path}/listUserId`)
    expect(new Set(rows.map(({ status }) => status))).toEqual(new Set([1, 2, 3, 4]))
    expect(await manager.get(`${path}/listUserId`)).toEqual([])
  }
})

// Sending again leaves a second submission with steps of its own beside the first. Without the
// filter in `listTasks` the trader would see two rows under submitted, and the manager two under
// handled after his second decision.
test('a form that is rejected and sent again stands once in the lists of each person', async () => {
  const chain = chainOf([manager], [director])
  const id = await demoOfficeForm(demo, expense, OFFICE.running, chain)
  const approval = approvalOf(demo, expense, id, OFFICE_FORM)
  // Each person is expected in exactly one list. The state is that of the form itself, so the same
  // word shows in all three rows.
  const standsIn = async (list: string, state: string) =>
    expect(await placesOf(id)).toEqual([
      `trader submitted ${state}`,
      `manager ${list} ${state}`,
      `director copied ${state}`,
    ])

  await standsIn('waiting', '审批中')
  await approval.reject('缺发票')
  await standsIn('handled', '驳回')
  // Saving a rejected form submits it again at once, to the chain in this body, so no separate
  // submit call follows.
  await trader.put(EXPENSE, formOf(expense, { id, ...chain }))
  await approval.adopt()
  await standsIn('handled', '同意')

  // The timeline keeps both rounds, the rejected one first with its remark, although the lists
  // show the form once.
  expect(await trader.post('/oa/oa/task/getWorkTimeline', { id, type: expense })).toMatchObject([
    { list: { 0: [{ showType: 5, approvalStatus: 2, examineText: '缺发票' }] } },
    { list: { 0: [{ showType: 4, approvalStatus: 1 }] }, cclist: [{ sysUserName: '王建国' }] },
  ])
})

// The two forms differ in their copies alone, so the director's access to the second can come from
// nothing but his copy.
test('a form is read by its applicant, its approvers and who got a copy, and by no other', async () => {
  const id = await demoOfficeForm(demo, expense, OFFICE.running, chainOf([manager]))
  const copied = await demoOfficeForm(demo, expense, OFFICE.running, chainOf([manager], [director]))
  const read = (person: Actor, form: number) => person.get(`${EXPENSE}/${form}`)
  for (const person of [trader, manager]) expect(await read(person, id)).toMatchObject({ id })
  expect(await read(director, copied)).toMatchObject({ id: copied })

  // An outsider is refused the form itself, while its timeline answers with an empty list instead
  // of an error.
  await expect(read(director, id)).rejects.toThrow('无权查看')
  expect(await director.post('/oa/oa/task/getWorkTimeline', { id, type: expense })).toEqual([])
})

test.each([
  [invoice, ['企业单位', '上海浦江建设工程有限公司', '91310115MA1KS00101']],
  [payment, ['办公室季度租金', 12600.5, '银行转账']],
  [expense, ['差旅报销', '赴唐山钢厂看货', '交通费']],
  [seal, ['投标授权委托书需加盖印章后寄出', '公章', '投标授权委托书']],
])('the task of a form of type %i holds its three facts', async (type, facts) => {
  await demoOfficeForm(demo, type)
  // The waiting list is newest first, so its first row is the form made just above, ahead of the
  // seeded ones and those of earlier cases.
  const [{ remark2, remark3, remark4 }] = await tasksOf(manager, OFFICE_TASKS.waiting)
  expect([remark2, remark3, remark4]).toEqual(facts)
})

// The body claims a state, an applicant and a total, and none of them is kept.
test("the state, the applicant and the total are the service's own", async () => {
  // The last amount is left blank: it adds nothing to the total and is stored as null. Plain
  // floating point would give 0.7999999999999999 for 0.7 + 0.1, so the expected 0.8 also shows
  // that the sum is decimal.
  const oaApproveExpense = ['0.7', '0.1', ''].map((expenseMoney) => ({ expenseMoney }))
  const claimed = { status: OFFICE.approved, createBy: '王建国', expenseMoney: 9999 }
  const { id } = await trader.post(EXPENSE, formOf(expense, { ...claimed, oaApproveExpense }))
  expect(await manager.get(`${EXPENSE}/${id}`)).toMatchObject({
    status: OFFICE.running,
    createBy: '陈立',
    expenseMoney: 0.8,
    oaApproveExpense: [{ expenseMoney: 0.7 }, { expenseMoney: 0.1 }, { expenseMoney: null }],
  })
})

// Each row holds the expected message, the type of form and the change that spoils an otherwise
// valid body. Approvers and copied colleagues are both held to the applicant's firm, a text of
// blanks counts as missing, and the message on an item counts from one, so the second amount is
// named 2.
test.each([
  ['请选择至少一个审批人！', seal, { blockList: null }],
  ['请选择本企业的同事', seal, chainOf([supplierTrader])],
  ['请选择本企业的同事', seal, chainOf([manager], [supplierTrader])],
  ['印章类型有误', seal, { sealType: 99 }],
  ['付款金额不能小于0.01元', payment, { paymentMoney: '0.000000001' }],
  [
    '报销明细2的费用金额不能小于0.01元',
    expense,
    { oaApproveExpense: [{ expenseMoney: 1 }, { expenseMoney: 0 }] },
  ],
  ['请输入报销事由！', expense, { expenseMatter: ' ' }],
  ['请添加发票明细', invoice, { oaApproveRise: [] }],
])('a form is refused with "%s"', async (text, type, changes) => {
  await expect(trader.post(officeOf(type).path, formOf(type, changes))).rejects.toThrow(text)
})

// Follows one form through submission, withdrawal, a second submission and approval, trying at
// each stage who may act.
test('only the applicant withdraws or sends again, and only the pending approver decides', async () => {
  const id = await demoOfficeForm(demo, expense)
  const approval = approvalOf(demo, expense, id, OFFICE_FORM)
  const change = (by: Actor) => by.put(EXPENSE, formOf(expense, { id }))
  const task = { taskFrom: OFFICE_FORM, examineType: expense, bissinessId: id }
  // The step is fetched while the first submission is pending and is used again later, once that
  // submission has been withdrawn.
  const step = await manager.post('/oa/oa/task/hasExamineWait', task)

  for (const person of [trader, director]) {
    await expect(person.post('/oa/oa/task/adoptTask', step)).rejects.toThrow('不是该审批的审批人')
  }
  // The applicant himself cannot change a form under approval: he has to withdraw it first.
  await expect(change(trader)).rejects.toThrow('状态已变动')
  await expect(approval.withdraw(manager)).rejects.toThrow('仅经办人')
  await approval.withdraw()
  await expect(change(manager)).rejects.toThrow('仅经办人')
  await change(trader)
  // The form is pending again by now, but this step belongs to the withdrawn submission. Deciding
  // it must not decide the new one.
  await expect(manager.post('/oa/oa/task/adoptTask', step)).rejects.toThrow('已被撤回')
  await approval.approve()
  await expect(change(trader)).rejects.toThrow('状态已变动')
})

// Type numbers are unique only together with `taskFrom`: the number for payment also names a
// business type. The lookup, the timeline and the withdrawal must each miss the form when asked on
// the business side.
test('a form is not found under the business type of the same number', async () => {
  const id = await demoOfficeForm(demo, payment)
  const task = { taskFrom: BUSINESS_RECORD, examineType: payment, bissinessId: id }
  expect(await manager.post('/oa/oa/task/hasExamineWait', task)).toEqual({ waitId: null })
  const timeline = trader.post('/steel/steel/common/getWorkTimeline', { id, type: payment })
  expect(await timeline).toEqual([])
  const withdrawal = { taskFrom: BUSINESS_RECORD, bissType: payment, bissId: id }
  await expect(trader.post('/oa/oa/task/cancelTask', withdrawal)).rejects.toThrow('不存在')
})

/**
 * Asks for the templates offered to someone about to submit a record of this type.
 */
const templatesFor = async (person: Actor, taskFrom: number, typeId: number) =>
  (await person.post('/oa/oa/config/getApprovalByBis', { taskFrom, typeId })).temp

// The type is sent as a string, which the route accepts. After both deletions the list must be
// empty, which holds because this firm has no other seal template.
test('the newest template leads, and a deleted one stays deleted', async () => {
  const template = { name: '加急', typeId: String(seal), ...chainOf([supplierTrader]) }
  const add = (name: string) => supplierTrader.post(`${TEMPLATE}/addoa`, { ...template, name })
  const made = [await add('旧'), await add('新')]
  const offered = () => templatesFor(supplierTrader, OFFICE_FORM, seal)
  expect(await offered()).toMatchObject([{ name: '新' }, { name: '旧' }])

  for (const { id } of made) await supplierTrader.del(`${TEMPLATE}/${id}`)
  expect(await offered()).toEqual([])
})

// Both sorts of template share one store, so the id is real and belongs to the trader's own firm.
// It is `taskFrom` that keeps it out of the office routes.
test("a business record's template cannot be listed, changed or deleted here", async () => {
  const [{ id }] = await templatesFor(trader, BUSINESS_RECORD, payment)
  const rows = await trader.get<{ id: number }[]>('/oa/oa/config/templist/oa')
  expect(rows.map((row) => row.id)).not.toContain(id)
  const own = { id, name: '自己批', typeId: payment, ...chainOf([trader]) }
  await expect(trader.put(TEMPLATE, own)).rejects.toThrow('不存在')
  await expect(trader.del(`${TEMPLATE}/${id}`)).rejects.toThrow('不存在')
})
