import type { z } from 'zod'
import { pick } from '@common/loose'
import type { PlanProject, PurchaseOrderForm, ReceiveAddress } from '@common/purchase-order'
import type { Call } from '../core/call'
import { defineDrafts } from '../core/drafts'
import { parse } from '../core/fields'
import { parseLines } from '../goods-lines/fields'
import { salesContractFields } from './contract-links'
import { receivingAddress } from './forms'
import { orderLine, type OrderLine } from './lines'

/** What another area knows of an order before the user completes it. */
interface OrderDraft {
  sellerId: number
  /** The price check; `orders.all(call, { pricingId })` finds the orders made of it. */
  pricingId?: number
  /** What it rests on: the next save of one of them ends the draft. */
  sources?: number[]
  /** The sales contract. */
  contractId?: number | null
  /** Each names one of `projects` by its `projectId`. */
  itemList: Partial<Record<keyof z.input<typeof orderLine>, unknown>>[]
  /** The plan's projects, each with what is known of its receiving address. */
  projects: (PlanProject & Partial<Omit<ReceiveAddress, 'projectId'>>)[]
}

export const orderDrafts = defineDrafts<OrderDraft & { itemList: OrderLine[] }>('purchaseOrder')

/** Answers the `uuid` with which the order form is opened. It makes one order at most. */
export const prepareOrder = (call: Call, draft: OrderDraft) =>
  orderDrafts.prepare(
    call,
    { ...draft, itemList: parseLines(orderLine, draft) },
    { sources: draft.sources },
  )

export const planProjectsOf = ({ projects }: OrderDraft): PlanProject[] =>
  projects.map(({ id, projectName }) => ({ id, projectName }))

export function preparedForm(call: Call, uuid: string): PurchaseOrderForm {
  const draft = orderDrafts.read(call, uuid)
  return {
    ...pick(salesContractFields(call, draft.contractId), ['contractId', 'contractCode']),
    uuid,
    sellerId: draft.sellerId,
    itemList: draft.itemList.map((line: OrderLine) => ({ ...line, id: null })),
    steelPurchasePlanProject: planProjectsOf(draft),
    receiveAddressList: draft.projects.map((project) =>
      parse(receivingAddress, { ...project, projectId: project.id }),
    ),
  }
}
