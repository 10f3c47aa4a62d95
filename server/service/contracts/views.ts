import type { Contract, ContractCompany, ContractRow, ContractSide } from '@common/contract'
import { NO, YES } from '@common/flag'
import type { Call } from '../core/call'
import { refuse } from '../core/reply'
import { agreements, contractLines, contracts, sellingFirm, type ContractRecord } from './records'

const companyOn = (contract: ContractRecord, side: ContractSide): ContractCompany => ({
  entName: contract[`${side}FullName`],
  qualificationNum: contract[`${side}Code`],
  entProvince: contract[`${side}Province`],
  entCity: contract[`${side}City`],
  entDistrict: contract[`${side}District`],
  entAddress: contract[`${side}Address`],
  entBankName: contract[`${side}BankName`],
  entBankDeposit: contract[`${side}BankDeposit`],
  entBankNum: contract[`${side}BankNum`],
  entTel: contract[`${side}Tel`],
})

export function contractRow({ receiver, ...contract }: ContractRecord, call: Call): ContractRow {
  const received = contract.firmId !== call.firmId
  return received ? { ...contract, ...receiver, source: YES } : { ...contract, source: NO }
}

export function contractView(contract: ContractRecord, call: Call): Contract {
  const steelContractList = agreements.all(call, { contractId: contract.id, firm: call.firmId })
  return {
    ...contractRow(contract, call),
    seller: companyOn(contract, 'seller'),
    buyer: companyOn(contract, 'buyer'),
    itemList: contractLines.of(call, contract),
    parentId: steelContractList.length ? YES : NO,
    steelContractList,
  }
}

// For the ids that the forms of other areas send: both refuse what the caller has no right to.

/** A contract of the caller's sales list: its firm's own, or one that was pushed to it. */
export function salesContractOf(call: Call, id: unknown): Contract {
  const contract = contracts.visible(call, id)
  if (sellingFirm(contract) !== call.firmId) refuse('请选择销售合同')
  return contractView(contract, call)
}

export function purchaseContractOf(call: Call, id: unknown): Contract {
  const contract = contracts.own(call, id)
  if (sellingFirm(contract) === call.firmId) refuse('请选择采购合同')
  return contractView(contract, call)
}
