import { accountArea } from './account'
import { appConfigArea } from './appconfig'
import { approvalsArea } from './approvals'
import { billsArea } from './bills'
import { catalogueArea } from './catalogue'
import { certificationArea } from './certification'
import { colleaguesArea } from './colleagues'
import { contractsArea } from './contracts'
import type { Area } from './core/area'
import { creditsArea } from './credits'
import { dictionariesArea } from './dictionaries'
import { fleetArea } from './fleet'
import { goodsLinesArea } from './goods-lines'
import { homeArea } from './home'
import { invoicingArea } from './invoicing'
import { linkedUnitsArea } from './linked-units'
import { menusArea } from './menus'
import { messagesArea } from './messages'
import { officeArea } from './office'
import { offsetsArea } from './offsets'
import { partnersArea } from './partners'
import { paymentsArea } from './payments'
import { plansArea } from './plans'
import { pricingArea } from './pricing'
import { profileArea } from './profile'
import { purchaseArea } from './purchase'
import { purchaseInvoicesArea } from './purchase-invoices'
import { receivablesArea } from './receivables'
import { recognitionArea } from './recognition'
import { refundsArea } from './refunds'
import { relaysArea } from './relays'
import { returnsArea } from './returns'
import { salesOrdersArea } from './sales-orders'
import { shippingNoticesArea } from './shipping-notices'
import { statementsArea } from './statements'
import { transportArea } from './transport'
import { warehouseArea } from './warehouse'
import { waybillsArea } from './waybills'
import { workOrdersArea } from './work-orders'

/** Every area of the service, each after those that it builds on. Seeds run in this order. */
export const areas: Area[] = [
  accountArea,
  profileArea,
  colleaguesArea,
  dictionariesArea,
  menusArea,
  appConfigArea,
  homeArea,
  recognitionArea,
  catalogueArea,
  goodsLinesArea,
  approvalsArea,
  officeArea,
  workOrdersArea,
  partnersArea,
  linkedUnitsArea,
  certificationArea,
  contractsArea,
  plansArea,
  purchaseArea,
  pricingArea,
  relaysArea,
  shippingNoticesArea,
  fleetArea,
  transportArea,
  waybillsArea,
  salesOrdersArea,
  billsArea,
  creditsArea,
  paymentsArea,
  returnsArea,
  offsetsArea,
  purchaseInvoicesArea,
  statementsArea,
  invoicingArea,
  receivablesArea,
  refundsArea,
  warehouseArea,
  // Last, so that its seed finds the notices of all the others' approvals.
  messagesArea,
]
