/*
 * Builds what the client sees of a plan by joining the stored record with its files, lines and
 * price checks at the time of reading. Nothing joined here is written back.
 */
import { splitFiles } from '@common/files'
import { pick } from '@common/loose'
import { RECEIVER_FIELDS, type PlanLine, type PurchasePlan } from '@common/plan'
import type { Context } from '../core/call'
import { planLines, priceChecks, projects, type Plan } from './records'

/** A plan's lines, each with the receiver of its delivery project. */
export const linesOfPlan = (context: Context, plan: { id: number }): PlanLine[] =>
  planLines.of(context, plan).map((line) => {
    // Spread after the line, so the project's current receiver wins over any field of the same
    // name.
    const project = projects.get(context, line.projectId)
    return { ...line, ...pick(project, RECEIVER_FIELDS) }
  })

export const planView = (context: Context, plan: Plan): PurchasePlan => ({
  ...plan,
  filesList: splitFiles(plan.filesListContent),
  itemList: linesOfPlan(context, plan),
  purchasePricingList: priceChecks.all(context, { planId: plan.id }, { descending: true }),
})
