import { useCascaderAreaData } from '@vant/area-data'
import type { FastifyInstance } from 'fastify'
import type { Region } from '@common/address'

type Branch = ReturnType<typeof useCascaderAreaData>[number]

/** The regions by the code of their parent; the provinces stand under the empty code. */
function indexByParent(branches: Branch[], parent = '', index = new Map<unknown, Region[]>()) {
  index.set(
    parent,
    branches.map(({ value, text }) => ({ code: value, name: text })),
  )
  for (const { value, children } of branches) if (children) indexByParent(children, value, index)
  return index
}

/** China's provinces, cities and districts, one level a call, so that the app need not carry them. */
export function regions(app: FastifyInstance) {
  const childrenOf = indexByParent(useCascaderAreaData())
  app.post<{ Body?: { parent_code?: unknown } }>(
    '/cloud/regions',
    async ({ body }) => childrenOf.get(body?.parent_code ?? '') ?? [],
  )
}
