/*
 * Turns ticked statements into an invoice application. Preparing checks the statements and stores
 * a draft of their ids, reading builds the form from that draft, and adding spends the draft,
 * creates the record and marks the statements as applied for. Customer, lines and totals are taken
 * from the statements at each step, and the body supplies just the typed terms, the tax rates and
 * the choice of accounts. An edit changes only these.
 */
import { z } from 'zod'
import type { Company } from '@common/company'
import {
  invoiceAccountFields,
  invoiceNameFields,
  INVOICING,
  partiesOf,
  USUAL_TAX_RATE,
  type InvoiceSide,
  type PreparedApplication,
} from '@common/invoicing'
import { joinedOnce, pick } from '@common/loose'
import { OPEN_ANEW, OUTDATED } from '@common/protocol'
import { awaitsApplication, STATEMENT_INVOICING } from '@common/statement'
import type { Call } from '../core/call'
import { keptCopy } from '../core/copies'
import { defineDrafts } from '../core/drafts'
import { field, insist, parse } from '../core/fields'
import { refuse } from '../core/reply'
import { accountOf } from '../partners/lookups'
import { ownCompany, partnerById } from '../partners/views'
import { statements } from '../statements/records'
import {
  invoiceApplicationFlow,
  invoiceApplications,
  INVOICE_TYPE,
  type InvoiceApplicationRecord,
} from './records'
import { linesOf, statementTotals } from './views'

/** A draft is named by the id that it reserves, because one of its two forms posts no other key. */
const drafts = defineDrafts<{ id: number; statementIds: number[] }>('invoiceApplication')

/**
 * A draft holds nothing back, so this is asked again when it is read and when it is saved. Only the list
 * in which the statements were ticked can show which of them are left.
 */
function statementsToInvoice(call: Call, ids: unknown[], areTicked = false) {
  // Ids come as text from the path and as numbers from a draft. A repeated one counts once, so
  // that '5,5,7' gives two statements and its amount is not added twice.
  const chosen = [...new Set(ids.map(Number))].map((id) => statements.own(call, id))
  for (const { id } of chosen) call.basis.add(id)
  const applied = chosen.find((it) => !awaitsApplication(it))
  if (applied && areTicked) refuse(`结算单${applied.id}已申请开票，${OPEN_ANEW}`, OUTDATED)
  if (applied) refuse(`结算单${applied.id}已申请开票`)
  insist([
    [!chosen.some((it) => it.isEmpty), '结算单没有产品，不能申请开票'],
    [chosen.every((it) => it.customerId === chosen[0].customerId), '请选择同一客户的结算单'],
  ])
  return chosen
}

/**
 * The firm's own record is stripped of its contract text, files and users, which the form would
 * otherwise receive with the seller.
 */
function companiesOf(call: Call, customerId: number) {
  const { contractContent, filesListContent, userList, ...seller } = ownCompany(call, call.firmId)
  return { buyer: partnerById(call, customerId), seller }
}

export function prepareInvoiceApplication(call: Call) {
  const chosen = statementsToInvoice(call, call.path.ids.split(','), true)
  const statementIds = chosen.map(({ id }) => id)
  // Reserved before any record exists, so that the form can already show the number it will be
  // saved under.
  const id = call.store.nextId()
  return { uuid: drafts.prepare(call, { id, statementIds }, { uuid: String(id) }) }
}

export function readPrepared(call: Call): PreparedApplication {
  const { id, statementIds } = drafts.read(call, call.path.uuid)
  const chosen = statementsToInvoice(call, statementIds)
  // Lines and totals are worked out anew, so the form shows the statements as they are now, not as
  // they were when ticked.
  const itemList = linesOf(call, chosen)
  return { id, itemList, ...statementTotals(chosen), ...companiesOf(call, chosen[0].customerId) }
}

const isType = (type: number | null) => !type || Object.values<number>(INVOICE_TYPE).includes(type)
/**
 * A blank rate passes here and becomes the usual one in `ratesOf`. Both 0 and 100 are allowed.
 */
