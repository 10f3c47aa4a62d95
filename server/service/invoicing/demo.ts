/*
 * Makes applications and invoices by posting what the page would post, so that they pass the same
 * checks as a user's. `demoInvoiceApplication` prepares a form, saves it, and then runs the stages
 * that `WAYS` lists for the wanted status. The smaller helpers each perform one such request and
 * are also used alone by tests.
 */
import { APPROVAL } from '@common/approval'
import { roundMoney } from '@common/decimal'
import {
  INVOICING,
  partiesOf,
  type InvoiceApplication,
  type InvoicingForm,
  type PreparedApplication,
} from '@common/invoicing'
import { PEOPLE } from '../account/seed'
import { approvalOf, approvalWays, type ApprovalStage } from '../approvals/demo'
import type { Actor, Demo } from '../core/demo'
import { DEMO_FILES } from '../core/demo-files'
import { STATEMENT_PATH } from '../statements/records'
import { INVOICE_APPLICATION_PATH, INVOICE_PATH, INVOICE_TYPE } from './records'

// Invoice applications and invoices for seeds and tests, made through the service's own operations.

type Named = { id: number }

/** What the page would send for these statements. */
export async function demoInvoicingForm(actor: Actor, settled: Named[]): Promise<InvoicingForm> {
  // An array in a template is joined with commas, so ids 12 and 15 give `12,15`, as the route
  // expects.
  const { uuid } = await actor.post(`${STATEMENT_PATH}/invoiceApply/${settled.map(({ id }) => id)}`)
  const reply = await actor.post(`${STATEMENT_PATH}/getInvoiceInfo/${uuid}`)
  const prepared: PreparedApplication = reply.steelCapitalInvoiceapply
  // The reply holds the parties as two companies, but the form posts them as flat fields.
  return { ...prepared, ...partiesOf(prepared), invoiceType: INVOICE_TYPE.special }
}

/** Uploads invoices, given as amounts by their numbers. */
export const demoInvoices = (actor: Actor, { id }: Named, amounts: Record<string, number>) =>
  actor.post(INVOICE_PATH, {
    applyId: id,
    images: Object.keys(amounts)
      .map(() => DEMO_FILES.voucher)
      .join(),
    list: Object.entries(amounts).map(([invoiceNumber, totalAmount]) => ({
      invoiceNumber,
      totalAmount,
    })),
  })

export const demoClose = (actor: Actor, { id }: Named) =>
  actor.post(`${INVOICE_APPLICATION_PATH}/overInvoice/${id}`)

export const readInvoiceApplication = (actor: Actor, { id }: Named) =>
  actor.get<InvoiceApplication>(`${INVOICE_APPLICATION_PATH}/${id}`)

type Stage = ApprovalStage | 'invoicePart' | 'invoiceAll' | 'close'

/**
 * Stages run from left to right, and each needs the status that the one before it leaves.
 * `satisfies` checks the stages but keeps the exact keys, from which `DemoInvoicingStatus` is
 * made.
 */
const WAYS = {
  ...approvalWays(INVOICING),
  [INVOICING.underWay]: ['approve', 'invoicePart'],
  [INVOICING.closed]: ['approve', 'invoiceAll', 'close'],
} satisfies Record<number, Stage[]>

export type DemoInvoicingStatus = keyof typeof WAYS

/** Applies for the statements' invoices and takes the application to `status`. */
export async function demoInvoiceApplication(
  demo: Demo,
  status: DemoInvoicingStatus,
  settled: Named[],
) {
  const handler = demo.as(PEOPLE.trader)
  const form = await demoInvoicingForm(handler, settled)
  await handler.post(INVOICE_APPLICATION_PATH, form)
  // The id, padded to 16 digits, keeps the numbers of different applications apart: id 57 ends in
  // 0000000000000057. A second call for the same application would repeat its number, so a way has
  // one invoice stage at most.
  const invoice = (amount: number) =>
    demoInvoices(handler, form, { [`2631${String(form.id).padStart(16, '0')}`]: amount })
  // These are functions, so that a stage does nothing until its turn comes.
  const stages: Record<Stage, () => Promise<unknown>> = {
    ...approvalOf(demo, APPROVAL.invoiceApplication, form.id),
    // Half of an odd number of cents has to be rounded to be an amount.
    invoicePart: () => invoice(roundMoney(form.invoiceTotalPrice / 2)),
    invoiceAll: () => invoice(form.invoiceTotalPrice),
    close: () => demoClose(handler, form),
  }
  for (const stage of WAYS[status]) await stages[stage]()
  return readInvoiceApplication(handler, form)
}
