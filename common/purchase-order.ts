/** The states of a purchase order. */
export const ORDER_STATUS = {
  draft: 1,
  inApproval: 2,
  inModificationApproval: 3,
  rejected: 4,
  awaitsContract: 5,
  awaitsPrepayment: 6,
  awaitsDelivery: 7,
  awaitsSale: 8,
  sold: 9,
  partlySold: 11,
  returned: 12,
  reopened: 13,
} as const

const { draft, rejected, reopened, awaitsContract, awaitsPrepayment } = ORDER_STATUS
const { awaitsDelivery, awaitsSale, partlySold, sold } = ORDER_STATUS

export const EDITABLE: number[] = [draft, rejected, reopened]
/** Approved, and may be reopened by a modification approval. */
export const MODIFIABLE: number[] = [awaitsContract, awaitsDelivery, awaitsSale]
export const SALEABLE: number[] = [awaitsSale, partlySold]
export const UNDER_CONTRACT: number[] = [awaitsPrepayment, awaitsDelivery, ...SALEABLE, sold]

/** `offsetStatus` and `retrieveStatus` of an order whose waybills can be settled. */
export const READY_TO_SETTLE = 2

export const PAYMENT = { prepaid: 1, afterDelivery: 2 } as const

interface OfProject {
  projectId?: number | null
}

/** Goods lines and receiving addresses meet by their project; those without one belong together. */
export const sameProject = (one: OfProject, other: OfProject) =>
  (one.projectId ?? null) === (other.projectId ?? null)

export const isServed = (address: OfProject, lines: readonly OfProject[]) =>
  lines.some((line) => sameProject(line, address))

export const projectNameOf = (
  { projectId }: OfProject,
  projects: readonly { id: number; projectName: string }[],
) => projects.find(({ id }) => id === projectId)?.projectName
