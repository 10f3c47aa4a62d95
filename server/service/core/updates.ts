import { rmSync } from 'node:fs'
import type Database from 'better-sqlite3'
import { STORE_ROW, tables } from './indexes'

/**
 * What has changed in the stored records since the first release, oldest first. A step must do the
 * same for ever, so it is plain SQL, and uses nothing that a later version may change.
 */
export const STEPS = [
  // Purchase invoices name the supplier that issued them, whoever the order's supplier is later.
  `UPDATE records AS invoice SET body = json_set(body, '$.supplierId', (
     SELECT purchase.body ->> 'sellerId' FROM records AS purchase
     WHERE purchase.id = invoice.body ->> 'purchaseOrderId'
       AND purchase.body ->> 'sellerFullName' = invoice.body ->> 'supplierFullName'))
   WHERE kind = 'purchaseInvoice' AND body ->> 'supplierId' IS NULL`,
  // Refunds to customers stand among the receipts, with a minus.
  `UPDATE records AS refund SET kind = 'receipt', body = json_patch(refund.body, (
     SELECT json_object(
       'receivePrice', -(refund.body ->> 'totalPrice'), 'receiveTime', refund.body ->> 'payEndTime',
       'agreementContent', refund.body ->> 'enclosure', 'remark', refund.body ->> 'payReason',
       'otherAmount', 0, 'remark1', '', 'receiveBankId', refund.body ->> 'customerBankId',
       'receiveName', refund.body ->> 'customerName',
       'receiveBankName', refund.body ->> 'customerBankName',
       'receiveBankDeposit', refund.body ->> 'customerBankDeposit',
       'receiveBankNum', refund.body ->> 'customerBankNum',
       'bissinessType', debt.body ->> 'bissinessType', 'statementId', debt.body ->> 'statementId',
       'customerName', debt.body ->> 'customerName', 'project', debt.body ->> 'project')
     FROM records AS debt WHERE debt.id = refund.body ->> 'receivableId'))
   WHERE kind = 'salesRefund'`,
  // Sales orders, bills and statements tell whether their last line was deleted.
  `UPDATE records SET body = json_set(body, '$.isEmpty', json('true'))
   WHERE kind IN ('salesOrder', 'salesBill', 'statement') AND id NOT IN (
     SELECT body ->> 'bissinessId' FROM records WHERE kind = 'goodsitem')`,
  `UPDATE records AS application SET body = json_set(body, '$.isEmpty', json('true'))
   WHERE kind = 'invoiceApplication' AND id NOT IN (
     SELECT body ->> 'applyId' FROM records WHERE kind = 'statement'
     AND body ->> 'isEmpty' IS NULL AND body ->> 'applyId' IS NOT NULL)`,
  // Statements know the state of their invoice application.
  `UPDATE records AS statement SET body = json_set(body, '$.applyStatus', (
     SELECT status FROM records WHERE id = statement.body ->> 'applyId'))
   WHERE kind = 'statement' AND body ->> 'applyId' IS NOT NULL`,
  // Partners are compared by their tax numbers.
  `UPDATE records SET body = json_set(body, '$.qualificationNum',
     upper(replace(body ->> 'qualificationNum', ' ', '')))
   WHERE kind = 'partner'`,
  // An electronic contract names the order that it was drawn up for.
  `UPDATE records AS contract SET body = json_set(contract.body, '$.purchaseOrderId', purchase.id)
   FROM records AS purchase
   WHERE contract.id = purchase.body ->> 'purchaseContractId' AND purchase.kind = 'purchaseOrder'
     AND contract.body ->> 'contractName' = '采购单' || purchase.id || '电子合同'`,
  // Orders could be set by hand to be in an approval that nobody had: they wait for one again.
  `UPDATE records SET body = json_set(body, '$.status', 1)
   WHERE kind = 'purchaseOrder' AND body ->> 'status' IN (2, 3) AND id NOT IN (
     SELECT body ->> 'recordId' FROM records
     WHERE kind = 'application' AND body ->> 'status' = 1)`,
  // An offset is offered only where a truck has unloaded another weight than it had loaded.
  `UPDATE records SET body = json_set(body, '$.offsetStatus', 0)
   WHERE kind = 'purchaseOrder' AND body ->> 'offsetStatus' = 2 AND id NOT IN (
     SELECT waybill.body ->> 'purchaseOrderId'
     FROM records AS waybill, json_each(waybill.body, '$.itemList') AS line
     WHERE waybill.kind = 'waybill'
       AND ifnull(line.value ->> 'actualWeight', 0) <> ifnull(line.value ->> 'dischargeWeight', 0))`,
  // A driver is known by the mobile number, which may have been typed with hyphens and +86.
  `UPDATE records SET body = json_set(body, '$.phonenumber', plain.number)
   FROM (SELECT id AS driver, replace(replace(body ->> 'phonenumber', '-', ''), '+86', '') AS number
     FROM records WHERE kind = 'driver') AS plain
   WHERE id = plain.driver AND plain.number GLOB '1' || replace('0000000000', '0', '[0-9]')`,
  // An application on which invoices were taken off by hand tells which those may be: the one of
  // just that amount, else any of them. Without `json`, newer versions of SQLite store a text.
  `WITH invoice AS MATERIALIZED (
     SELECT invoice.id, application.id AS applyId, -(application.body ->> 'correction') AS taken,
       ifnull(application.body ->> ('$.amountsThen."' || invoice.id || '"'),
         invoice.body ->> 'totalAmount') AS amount
     FROM records AS invoice JOIN records AS application ON application.id = invoice.body ->> 'applyId'
     WHERE invoice.kind = 'salesInvoice' AND application.kind = 'invoiceApplication')
   UPDATE records AS application SET body = json_set(body, '$.amountsThen', json((
     SELECT json_group_object(id, amount) FROM invoice
     WHERE applyId = application.id AND (amount = taken OR 1 <> (
       SELECT count(*) FROM invoice AS other
       WHERE other.applyId = application.id AND other.amount = other.taken)))))
   WHERE kind = 'invoiceApplication' AND body ->> 'correction' < 0`,
  // Receivables tell whether nothing is owed on them.
  '',
  // Electronic contracts are called back from the supplier with their orders.
  `UPDATE records AS contract SET body = json_set(contract.body, '$.status', 8)
   FROM records AS purchase
   WHERE contract.kind = 'contract' AND contract.body ->> 'status' = 6
     AND purchase.id = contract.body ->> 'purchaseOrderId' AND purchase.body ->> 'status' = 12
     AND contract.id NOT IN (SELECT body ->> 'purchaseContractId' FROM records
       WHERE kind = 'purchaseOrder' AND body ->> 'status' <> 12
         AND body ->> 'purchaseContractId' IS NOT NULL)`,
  // Contracts are also found by their ids and names.
  '',
  // Whoever had left their only company was no member of the blank one that they got instead.
  `INSERT INTO records (id, kind, time, search, body)
     SELECT id, 'membership', time, '', json_object('id', id, 'firmId', firmId, 'userId', userId,
       'createTime', time, 'updateTime', time)
     FROM (SELECT (SELECT last FROM sequence) + row_number() OVER () AS id, user.time AS time,
         user.id AS userId, company.value AS firmId
       FROM records AS user, json_each(user.body, '$.firmIds') AS company
       WHERE user.kind = 'user' AND NOT EXISTS (SELECT 1 FROM records AS member
         WHERE member.kind = 'membership' AND member.body ->> 'userId' = user.id
           AND member.body ->> 'firmId' = company.value));
   UPDATE sequence SET last = max(last, (SELECT max(id) FROM records))`,
  // Notices that are settled tell so by their status.
  `UPDATE records SET body = json_set(json_remove(body, '$.isSettled'), '$.status', 1)
   WHERE kind = 'message' AND body ->> 'isSettled'`,
  // Each of two firms finds what they share by the other's name, and （ by (.
  '',
  // Purchase orders keep the project of their sales contract.
  `UPDATE records AS purchase
   SET body = json_set(purchase.body, '$.contractProject', contract.body ->> 'project')
   FROM records AS contract
   WHERE purchase.kind = 'purchaseOrder' AND contract.id = purchase.body ->> 'contractId'`,
  // What follows from purchase orders is found by their projects: the sales contract's and the plan's.
  `UPDATE records AS record SET body = json_set(body, '$.project', (
     SELECT ifnull(group_concat(DISTINCT project.value), '')
     FROM json_each('[' || (record.body ->> 'purchaseOrderId') || ']') AS named
     JOIN records AS purchase ON purchase.id = named.value, json_tree(purchase.body) AS project
     WHERE project.key IN ('project', 'contractProject', 'projectName') AND project.value <> ''))
   WHERE body ->> 'project' = '' AND kind IN ('credit', 'paymentApplication', 'payable', 'payment',
     'purchaseInvoice', 'purchaseReturn', 'offset', 'refund')`,
]

