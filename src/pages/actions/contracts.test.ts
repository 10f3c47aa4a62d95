/*
 * Gives testActions the contract and agreement pages. The sales page is entered twice, the second
 * time scoped to contracts in which our own firm is the other firm.
 */
import { CONTRACT_TYPE } from '@common/contract'
import { agreements, contracts } from '@server/service/contracts/records'
import { ourFirm, testActions } from '../../../tests/support/actions'

testActions([
  {
    page: 'contract/contract-detail/purchase-detail',
    kind: contracts,
    scope: { ...ourFirm, contractType: CONTRACT_TYPE.purchase },
  },
  { page: 'contract/contract-detail/sales-detail', kind: contracts },
  {
    page: 'contract/contract-detail/sales-detail',
    kind: contracts,
    scope: { otherFirm: ourFirm.firm },
  },
  { page: 'contract/contract-detail/agreement', kind: agreements },
])
