import type { Area } from '../core/area'
import { agentRoutes } from './agent'
import { resultRoute } from './attempts'
import { legalPersonRoutes } from './legal-person'
import { personRoutes } from './person'

/**
 * The certification of people and of their companies. A person passes the face page, or on the
 * older phone and bank-card pages an SMS code to their own number.
 */
export const certificationArea: Area = {
  name: 'certification',
  routes: [...personRoutes, ...legalPersonRoutes, ...agentRoutes, resultRoute],
}
