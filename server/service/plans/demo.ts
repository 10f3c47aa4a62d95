import type { PlanDraft, PurchasePlan } from '@common/plan'
import { demoContract } from '../contracts/demo'
import type { Actor } from '../core/demo'
import { DEMO_FILES } from '../core/demo-files'
import { PLAN_PATH, plans, projects } from './records'
import { planView } from './views'

// For the seeds and tests of this and other areas.

/** A delivery project of the actor's firm, by its name. */
export const demoProject = ({ call }: Actor, projectName: string) =>
  projects.first(call, { firm: call.firmId, projectName })!

/** A plan of the actor's firm, by its name. */
export const demoPlan = ({ call }: Actor, name: string): PurchasePlan =>
  planView(call, plans.first(call, { firm: call.firmId, name })!)

interface PlanSketch {
  name: string
  /** The number of an approved sales contract, whose goods lines become the plan's. */
  contractCode: string
  /** The names of the delivery projects, which the lines go to in turn. */
  sites: string[]
}

/** What the plan form would send. */
export function planForm(actor: Actor, { name, contractCode, sites }: PlanSketch): PlanDraft {
  const contract = demoContract(actor, contractCode)
  return {
    name,
    salesContractId: contract.id,
    project: contract.project,
    filesListContent: DEMO_FILES.contract,
    itemList: contract.itemList.map((line, at) => ({
      ...line,
      projectId: demoProject(actor, sites[at % sites.length]).id,
    })),
  }
}

export async function makePlan(actor: Actor, sketch: PlanSketch): Promise<PurchasePlan> {
  const { id } = await actor.post(PLAN_PATH, planForm(actor, sketch))
  return actor.get(`${PLAN_PATH}/${id}`)
}
