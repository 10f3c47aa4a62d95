import type { Dictionary } from '../core/dictionary'

const numbered = (...labels: string[]): Dictionary => labels.map((label, at) => [at + 1, label])

/** What the forms' choices offer. A value is its place in the list, so add only at the end. */
export const CHOICES: Record<string, Dictionary> = {
  oa_invoice_rise: numbered('企业单位', '个人/非企业单位'),
  oa_payment_type: numbered('银行转账', '银行承兑汇票', '支票', '现金', '其他'),
  oa_expense_type: numbered('差旅报销', '业务招待', '日常办公', '其他'),
  oa_cost_type: numbered('交通费', '住宿费', '餐饮费', '通讯费', '办公用品', '其他'),
  oa_seal_type: numbered('公章', '合同专用章', '财务专用章', '发票专用章', '法人章'),
}

export const labelOf = (dictionary: string, chosen: unknown) =>
  CHOICES[dictionary].find(([value]) => String(value) === chosen)?.[1]