/** The version of the databases that this program writes. */
export const latestVersion = () => STEPS.length + 1

/** Keeps every other program out of an older database, and leaves a copy of it beside the file. */
export function prepareUpdate(db: Database.Database, version: number) {
  db.pragma('locking_mode = EXCLUSIVE')
  // SQLite refuses this while another program has the file open.
  db.pragma('journal_mode = DELETE')
  const copy = `${db.name}.v${version}`
  for (const file of [copy, `${copy}-journal`]) rmSync(file, { force: true })
  db.prepare('VACUUM INTO ?').run(copy)
  console.log(`Updating the database. The old one stays in ${copy}`)
}

/**
 * Takes the steps since `version`, and stores every record anew, so that its columns, search text
 * and computed fields are this program's. Needs a transaction, in which the caller makes the
 * indexes again.
 */
export function update(db: Database.Database, version: number) {
  const indexes = db.prepare(`SELECT name FROM sqlite_schema WHERE type = 'index' AND sql NOT NULL`)
  for (const name of indexes.pluck().all()) db.exec(`DROP INDEX "${name}"`)
  for (const step of STEPS.slice(version - 1)) db.exec(step)

  const select = db.prepare('SELECT kind, body FROM records WHERE id = ?')
  const store = db.prepare(STORE_ROW)
  for (const id of db.prepare('SELECT id FROM records').pluck().all()) {
    const { kind, body } = select.get(id) as { kind: string; body: string }
    try {
      const row = tables.get(kind)?.rowOf(JSON.parse(body))
      if (row) store.run(row)
    } catch (cause) {
      throw new Error(`the update fails at the ${kind} ${id}`, { cause })
    }
  }
}
