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

export const PAYMENT = { prepaid: 1, afterDelivery: 2 } as const

interface OfProject {
  projectId?: number | null
}

/** Goods lines and receiving addresses meet by their project; those without one belong together. */
export const sameProject = (one: OfProject, other: OfProject) =>
  (one.projectId ?? null) === (other.projectId ?? null)

export const isServed = (address: OfProject, lines: readonly OfProject[]) =>
  lines.some((line) => sameProject(line, address))
