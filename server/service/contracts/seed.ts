/*
 * Fills a demo database with projects, contracts and supplementary agreements, mostly by posting
 * to the service's own routes as a trader of each of two firms. The tables give each contract a
 * final state, and `record` takes it there through saving, approval, pushing and the supplier's
 * answer. The order of the steps matters: project entries come before the contracts that choose
 * them, and agreements look their contract up by its code. The e-sign state is written straight
 * into the records at the very end.
 */
import { randomUUID } from 'node:crypto'
import { APPROVAL } from '@common/approval'
import { CONTRACT, SIGNING } from '@common/contract'
import { BUYING_FIRM, PEOPLE } from '../account/seed'
import { approvalOf } from '../approvals/demo'
import type { Actor, Demo } from '../core/demo'
import { DEMO_FILES } from '../core/demo-files'
import { ROLE } from '../partners/records'
import { PARTNERS } from '../partners/seed'
import { contractForm, demoContract, demoLine, type ContractSketch, type LineSketch } from './demo'
import { CONTRACT_PATH as PATH, contracts } from './records'

/** The numbers of the buying firm's contracts; `demoContract` reads one. */
export const CONTRACTS = {
  /** Approved, with goods lines and periods; this one with two projects and an agreement. */
  rebar: 'XS-2401',
  plate: 'XS-2402',
  sections: 'XS-2403',
  draft: 'XS-2404',
  inApproval: 'XS-2405',
  rejected: 'XS-2406',
  reopened: 'XS-2407',
  /** Purchase contracts; from `pushed` on they stand in the supplying firm's sales list too. */
  purchaseDraft: 'CG-2401',
  purchaseApproved: 'CG-2402',
  purchaseUnsigned: 'CG-2403',
  pushed: 'CG-2404',
  pushedToSign: 'CG-2405',
  confirmed: 'CG-2406',
  returned: 'CG-2407',
}

/**
 * Contract rows refer to these names, and `configureProjects` enters all of them for both firms. A
 * project that is added here therefore becomes available to either firm's rows.
 */
export const PROJECTS = {
  homes: '临港人才公寓',
  school: '滨江实验学校',
  bridge: '秦淮河大桥',
  depot: '智慧物流园',
}

const REBAR: LineSketch[] = [
  ['螺纹钢 HRB400E Φ20 北辰钢铁', 120, 3980],
  ['盘螺 HRB400E Φ8 澜江钢铁', 45.5, 4160],
]
const PLATE: LineSketch[] = [
  ['中厚板 Q355B 20×2200 北辰钢铁', 86.4, 4320],
  ['热轧卷板 Q235B 5.75×1500 东屿钢铁', 60, 3890],
]
const SECTIONS: LineSketch[] = [['H型钢 Q355B 300×300 燕栖钢铁', 210, 4050]]

const { draft, inApproval, rejected, approved, pushed, confirmed, returned, reopened } = CONTRACT
const { customer, customerWithChoices, supplier, settledSupplier } = PARTNERS
const { homes, school, bridge, depot } = PROJECTS

/**
 * `status` is the state at which `record` stops. `lines` decides more than the goods: a row that
 * has them also gets `presellStatus` true and the `PERIODS`, and a row without them gets neither.
 */
type Row = [
  code: string,
  name: string,
  partner: string,
  status: number,
  projects?: string[],
  lines?: LineSketch[],
]

// prettier-ignore
const OF_BUYING_FIRM: Row[] = [
  [CONTRACTS.reopened, '物流园二期型钢供货合同', customer, reopened, [depot], SECTIONS],
  [CONTRACTS.rejected, '引桥钢筋供货合同', customerWithChoices, rejected, [bridge], REBAR],
  [CONTRACTS.inApproval, '体育馆钢板供货合同', customer, inApproval, [school], PLATE],
  [CONTRACTS.draft, '公寓地库钢筋供货合同', customer, draft, [homes], REBAR],
  [CONTRACTS.sections, '物流园钢结构供货合同', customer, approved, [depot], SECTIONS],
  [CONTRACTS.plate, '大桥钢箱梁板材供货合同', customerWithChoices, approved, [bridge], PLATE],
  [CONTRACTS.rebar, '年度建筑钢材供货合同', customer, approved, [homes, school], REBAR],
  [CONTRACTS.purchaseDraft, '优特钢采购合同', supplier, draft],
  [CONTRACTS.purchaseApproved, '年度钢材采购框架合同', supplier, approved],
  [CONTRACTS.purchaseUnsigned, '型钢采购合同', settledSupplier, approved],
  [CONTRACTS.returned, '线材采购合同', settledSupplier, returned],
  [CONTRACTS.confirmed, '螺纹钢年度采购合同', settledSupplier, confirmed, [homes]],
  [CONTRACTS.pushedToSign, '热轧卷板采购合同', settledSupplier, pushed, [bridge]],
  [CONTRACTS.pushed, '中厚板采购合同', settledSupplier, pushed, [bridge]],
]

/** The supplying firm sometimes buys from the buying firm, whose sales list these reach. */
const OF_SUPPLYING_FIRM: Row[] = [
  ['BC-2401', '角钢调货合同', BUYING_FIRM.entName, returned],
  ['BC-2402', '焊管调货合同', BUYING_FIRM.entName, confirmed],
  ['BC-2403', '圆钢调货合同', BUYING_FIRM.entName, pushed],
]

/**
 * The two proportions add up to 100 (30 + 70).
 */
const PERIODS = [
  { contractDays: 30, contractProportion: 30 },
  { contractDays: 60, contractProportion: 70 },
]

/**
 * Fills the three project lists of the actor's firm. It has to run once for each firm, since
 * `textOf` ignores an entry that belongs to another one.
 */
