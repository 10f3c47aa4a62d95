import { OFFICE_APPROVAL } from '@common/approval'
import type { ApplicationMenu } from '@common/menu'
import type { OfficeForm, OfficeRound, OfficeTask, OfficeTemplate } from '@common/office'
import type { Id, ListQuery, Rows } from '@common/protocol'
import { del, get, list, path, post, put, readByPost, request } from './request'
import { tidyReply } from './tidy-reply'
import { withLists } from './with-lists'

export const addRise = (form: object) => post('/oa/oa/invoice', form)
export const updateRise = (form: object) => put('/oa/oa/invoice', form)
export const getRise = (id: Id) => get<OfficeForm>(path`/oa/oa/invoice/${id}`)
export const listRise = (query: ListQuery) => list<OfficeForm>('/oa/oa/invoice/listUserId', query)
export const delRise = (id: Id) => del(path`/oa/oa/invoice/${id}`)

export const addPayment = (form: object) => post('/oa/oa/payment', form)
export const updatePayment = (form: object) => put('/oa/oa/payment', form)
export const getPayment = (id: Id) => get<OfficeForm>(path`/oa/oa/payment/${id}`)
export const listPayment = (query: ListQuery) =>
  list<OfficeForm>('/oa/oa/payment/listUserId', query)
export const delPayment = (id: Id) => del(path`/oa/oa/payment/${id}`)

export const addExpense = (form: object) => post('/oa/oa/account', form)
export const updateExpense = (form: object) => put('/oa/oa/account', form)
export const getExpense = (id: Id) => get<OfficeForm>(path`/oa/oa/account/${id}`)
export const listExpense = (query: ListQuery) =>
  list<OfficeForm>('/oa/oa/account/listUserId', query)
export const delExpense = (id: Id) => del(path`/oa/oa/account/${id}`)

export const sealAdd = (form: object) => post('/oa/oa/seal', form)
export const sealEdit = (form: object) => put('/oa/oa/seal', form)
export const sealDetail = (id: Id) => get<OfficeForm>(path`/oa/oa/seal/${id}`)
export const sealList = (query: ListQuery) => list<OfficeForm>('/oa/oa/seal/listUserId', query)

export const examineList = (query: ListQuery) =>
  list<OfficeTemplate>('/oa/oa/config/templist/oa', query)
export const examineInfo = (id: Id) =>
  withLists(get<OfficeTemplate>(path`/oa/oa/approvaltemplate/${id}`), {
    blockList: [],
    ccUserList: [],
  })
export const examineAdd = (template: object) => post('/oa/oa/approvaltemplate/addoa', template)
export const examineEdit = (template: object) => put('/oa/oa/approvaltemplate', template)
export const examineDel = (id: Id) => del(path`/oa/oa/approvaltemplate/${id}`)

export const getWorkTimeline = (body: { id: Id; type: number }) =>
  readByPost<OfficeRound[] | null>('/oa/oa/task/getWorkTimeline', body)

/** Unlike other lists, this one takes its query as the body. */
export async function getOaListData(data: ListQuery) {
  const reply = await request<Rows<OfficeTask>>({ url: '/oa/oa/task/listAppWait', data })
  for (const row of reply.rows ?? [])
    // Its name doesn't tell that this is an amount.
    if (row.type === OFFICE_APPROVAL.payment) row.remark3 = tidyReply({ money: row.remark3 }).money
  return reply
}

export const oAlistMenu = () =>
  withLists(get<ApplicationMenu[]>('/system/menu/listMenu'), [{ sysMenu: [] }])
