import type { Area } from '../core/area'
import { agentRoutes } from './agent'
import { resultRoute } from './attempts'
import { legalPersonRoutes } from './legal-person'
import { personRoutes } from './person'

export const certificationArea: Area = {
  name: 'certification',
  routes: [...personRoutes, ...legalPersonRoutes, ...agentRoutes, resultRoute],
}