async function configureProjects(actor: Actor) {
  const year = new Date().getFullYear()
  // The list's name lands in the middle of the path: 'project' gives
  // `/steel/steel/contractprojectconfig`, one of the names passed to `configList`.
  const add = (list: string, entry: object) => actor.post(`${PATH}${list}config`, entry)
  for (const projectName of Object.values(PROJECTS)) await add('project', { projectName })
  for (const address of ['苏州园区', '南京江宁', '上海浦东']) await add('address', { address })
  // The demo's clock stands weeks back, so in January the running year is its next one.
  for (const contractTime of [year - 1, year, year + 1]) await add('date', { contractTime })
}

/** Records a contract and takes it, step by step, to its state. */
async function record(demo: Demo, handler: Actor, receiver: Actor, row: Row) {
  const [contractCode, contractName, partner, status, projects, lines] = row
  const sketch: ContractSketch = { contractCode, contractName, partner, projects, lines }
  const form = await contractForm(handler, sketch)
  const { id } = await handler.post(PATH, { ...form, presellStatus: !!lines })
  // The periods are stored before the contract is submitted, because the flow's `annotate` step
  // refuses one that is in approval or already pushed.
  if (lines) {
    await handler.post(`${PATH}/updateSteelContractPricing`, { id, steelContractPricing: PERIODS })
  }
  // From here on, each return leaves the contract in its row's state, so the checks must follow
  // the order in which a contract passes through these states.
  if (status === draft) return

  const approval = approvalOf(demo, APPROVAL.contract, id)
  await approval.submit()
  if (status === inApproval) return
  if (status === rejected) return approval.reject('单价低于本月指导价，请重新核价')
  await approval.approve()
  if (status === approved) return
  // Reopening takes two approvals: the one above approves the contract itself, and this one adopts
  // the requested modification, which moves an approved contract to `reopened`.
  if (status === reopened)
    return approval.requestModification('客户追加用量').then(approval.approve)

  // The states that are left all begin with a push, as `confirm` and `sendBack` start only from
  // `pushed`. A row that is to stay `pushed` matches neither condition below.
  await handler.post(`${PATH}/pushContractToSupplier/${id}`)
  if (status === confirmed) await receiver.post(`${PATH}/pushContractConfirm/${id}`)
  // The receiver has to post this: the same route, called by the firm that made the contract, is a
  // recall and notes no `receiver`.
  if (status === returned) await receiver.post(`${PATH}/pushContractBack/${id}`)
}

/** The contract, the agreement's name, and the steps of its approval. */
const AGREEMENTS = [
  [CONTRACTS.rebar, '线材增补协议', []],
  [CONTRACTS.confirmed, '二季度调价协议', ['approve']],
  [CONTRACTS.confirmed, '交货期顺延协议', ['approve', 'requestModification', 'approve']],
  [CONTRACTS.confirmed, '运费分担协议', ['submit', 'reject']],
  [CONTRACTS.confirmed, '线材增购协议', ['submit']],
] as const

async function seedAgreements(demo: Demo, trader: Actor) {
  for (const [contractCode, contractName, steps] of AGREEMENTS) {
    // Read anew in each round, so that the count of agreements below includes those just added:
    // the four of CG-2406 get the codes CG-2406-1 to CG-2406-4.
    const contract = demoContract(trader, contractCode)
    const { id } = await trader.post(`${PATH}/addAgreement`, {
      ...contract,
      contractId: contract.id,
      contractCode: `${contractCode}-${contract.steelContractList.length + 1}`,
      contractName,
      itemList: [demoLine(trader, ['线材 HPB300 Φ8 澜江钢铁', 20, 4080])],
    })
    // The steps run one after another in the listed order; an empty list leaves the agreement as
    // it was added.
    for (const step of steps) await approvalOf(demo, APPROVAL.agreement, id)[step]()
  }
}

export async function seedContracts(demo: Demo) {
  const trader = demo.as(PEOPLE.trader)
  const supplierTrader = demo.as(PEOPLE.supplierTrader)
  await configureProjects(trader)
  await configureProjects(supplierTrader)

  // The two lists are taken out of the firm's data so that only the first bank account and the
  // first contact are copied below.
  const { bankList, contactsList, ...firm } = await trader.get(
    '/system/tenant/company/initTenantInfo',
  )
  // Enters the buying firm among the supplying firm's partners, as a supplier. The ids are set to
  // null because they belong to the buying firm's own records.
  await supplierTrader.post('/system/tenant/company/insertCompany', {
    ...firm,
    id: null,
    relationType: ROLE.supplier,
    bankList: [{ ...bankList[0], id: null }],
    contactsList: [{ ...contactsList[0], id: null }],
  })
  // The roles are swapped here: the supplying firm's trader makes and pushes these contracts, and
  // the buying firm's trader answers them.
  for (const row of OF_SUPPLYING_FIRM) await record(demo, supplierTrader, trader, row)
  for (const row of OF_BUYING_FIRM) await record(demo, trader, supplierTrader, row)

  await seedAgreements(demo, trader)

  // Electronic contracts are drawn up at the e-sign service, not on a page of the app.
  const drawUp = (contractCode: string, state: object) =>
    contracts.update(demo.context, demoContract(trader, contractCode), {
      ...state,
      letsignCode: randomUUID(),
      letsignFile: DEMO_FILES.contract,
    })
  // This contract stays approved but cannot be pushed, since `push` refuses while the sender's
  // signature is awaited.
  drawUp(CONTRACTS.purchaseUnsigned, SIGNING.awaitsSender)
  // Already pushed, this one can be signed by the supplying firm, and `confirm` refuses it until
  // then.
  drawUp(CONTRACTS.pushedToSign, SIGNING.awaitsReceiver)
}
