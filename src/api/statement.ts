/*
 * Reads and changes statements, has invoice applications prepared from them, and passes them
 * through approval and on to other systems. The first group has typed replies, while the further
 * calls mostly leave the reply's type open. Many of those are made by three small helpers, `read`,
 * `step` and `handOver`, which take the name of an operation and give back a function of the id.
 * Invoicing takes two calls in order: `invoiceApply` answers a `uuid`, and `getInvoiceInfo` reads
 * the prepared application by it.
 */
import type { PreparedApplication } from '@common/invoicing'
import type { Id, ListQuery } from '@common/protocol'
import type { Statement, StatementRow } from '@common/statement'
import { del, get, list, path, post, put, readByPost } from './request'
import { withLists } from './with-lists'

const ROOT = '/steel/capital/statement'

export const listStatement = (query: ListQuery) => list<StatementRow>(`${ROOT}/list`, query)
export const getStatement = (id: Id) => get<Statement>(ROOT + path`/${id}`)
export const updateStatement = (statement: Statement) => put(ROOT, statement)
/** Works out the statement's purchase, sales and profit figures. */
export const statementAnalysis = (id: Id) => post(ROOT + path`/statementAnalysis/${id}`)
/** Prepares one invoice application from the statements. */
export const invoiceApply = (ids: Id | Id[]) =>
  post<{ uuid: string }>(ROOT + path`/invoiceApply/${ids}`)
/**
 * The second argument has the shape of the reply, since the lists sit two levels down: buyer and
 * seller each have their own `bankList`.
 */
export const getInvoiceInfo = (uuid: string) =>
  withLists(
    readByPost<{ steelCapitalInvoiceapply: PreparedApplication }>(
      ROOT + path`/getInvoiceInfo/${uuid}`,
    ),
    { steelCapitalInvoiceapply: { buyer: { bankList: [] }, seller: { bankList: [] } } },
  )

// Further calls, for services that offer them.
const read = (operation: string) => (id: Id) => get(ROOT + path`/${operation}/${id}`)
/**
 * For calls that change something, so it posts where `read` gets: `submitOrder(7)` posts to
 * `/steel/capital/statement/submitOrder/7`, with no body. The exports below call it as the module
 * loads, so it has to stand above them.
 */
const step = (operation: string) => (id: Id) => post(ROOT + path`/${operation}/${id}`)
/**
 * These calls lie outside `ROOT`, so a change of that address does not reach them.
 */
const handOver = (operation: string) => (id: Id) =>
  get(path`/system/external/contract/${operation}/${id}`)

export const addStatement = (statement: Statement) => post(ROOT, statement)
/**
 * Has an address of its own, whereas `updateStatement` puts the same type to the bare `ROOT`.
 */
export const editStatement = (statement: Statement) => put(`${ROOT}/editStatement`, statement)
export const delStatement = (id: Id) => del(ROOT + path`/${id}`)
export const salesOrderStatement = (data: object) => post(`${ROOT}/salesOrderStatement`, data)
export const dataRepair = () => post(`${ROOT}/dataRepair`)
export const submitOrder = step('submitOrder')
export const preAdoptOrder = step('preAdoptOrder')
export const preRejectOrder = step('preRejectOrder')
export const finalAdoptOrder = step('finalAdoptOrder')
export const finalRejectOrder = step('finalRejectOrder')
export const synAmount = read('synAmount')
export const gentFile = read('gentFile')
export const getCapitalReceivable = read('getCapitalReceivable')
export const getInvoiceapply = read('getInvoiceapply')
export const getStatementRelation = read('getStatementRelation')
export const getSteelTimeLine = read('getSteelTimeLine')
/**
 * The operation has another name than the export, so a search for the address has to look for
 * `selectWaybillByJSD`.
 */
export const listWaybillByCapitalStatement = read('selectWaybillByJSD')
export const selectCapitalStatementByContract = read('selectCapitalStatementByContract')
export const selectCapitalStatementByPurContract = read('selectCapitalStatementByPurContract')
export const listRelationStatement = (query: ListQuery) => list(`${ROOT}/relationList`, query)
export const listStatementBill = (query: ListQuery) => list(`${ROOT}/billlist`, query)
export const pushStatementsDataToTarvo = handOver('pushStatementsDataToTarvo')
export const pushPaymentDataToTarvo = handOver('pushPaymentDataToTarvo')
export const pushInvoiceDataToTarvo = handOver('pushInvoiceDataToTarvo')
