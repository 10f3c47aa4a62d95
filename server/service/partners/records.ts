import {
  ROLE,
  type BankAccountFields,
  type CompanyFields,
  type RelationType,
} from '@common/company'
import { FirmKind, Kind, type Owned } from '../core/kind'

export { ROLE }

export const ROLE_LABELS: Record<RelationType, string> = {
  [ROLE.supplier]: '供应商',
  [ROLE.customer]: '客户',
  [ROLE.carrier]: '承运商',
  [ROLE.provider]: '服务商',
}

interface PartnerFields extends CompanyFields {
  relationType: RelationType
}

export type PartnerRecord = Owned<PartnerFields>

/** A company as one firm keeps it in one role. A second role is a second record. */
export const partners = new FirmKind<PartnerFields>('partner', {
  label: '客商',
  search: (partner) => [partner.entName],
  indexes: ['qualificationNum'],
})

/** A bank account or a contact. */
export interface Entry {
  /** A partner, or the firm itself. */
  companyId: number
  /** No longer offered, but still read by the orders and contracts that name it. */
  removed?: boolean
  /** The entry that took its place when it was edited. */
  successorId?: number
  /** Its place in the list: the id of its first version, or less where it was put first. */
  firstId?: number
}

export const accounts = new FirmKind<Entry & BankAccountFields>('bankAccount', {
  label: '银行账户',
  indexes: ['companyId'],
})

export const contacts = new FirmKind<Entry & { name: string; tel: string }>('contact', {
  label: '联系人',
  indexes: ['companyId'],
})

/** What a firm's new orders and contracts start with. */
export const contractDefaults = new Kind<{
  firmId: number
  contractContent: string
  filesListContent: string
}>('contractDefaults', { label: '合同范本' })
