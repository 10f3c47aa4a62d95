/*
 * Fills a fixed letter with the company, account and agent of an attempt and returns it as a PDF
 * document.
 */
import type { HostedDocument } from '../core/hosted'
import { pdfDocument } from '../core/pdf'
import type { Attempt } from './attempts'

/** The letter of authorisation, filled in and ready to be stamped. */
export function letterOf(attempt: Attempt): HostedDocument {
  // Only an agent's attempt has `agency`; for a legal representative's this line would throw.
  const { agentName, account } = attempt.agency!
  // The empty strings leave room for the seal and the signature.
  const content = pdfDocument('企业认证授权书', [
    `企业名称：${attempt.entName}`,
    `统一社会信用代码：${attempt.entQualificationNum}`,
    `法定代表人：${attempt.corporateName}`,
    `开户银行：${account.tenantBankDeposit}`,
    `对公账户：${account.tenantBankNum}`,
    '',
    `本企业授权${agentName}作为代理人，在 Kestrine 办理企业认证。`,
    '本企业确认以上信息真实有效，并对代理人在授权范围内的行为承担责任。',
    '',
    '',
    '企业（加盖公章）：',
    '',
    '法定代表人（签字）：',
    '',
    '日期：________年____月____日',
  ])
  return { type: 'application/pdf', content }
}