const isRate = (rate: number | null) => rate === null || (rate >= 0 && rate <= 100)

/** What can be typed on an application, and changed until it is submitted. */
const terms = z.object({
  invoiceType: field.id.refine(isType, '请选择发票类型'),
  remark: field.longText,
  buyerContactTel: field.text,
  buyerProvince: field.text,
  buyerCity: field.text,
  buyerDistrict: field.text,
  buyerAddress: field.text,
  tenantTel: field.text,
  tenantProvince: field.text,
  tenantCity: field.text,
  tenantDistrict: field.text,
  tenantAddress: field.text,
  itemList: field.list(
    z.object({ id: field.id, taxRate: field.number.refine(isRate, '税率应在0到100之间') }),
  ),
})

/**
 * Images are taken only with a new application. An edit is parsed with `terms`, which drops them.
 */
const newTerms = terms.extend({ images: field.longText })

const ratesOf = (lines: { id: number | null; taxRate: number | null }[]) =>
  Object.fromEntries(lines.map((line) => [line.id, line.taxRate ?? USUAL_TAX_RATE]))

/**
 * Put after the side's name, these make fields such as `buyerBankId` and `tenantName`.
 */
const SHOWN = ['Name', 'Code', 'BankId', 'BankName', 'BankDeposit', 'BankNum'] as const

/** The parties with the accounts that the body names. Choosing an account brings its holder's name. */
function readParties(call: Call, customerId: number, saved?: InvoiceApplicationRecord) {
  const { buyer, seller } = companiesOf(call, customerId)
  function read(side: InvoiceSide, holder: Company) {
    const shown = SHOWN.map((name) => `${side}${name}` as const)
    // While the form still shows what was saved, the saved copy stays, even if the partner has
    // since changed its name. A new application has no such copy.
    const kept = keptCopy(saved && pick(saved, shown), call.input)
    if (kept) return kept
    const id = parse(field.id, call.input[`${side}BankId`])
    return {
      ...invoiceNameFields(side, holder),
      ...invoiceAccountFields(side, id ? accountOf(holder, id) : undefined),
    }
  }
  return { ...read('buyer', buyer), ...read('tenant', seller) }
}

export function addInvoiceApplication(call: Call) {
  // Taking the draft spends it, so the same form cannot be saved twice.
  const { id, statementIds } = drafts.take(call, call.input.id)
  const chosen = statementsToInvoice(call, statementIds)
  const [{ customerId }] = chosen
  const { itemList, ...typed } = parse(newTerms, call.body)
  const totals = statementTotals(chosen)

  // The order of the spreads matters: what was chosen and typed replaces the companies' own
  // details, and the fields after it are set here whatever the body says. Nothing is invoiced yet,
  // so the residue starts as the whole total.
  invoiceApplications.create(
    call,
    {
      ...partiesOf(companiesOf(call, customerId)),
      ...readParties(call, customerId),
      ...typed,
      ...totals,
      status: INVOICING.draft,
      buyerId: customerId,
      tenantId: call.firmId,
      project: joinedOnce(
        chosen.map(({ project }) => project),
        '、',
      ),
      taxRates: ratesOf(itemList),
      invoicesPrice: 0,
      correction: 0,
      invoiceAlreadyAmount: 0,
      invoiceResidue: totals.invoiceTotalPrice,
    },
    id,
  )
  // This mark makes `statementsToInvoice` refuse any other draft that holds one of these
  // statements.
  for (const statement of chosen) {
    const applyStatus = INVOICING.draft
    const invoiceStatus = STATEMENT_INVOICING.applied
    statements.update(call, statement, { applyId: id, applyStatus, invoiceStatus })
  }
  return { id }
}

export function editInvoiceApplication(application: InvoiceApplicationRecord, call: Call) {
  invoiceApplicationFlow.check(call, application, 'edit')
  const { itemList, ...typed } = parse(terms, call.body)
  return {
    ...typed,
    ...readParties(call, application.buyerId, application),
    taxRates: { ...application.taxRates, ...ratesOf(itemList) },
  }
}
