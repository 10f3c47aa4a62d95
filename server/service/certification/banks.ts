import type { Bank } from '@common/certification'

const HEAD_BANKS: Bank[] = [
  { code: '102', name: '中国工商银行' },
  { code: '103', name: '中国农业银行' },
  { code: '104', name: '中国银行' },
  { code: '105', name: '中国建设银行' },
  { code: '301', name: '交通银行' },
  { code: '302', name: '中信银行' },
  { code: '305', name: '中国民生银行' },
  { code: '308', name: '招商银行' },
  { code: '309', name: '兴业银行' },
  { code: '403', name: '中国邮政储蓄银行' },
]

const CITIES = ['北京', '天津', '唐山', '上海', '南京', '苏州', '杭州', '武汉', '广州', '成都']

/** The embedded service has no clearing directory: each bank has one branch in each city. */
const branchesOf = (bank: Bank): Bank[] =>
  CITIES.map((city, at) => ({
    code: bank.code + String(at + 1).padStart(9, '0'),
    name: `${bank.name}${city}分行`,
  }))

/**
 * Head banks by a part of their name; with `headCode`, that bank's branches. The name as it was typed
 * stands at the end, since the lists are short; of a branch the page sends only the code.
 */
export function searchBanks(text: string, headCode?: unknown): Bank[] {
  const banks =
    headCode === undefined
      ? HEAD_BANKS
      : HEAD_BANKS.filter(({ code }) => code === headCode).flatMap(branchesOf)
  const found = banks.filter(({ name }) => name.includes(text))
  const isListed = !text || found.some(({ name }) => name === text)
  return isListed ? found : [...found, { code: text, name: text }]
}

/** The branch that a page sent: one of the bank's own, or a name as it was typed. */
export function branchOf(bankName: string, branchCode: string): Bank | undefined {
  if (!/^\d+$/.test(branchCode)) return { code: '', name: branchCode }
  return HEAD_BANKS.filter(({ name }) => name === bankName)
    .flatMap(branchesOf)
    .find(({ code }) => code === branchCode)
}
