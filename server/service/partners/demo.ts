import type { Partner, RelationType } from '@common/company'
import type { Actor } from '../core/demo'
import { partners } from './records'
import { partnerView } from './views'

/** A partner of the actor's firm, for other seeds and for tests. */
export const demoPartner = (
  { call }: Actor,
  entName: string,
  relationType?: RelationType,
): Partner => partnerView(call, partners.first(call, { firm: call.firmId, entName, relationType })!)
