import { z } from 'zod'
import { APPROVAL } from '@common/approval'
import {
  CONTRACT,
  CONTRACT_ANNOTATABLE,
  CONTRACT_DELETABLE,
  CONTRACT_EDITABLE,
  CONTRACT_PUSHABLE,
  CONTRACT_TYPE,
  CONTRACT_WITH_SUPPLIER,
  SIGNING,
  signingIs,
  type ContractFields,
  type ContractParties,
  type ContractTerms,
  type PartyFields,
  type Period,
  type ContractSide,
  type Signing,
} from '@common/contract'
import { documentTotals, isPriced, weightOfLines } from '@common/goods-line'
import type { Approvable } from '../approvals/rule'
import type { Context } from '../core/call'
import { defineFlow } from '../core/flow'
import { FirmKind, type Owned, type Ownership } from '../core/kind'
import { field, isNothing } from '../core/fields'
import { goodsLine, type LineOf } from '../goods-lines/fields'
import { defineLines } from '../goods-lines/lines'
import type { Exchanged } from '../partners/sending'

export const CONTRACT_PATH = '/steel/steel/contract'

/** The electronic contract of an order has the order's adjustments, which no form of it changes. */
export const contractLine = goodsLine.extend({ sdjustPrice: field.number })

/** An agreement may also give goods for free, so it tells a price of 0 from none. */
export const agreementLine = contractLine.extend({
  unitPrice: z.preprocess((sent) => (isNothing(sent) ? null : sent), field.amount.nullable()),
})

type ContractLine = LineOf<typeof contractLine>
type AgreementLine = LineOf<typeof agreementLine>

interface Standing extends Approvable {
  totalWeight: number
  totalPrice: number
}

interface StoredContract extends ContractFields, Standing, Signing, Exchanged {
  /** The chosen project names one by one, since a name may hold a ",". */
  projectNames: string[]
  steelContractPricing: Period[]
  /** Who confirmed or returned a pushed contract: its handler at the receiving firm. */
  receiver?: Pick<Ownership, 'sysUserId' | 'sysUserName'>
  sellingFirmId?: number | null
}

export type ContractRecord = Owned<StoredContract>

/** The firm in whose sales list a contract stands: the one that made it, or was pushed it. */
export const sellingFirm = ({ contractType, firmId, otherFirmId }: ContractRecord) =>
  contractType === CONTRACT_TYPE.sales ? firmId : otherFirmId

/** What a contract has copied of one of its companies. */
export const partyOn = <Of extends ContractSide>(contract: ContractParties, side: Of) =>
  Object.fromEntries(
    Object.entries(contract).filter(([name]) => name.startsWith(side)),
  ) as PartyFields<Of>

export const contracts = new FirmKind<StoredContract>('contract', {
  label: '合同',
  indexes: ['contractCode', 'sellingFirmId'],
  computed: (contract) => ({ sellingFirmId: sellingFirm(contract) }),
  search: (contract) => [
    contract.id,
    contract.contractName,
    contract.contractCode,
    contract.project,
    contract.sysUserName,
  ],
  ownSearch: ({ contractType, buyerFullName, sellerFullName }) => [
    contractType === CONTRACT_TYPE.sales ? buyerFullName : sellerFullName,
  ],
  otherSearch: (contract) => [contract.buyerFullName, contract.receiver?.sysUserName],
})

export const agreements = new FirmKind<ContractTerms & Standing & { contractId: number }>(
  'agreement',
  { label: '补充协议', indexes: ['contractId'] },
)

/** The wording and the attachments, which no list shows. */
export const LONG_TERMS = ['contractContent', 'filesListContent'] as const

export const UNSUBMITTED: Standing = { status: CONTRACT.draft, totalWeight: 0, totalPrice: 0 }

const { approved, pushed, confirmed, returned } = CONTRACT
const edit = { from: CONTRACT_EDITABLE, refusal: '此订单当前状态不可修改' }

export const contractFlow = defineFlow(contracts, {
  edit: { ...edit, from: [...CONTRACT_EDITABLE, returned] },
  /** With the first change of its terms, a contract that was sent back needs a new approval. */
  reopen: { from: [returned], to: CONTRACT.reopened, by: 'service' },
  remove: { from: CONTRACT_DELETABLE },
  /** The project text and the periods, which need no new approval. */
  annotate: { from: CONTRACT_ANNOTATABLE, refusal: '合同正在审批或已推送，不能修改' },
  /** The receiving firm sells on this contract, and says when it expects to be paid. */
  setOwnPeriods: { from: CONTRACT_WITH_SUPPLIER, by: 'otherFirm' },
  push: { from: CONTRACT_PUSHABLE, to: pushed, by: 'handler' },
  sign: { from: [pushed], by: 'otherFirm' },
  confirm: { from: [pushed], to: confirmed, by: 'otherFirm' },
  sendBack: { from: [pushed], to: returned, by: 'otherFirm' },
  // The buyer notes the answer of a supplier who is not on the service, and may call any back.
  noteConfirmed: { from: [pushed], to: confirmed },
  recall: { from: [pushed], to: returned },
})

export const agreementFlow = defineFlow(agreements, { edit })

/** How approval moves contracts and agreements alike. */
export const APPROVAL_STATES = {
  submittedFrom: CONTRACT_EDITABLE,
  running: CONTRACT.inApproval,
  approved,
  rejected: CONTRACT.rejected,
  withdrawn: CONTRACT.draft,
  modification: { from: [approved], running: CONTRACT.inApproval, adopted: CONTRACT.reopened },
}

function totals(lines: (ContractLine | AgreementLine)[]) {
  const { totalWeight, totalMoney } = documentTotals(lines)
  return { totalWeight, totalPrice: totalMoney }
}

export const contractLines = defineLines(contracts, {
  type: APPROVAL.contract,
  checkEditable: (call, contract) => contractFlow.check(call, contract, 'edit'),
  onRemoved: (call, line) => reopenContract(call, { id: line.bissinessId }),
  totals,
})

/**
 * Its terms are changed: a contract that the supplier has sent back leaves the supplier's sight. What
 * the supplier has signed were the former terms.
 */
export function reopenContract(context: Context, { id }: { id: number }) {
  const isSigned = signingIs(contracts.get(context, id), SIGNING.signed)
  contractFlow.advance(context, { id }, 'reopen', {
    ...(isSigned && SIGNING.awaitsReceiver),
    otherFirmId: undefined,
    receiver: undefined,
  })
}

export const agreementLines = defineLines(agreements, {
  type: APPROVAL.agreement,
  checkEditable: (call, agreement) => agreementFlow.check(call, agreement, 'edit'),
  totals: (lines: AgreementLine[]) => ({
    ...totals(lines),
    totalWeight: weightOfLines(lines.filter(isPriced)),
  }),
})
