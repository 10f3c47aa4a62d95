import { OFFICE_APPROVAL } from './approval'
import type { Check } from './check'
import { sumOf, toNumber } from './decimal'
import { LEAST_AMOUNT } from './limits'
import type { OfficeValues } from './office'

// The four office forms. Their pages, and what the service takes from a body, follow these tables.

export interface OfficeField {
  name: string
  label: string
  /** Where the detail page words it differently. */
  detailLabel?: string
  /** One line of text where absent. */
  input?: 'lines' | 'money' | 'count' | 'day' | 'choice' | 'files'
  /** Of a choice. */
  dictionary?: string
  /** The choice is made in a sheet of this title, and counts once it is confirmed there. */
  confirmIn?: string
  /** Of an item's amount: the field in which it travels again, in capital numerals. */
  capitals?: string
  /** Carries the mark of a required field. Only `checks` hold a save back. */
  marked?: boolean
  placeholder?: string
  /** Left empty, it stays empty on the detail page, where the others read "无". */
  blank?: boolean
}

export interface OfficeKind {
  type: number
  word: string
  fields: OfficeField[]
  /** A form that has items has at least one. */
  items?: { name: string; title: string; fields: OfficeField[] }
  /** The three fields that a list card shows; an item's field is the first item's. */
  facts: string[]
  /** The form's fields that follow from its items. */
  derive?(items: OfficeValues[]): OfficeValues
  /** The derived field that is shown as the total of the items. */
  total?: string
  checks?(values: OfficeValues): Check[]
}

const marked = true
const blank = true
const choice = (dictionary: string) => ({ input: 'choice', dictionary, marked }) as const
const attachments = (name: string): OfficeField => ({ name, label: '附件', input: 'files' })

export const INVOICE_REQUEST: OfficeKind = {
  type: OFFICE_APPROVAL.invoice,
  word: '发票',
  fields: [],
  items: {
    name: 'oaApproveRise',
    title: '发票明细',
    fields: [
      { name: 'riseType', label: '抬头类型', ...choice('oa_invoice_rise') },
      { name: 'invoiceRise', label: '发票抬头', marked },
      { name: 'qualificationNum', label: '税号', placeholder: '抬头为企业单位时填写' },
      { name: 'unitAddress', label: '单位地址', input: 'lines' },
      { name: 'riseNumber', label: '电话号码' },
      { name: 'bankDeposit', label: '开户银行' },
      { name: 'bankNum', label: '银行账户' },
      { name: 'bankMoney', label: '开票金额', input: 'money', capitals: 'bankMoneys', marked },
    ],
  },
  facts: ['riseType', 'invoiceRise', 'qualificationNum'],
  derive: ([first]) => ({ riseType: first.riseType }),
}

export const PAYMENT_REQUEST: OfficeKind = {
  type: OFFICE_APPROVAL.payment,
  word: '付款',
  fields: [
    {
      name: 'paymentMatter',
      label: '付款事由',
      input: 'lines',
      placeholder: '请输入付款事由',
      marked,
    },
    { name: 'paymentMoney', label: '付款金额', input: 'money', marked },
    { name: 'paymentWay', label: '付款方式', ...choice('oa_payment_type'), blank },
    {
      name: 'paymentTime',
      label: '付款日期',
      detailLabel: '付款时间',
      input: 'day',
      marked,
      blank,
    },
    { name: 'collectionName', label: '收款人全称', marked },
    { name: 'bankNum', label: '银行账号', marked },
    { name: 'bankDeposit', label: '开户行', marked },
    { name: 'remark', label: '备注说明', input: 'lines' },
    attachments('paymentUrl'),
  ],
  facts: ['paymentMatter', 'paymentMoney', 'paymentWay'],
}

export const EXPENSE_REQUEST: OfficeKind = {
  type: OFFICE_APPROVAL.expense,
  word: '报销',
  fields: [
    {
      name: 'expenseType',
      label: '报销类型',
      placeholder: '请选择报销类型',
      ...choice('oa_expense_type'),
      blank,
    },
    { name: 'expenseMatter', label: '报销事由', marked },
  ],
  items: {
    name: 'oaApproveExpense',
    title: '报销明细',
    fields: [
      { name: 'costType', label: '费用类型', ...choice('oa_cost_type'), blank },
      { name: 'expenseTime', label: '发生时间', input: 'day', marked, blank },
      {
        name: 'expenseMoney',
        label: '费用金额',
        input: 'money',
        capitals: 'capitalizationMoney',
        marked,
      },
      { name: 'expenseContent', label: '费用说明', input: 'lines' },
      attachments('expenseUrl'),
    ],
  },
  facts: ['expenseType', 'expenseMatter', 'costType'],
  derive: (items) => ({ expenseMoney: sumOf(items, (item) => item.expenseMoney) }),
  total: 'expenseMoney',
  checks: ({ expenseType, expenseMatter }) => [
    [String(expenseType ?? ''), '请选择报销类型！'],
    [expenseMatter, '请输入报销事由！'],
  ],
}

export const SEAL_REQUEST: OfficeKind = {
  type: OFFICE_APPROVAL.seal,
  word: '用章',
  fields: [
    {
      name: 'sealMatter',
      label: '用印事由',
      input: 'lines',
      placeholder: '请输入用印事由',
      marked,
    },
    {
      name: 'sealType',
      label: '印章类型',
      placeholder: '请选择印章类型',
      confirmIn: '印章类型',
      ...choice('oa_seal_type'),
      blank,
    },
    { name: 'sealName', label: '文件名称', placeholder: '请输入文件名称', marked },
    { name: 'sealSize', label: '文件份数', input: 'count', placeholder: '请输入文件份数', marked },
    { name: 'sealTime', label: '用印时间', input: 'day', marked },
    attachments('sealUrl'),
  ],
  facts: ['sealMatter', 'sealType', 'sealName'],
}

export const OFFICE_KINDS = [INVOICE_REQUEST, PAYMENT_REQUEST, EXPENSE_REQUEST, SEAL_REQUEST]

export const factsOf = ({ facts, fields, items }: OfficeKind) =>
  facts.map((fact) => [...fields, ...(items?.fields ?? [])].find(({ name }) => name === fact)!)

/** Items are numbered only where there are several. */
export const itemTitle = (title: string, at: number, count: number) =>
  count > 1 ? `${title}${at + 1}` : title

/** An amount may be left empty, but not be nothing. */
const amountChecks = (fields: OfficeField[], values: OfficeValues, of = ''): Check[] =>
  fields
    .filter(({ input, name }) => input === 'money' && String(values[name] ?? ''))
    .map(({ name, label }) => [
      toNumber(values[name]) >= LEAST_AMOUNT,
      `${of}${label}不能小于${LEAST_AMOUNT}元`,
    ])

/** What must hold for a form to be filed with so many levels of approvers. */
export const officeChecks = (
  { checks, fields, items: itemKind }: OfficeKind,
  { values, items }: { values: OfficeValues; items: OfficeValues[] },
  levels: number,
): Check[] => [
  ...(checks?.(values) ?? []),
  ...amountChecks(fields, values),
  ...items.flatMap((item, at) =>
    amountChecks(itemKind!.fields, item, `${itemTitle(itemKind!.title, at, items.length)}的`),
  ),
  [levels, '请选择至少一个审批人！'],
]

export const templateChecks = (name: unknown, typeId: unknown, levels: number): Check[] => [
  [name, '请輸入'],
  [typeId, '请选择菜单'],
  [levels, '请配置审批人'],
]
