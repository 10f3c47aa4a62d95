import { APPROVAL } from '@common/approval'
import { CONTRACT, CONTRACT_TYPE } from '@common/contract'
import { isYes } from '@common/flag'
import { wasApproved } from '../approvals/records'
import { defineApproval } from '../approvals/rule'
import type { Area } from '../core/area'
import type { Call } from '../core/call'
import { field, filled, parse } from '../core/fields'
import { refuse } from '../core/reply'
import { listPage, resource, type Scope } from '../core/resource'
import { get, post, put } from '../core/route'
import { besides } from '../core/saves'
import { parseLines } from '../goods-lines/fields'
import { tellLines } from '../goods-lines/sources'
import { agreementRoutes, removeAgreements } from './agreements'
import { readContract, readPeriods } from './forms'
import { purchaseContractOf } from './lookups'
import { projectRoutes } from './projects'
import { pushingRoutes } from './pushing'
import {
  agreements,
  APPROVAL_STATES,
  CONTRACT_PATH as PATH,
  contractFlow,
  contractLine,
  contractLines,
  contracts,
  LONG_TERMS,
  reopenContract,
  UNSUBMITTED,
  type ContractRecord,
} from './records'
import { seedContracts } from './seed'
import { signingRoutes } from './signing'
import { contractRow, contractView } from './views'

const listOf = (call: Call, scope: Scope<ContractRecord>) =>
  listPage(call, contracts, scope, {
    equal: ['sellerId'],
    isEdited: true,
    leavesOut: LONG_TERMS,
    row: (row) => contractRow(row, call),
  })

const partnerName = ({ contractType, buyerFullName, sellerFullName }: ContractRecord) =>
  (contractType === CONTRACT_TYPE.sales ? buyerFullName : sellerFullName) ?? ''

const salesList = (call: Call) =>
  listOf(call, { eitherFirm: call.firmId, sellingFirmId: call.firmId })
const purchaseList = (call: Call) =>
  listOf(call, { firm: call.firmId, contractType: CONTRACT_TYPE.purchase })

function savePeriods(call: Call) {
  const contract = contracts.visible(call, call.input.id)
  const step = contract.firmId === call.firmId ? 'annotate' : 'setOwnPeriods'
  contractFlow.move(call, contract, step, { steelContractPricing: readPeriods(call) })
  // Price checks rest on these, and on nothing else of the contract.
  call.touched.add(besides(contract.id))
}

function renameProject(call: Call) {
  const contract = contracts.visible(call, call.input.id)
  const project = parse(filled('请输入项目名称', field.longText), call.input.project)
  contractFlow.move(call, contract, 'annotate', { project })
}

const saveLines = (contract: ContractRecord, call: Call) =>
  contractLines.save(call, contract, parseLines(contractLine, call.body))

const contractRoutes = [
  ...resource(PATH, contracts, {
    getVisible: (contract, call) => tellLines(call, contractView(contract, call)),
    add: (call) => ({
      ...readContract(call),
      ...UNSUBMITTED,
      steelContractPricing: [],
      letsignFile: null,
    }),
    update(contract, call) {
      contractFlow.check(call, contract, 'edit')
      const isChanged = call.store.isChangedBy(() => {
        contracts.update(call, contract, readContract(call, contract))
        saveLines(contract, call)
      })
      if (isChanged) reopenContract(call, contract)
      return {}
    },
    saved: saveLines,
    remove(contract, call) {
      contractFlow.check(call, contract, 'remove')
      // Reopened and withdrawn, it is a draft again, but plans and orders may stand on it.
      if (wasApproved(call, contract)) refuse('曾审批通过的合同不能删除')
      contractLines.clear(call, contract)
      removeAgreements(call, contract)
    },
  }),
  get(`${PATH}/listSalesContract`, salesList),
  get(`${PATH}/listSalesContractAll`, salesList),
  get(`${PATH}/listPurchaseContract`, purchaseList),
  get(`${PATH}/listPurchaseContracts`, purchaseList),
  get(`${PATH}/getPurchaseContractListBySupplier`, purchaseList),
  get(`${PATH}/getPurConAndPurList/:id`, (call) => purchaseContractOf(call, call.path.id)),
  get(
    `${PATH}/getConfigProjectById/:id`,
    (call) => contracts.visible(call, call.path.id).projectNames,
  ),
  put(`${PATH}/updateProjectContract`, renameProject),
  post(`${PATH}/updateSteelContractPricing`, savePeriods),
  post(`${PATH}/updateSteelContractPricingIn`, savePeriods),
]

/**
 * Sales and purchase contracts, which are one kind, and their supplementary agreements. A contract
 * keeps the particulars of its parties and the names of its project as they were when it was saved.
 * What the firm had not registered of itself by then, or has corrected since, comes with the next save.
 * Other areas check ids from outside with `salesContractOf` and `purchaseContractOf`.
 *
 * A pushed purchase contract is the same record in its supplier's list of sales contracts. It is
 * with the supplier until that confirms it, sends it back, or the buyer calls it back. Then it can
 * be pushed again as it is; the first change of its terms takes it out of the supplier's sight, and
 * it needs approval again. Where the supplier is not on the service, the buyer notes the answer.
 * Each of the two firms sees only its own supplementary agreements.
 */
export const contractsArea: Area = {
  name: 'contracts',
  routes: [
    ...contractRoutes,
    ...pushingRoutes,
    ...signingRoutes,
    ...agreementRoutes,
    ...projectRoutes,
  ],
  dictionaries: {
    contract_status: [
      [CONTRACT.draft, '待提交', 'primary'],
      [CONTRACT.inApproval, '审批中', 'warning'],
      [CONTRACT.rejected, '已驳回', 'danger'],
      [CONTRACT.approved, '审批通过', 'success'],
      [CONTRACT.pushed, '待确认', 'primary'],
      [CONTRACT.confirmed, '已确认', 'success'],
      [CONTRACT.returned, '已退回', 'danger'],
      [CONTRACT.reopened, '待修改', 'info'],
    ],
  },
  approvals: [
    defineApproval({
      ...APPROVAL_STATES,
      type: APPROVAL.contract,
      kind: contracts,
      by: ({ contractType }) => (contractType === CONTRACT_TYPE.sales ? 'handler' : 'firm'),
      summary: (contract) => ({
        customer: partnerName(contract),
        weight: contract.totalWeight,
        price: contract.totalPrice,
      }),
      onSubmitted(_, { presellStatus, steelContractPricing }) {
        if (isYes(presellStatus) && !steelContractPricing.length) refuse('按账期预收但未添加账期')
      },
    }),
    defineApproval({
      ...APPROVAL_STATES,
      type: APPROVAL.agreement,
      kind: agreements,
      by: 'handler',
      summary: ({ contractId }, context) => ({
        customer: partnerName(contracts.get(context, contractId)),
      }),
    }),
  ],
  seed: seedContracts,
}
