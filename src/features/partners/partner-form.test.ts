/*
 * Checks which message a partner's form gives first. Each row lays its gaps over a complete draft,
 * and `firstFailure` must answer the text for the earliest one, or undefined if there is none.
 */
import { expect, test } from 'vitest'
import { firstFailure } from '@common/check'
import type { PartnerDraft } from '@common/company'
import { partnerChecks, partnerDraftOf } from './partner-form'

const account = {
  tenantBankName: '华岳银行',
  tenantBankDeposit: '宝山支行',
  tenantOpenNum: '3132',
  tenantBankNum: '6201',
}
const complete: PartnerDraft = {
  ...partnerDraftOf(),
  entName: '禾川钢材',
  qualificationNum: '9133',
  tel: '8200',
  province: '浙江省',
  bankList: [account],
  contactsList: [{ name: '沈一', tel: '135' }],
}

// Rows with two gaps fix the order: region, then accounts, then contacts. The fourth row shows
// that a second account is checked too, not just the first.
test.each<[Partial<PartnerDraft>, string | undefined]>([
  [{}, undefined],
  [{ province: '', bankList: [] }, '请选择省市区'],
  [{ bankList: [], contactsList: [] }, '请选择添加银行信息'],
  [
    { bankList: [account, { ...account, tenantOpenNum: '' }], contactsList: [] },
    '请输入开户行行号',
  ],
  [{ contactsList: [] }, '请选择添加联系人'],
  [{ contactsList: [{ name: '沈一', tel: '' }] }, '请输入联系人手机号'],
])('the first gap speaks: %j', (gaps, text) => {
  expect(firstFailure(partnerChecks({ ...complete, ...gaps }))).toBe(text)
})
