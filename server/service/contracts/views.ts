/*
 * Turns stored contract records into what the calling firm is shown, as a row of a list or as a
 * full contract with its companies, goods lines and agreements. The full view builds on the row,
 * so both tell a contract of the firm's own from a received one in the same way.
 */
import type { Contract, ContractCompany, ContractRow, ContractSide } from '@common/contract'
import { NO, YES } from '@common/flag'
import type { Call } from '../core/call'
import { agreements, contractLines, LONG_TERMS, type ContractRecord } from './records'

// Nothing here checks a right: these are for records that the caller may see.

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

export function contractRow(
  { receiver, exchange, ...contract }: ContractRecord,
  call: Call,
): ContractRow {
  // Spread last, `receiver` puts the person who answered in place of the maker's `sysUserId` and
  // `sysUserName`; until somebody has answered, the maker's stay.
  const received = contract.firmId !== call.firmId
  return received ? { ...contract, ...receiver, source: YES } : { ...contract, source: NO }
}

export function contractView(contract: ContractRecord, call: Call): Contract {
  const own = { contractId: contract.id, firm: call.firmId }
  // The long terms are left out of the agreements here, and a single agreement is enough to make
  // `parentId` YES.
  const steelContractList = agreements.all(call, own, { without: LONG_TERMS })
  return {
    ...contractRow(contract, call),
    seller: companyOn(contract, 'seller'),
    buyer: companyOn(contract, 'buyer'),
    itemList: contractLines.of(call, contract),
    parentId: steelContractList.length ? YES : NO,
    steelContractList,
  }
}
