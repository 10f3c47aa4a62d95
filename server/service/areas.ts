import { account } from './account'
import { appConfig } from './appconfig'
import { catalogue } from './catalogue'
import { approvals } from './approvals'
import { colleagues } from './colleagues'
import { certification } from './certification'
import type { Area } from './core/area'
import { dictionaries } from './dictionaries'
import { partnersArea } from './partners'
import { goodsLines } from './goods-lines'
import { contractsArea } from './contracts'
import { plansArea } from './plans'
import { fleet } from './fleet'
import { creditsArea } from './credits'
import { paymentsArea } from './payments'
import { purchaseInvoicesArea } from './purchase-invoices'
import { home } from './home'
import { menus } from './menus'
import { pricingArea } from './pricing'
import { profile } from './profile'
import { purchaseArea } from './purchase'
import { recognition } from './recognition'
import { messages } from './messages'
import { transport } from './transport'
import { waybillsArea } from './waybills'

/** Every area of the service. Seeds run in this order: an area follows those it builds on. */
// prettier-ignore
export const areas: Area[] = [
  dictionaries,
  recognition,
  account,
  profile,
  certification,
  partnersArea,
  colleagues,
  appConfig,
  menus,
  home,
  catalogue,
  goodsLines,
  approvals,
  contractsArea,
  purchaseArea,
  creditsArea,
  paymentsArea,
  purchaseInvoicesArea,
  plansArea,
  pricingArea,
  fleet,
  transport,
  waybillsArea,
  messages,
]
