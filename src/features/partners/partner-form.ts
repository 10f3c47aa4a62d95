import type { Check } from '@common/check'
import type { Company, PartnerDraft } from '@common/company'
import type { ApiResult } from '@common/protocol'
import { delBankinfo, delContacts } from '@/api/company'

/** A list of the partner form: its bank accounts or its contacts. Every field is required. */
export interface EntryKind<Entry> {
  heading: string
  blank: Entry
  fields: {
    name: Exclude<keyof Entry, 'id'>
    label: string
    type?: 'digit' | 'tel'
    /** Said when the field is empty, where "请输入" and the label do not say enough. */
    missing?: string
  }[]
  /** Said when the list is empty. */
  missing: string
  remove(id: number): Promise<ApiResult>
  /** Said when a saved entry has been removed. */
  removed?: string
}

export const ACCOUNTS: EntryKind<PartnerDraft['bankList'][number]> = {
  heading: '银行信息',
  blank: { tenantBankName: '', tenantBankDeposit: '', tenantOpenNum: '', tenantBankNum: '' },
  fields: [
    { name: 'tenantBankName', label: '银行名称' },
    { name: 'tenantBankDeposit', label: '开户行' },
    { name: 'tenantOpenNum', label: '开户行行号', type: 'digit' },
    { name: 'tenantBankNum', label: '银行账号', type: 'digit' },
  ],
  missing: '请选择添加银行信息',
  remove: delBankinfo,
}

export const CONTACTS: EntryKind<PartnerDraft['contactsList'][number]> = {
  heading: '联系人信息',
  blank: { name: '', tel: '' },
  fields: [
    { name: 'name', label: '联系人', missing: '请输入联系人姓名' },
    { name: 'tel', label: '手机号', type: 'tel', missing: '请输入联系人手机号' },
  ],
  missing: '请选择添加联系人',
  remove: delContacts,
  removed: '删除成功',
}

export const partnerDraftOf = (stored?: Company): PartnerDraft => ({
  entName: '',
  qualificationNum: '',
  tel: '',
  province: '',
  city: '',
  district: '',
  address: '',
  ...stored,
  bankList: stored?.bankList?.map((account) => ({ ...account })) ?? [],
  contactsList: stored?.contactsList?.map((contact) => ({ ...contact })) ?? [],
})

const entryChecks = <Entry>(kind: EntryKind<Entry>, entries: Entry[]): Check[] => [
  [entries.length, kind.missing],
  ...entries.flatMap((entry) =>
    kind.fields.map(({ name, label, missing }): Check => [
      entry[name],
      missing ?? `请输入${label}`,
    ]),
  ),
]

export const partnerChecks = (form: PartnerDraft): Check[] => [
  [form.entName, '请输入公司名称'],
  [form.qualificationNum, '请输入统一社会信用代码'],
  [form.tel, '请输入联系电话'],
  [form.province, '请选择省市区'],
  ...entryChecks(ACCOUNTS, form.bankList),
  ...entryChecks(CONTACTS, form.contactsList),
]
