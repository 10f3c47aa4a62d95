import type { Company, PartnerPick } from '@common/company'
import type { Payee, PayeeFields, PurchaseOrderForm } from '@common/purchase-order'
import { partnerPick } from '@/features/partners/usePartnerChoice'

/** The payees beside the supplier. */
export const CHARGES = {
  carrier: { role: 'sysCarrier', label: '承运商', totalLabel: '运费合计：' },
  sundery: { role: 'sysSundry', label: '服务商单位', totalLabel: '杂费合计：' },
} as const

export type ChargesPayee = keyof typeof CHARGES

type Choice = Partial<PartnerPick>

/** A partner that came with the order, with its first account and contact where it has them. */
export const firstChoice = (partner: Company): Choice =>
  partnerPick(partner, { ...partner.bankList?.[0] }, { ...partner.contactsList?.[0] })

/** Every field is set, so that nothing stays of the partner that was chosen before. */
export const payeeFields = (payee: Payee, choice: Choice): PayeeFields => ({
  [`${payee}Id`]: choice.sellerId,
  [`${payee}Name`]: choice.entName,
  [`${payee}BankId`]: choice.sellerBankId,
  [`${payee}BankName`]: choice.bankName,
  [`${payee}BankDeposit`]: choice.bankDeposit,
  [`${payee}BankNum`]: choice.bankNum,
  [`${payee}ContactId`]: choice.sellerContactId,
  [`${payee}ContactName`]: choice.contactsName,
  [`${payee}ContactTel`]: choice.contactsTel,
})

export const supplierFields = (choice: Choice): Partial<PurchaseOrderForm> => ({
  ...payeeFields('seller', choice),
  entName: choice.entName,
  sellerCode: choice.sellerCode,
  sellerTel: choice.sellerTel,
  province: choice.province,
  city: choice.city,
  district: choice.district,
  sellerAddress: choice.address,
  sellerSpareName: choice.contactsName,
})
