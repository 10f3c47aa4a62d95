import { CONTRACT_TYPE, type Contract } from '@common/contract'
import { today } from '@common/days'
import { goodsNamed } from '../catalogue/demo'
import { skus } from '../catalogue/records'
import type { Actor } from '../core/demo'
import { DEMO_FILES } from '../core/demo-files'
import { demoPartner } from '../partners/demo'
import { ROLE } from '../partners/records'
import { contracts } from './records'
import { contractView } from './views'

// For the seeds and tests of this and other areas.

/** A contract of the actor's firm, by its number. */
export const demoContract = ({ call }: Actor, contractCode: string): Contract =>
  contractView(contracts.first(call, { firm: call.firmId, contractCode })!, call)

/** "name material model origin", tonnes, yuan a tonne. */
export type LineSketch = [goods: string, preWeight: number, unitPrice: number]

export function demoLine({ call }: Actor, [goods, preWeight, unitPrice]: LineSketch) {
  const names = goodsNamed(goods)
  const { goodsCate: breedName, goodsMaterial: materialName, goodsSpec: modelName } = names
  const sku = skus.first(call, { breedName, materialName, modelName })!
  return { goodsSkuId: sku.id, ...names, preWeight, unitPrice }
}

export interface ContractSketch {
  contractCode: string
  contractName: string
  /** The customer of a sales contract; the supplier of a purchase contract, which has no lines. */
  partner: string
  /** Configured project names; the newest where absent. */
  projects?: string[]
  lines?: LineSketch[]
}

/** What the contract form would send. */
export async function contractForm(actor: Actor, sketch: ContractSketch) {
  const { contractCode, contractName, lines } = sketch
  const entries = (name: string) =>
    actor.get<{ id: number; projectName?: string; address?: string; contractTime?: string }[]>(
      `/steel/steel/contract${name}config/list`,
    )
  const names = await entries('project')
  const chosen = names.filter(
    ({ projectName = '' }, at) => sketch.projects?.includes(projectName) ?? !at,
  )
  const side = lines ? 'buyer' : 'seller'
  const role = lines ? ROLE.customer : ROLE.supplier
  const { id, city, bankList, contactsList } = demoPartner(actor, sketch.partner, role)
  const sites = await entries('address')
  const site = sites.find(({ address }) => address?.startsWith(city.slice(0, 2))) ?? sites[0]
  const contractTime = today()
  const years = await entries('date')
  const year = years.find((entry) => contractTime.startsWith(entry.contractTime!))!
  return {
    contractType: lines ? CONTRACT_TYPE.sales : CONTRACT_TYPE.purchase,
    contractCode,
    contractName,
    contractLocation: city,
    contractTime,
    configProjectIds: chosen.map((entry) => entry.id).join(','),
    configAddressId: site.id,
    configTimeId: year.id,
    [`${side}Id`]: id,
    [`${side}BankId`]: bankList[0].id,
    [`${side}ContactName`]: contactsList[0].name,
    [`${side}ContactTel`]: contactsList[0].tel,
    itemList: lines?.map((line) => demoLine(actor, line)),
    filesListContent: DEMO_FILES.contract,
  }
}
