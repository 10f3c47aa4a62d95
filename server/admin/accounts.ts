/*
 * Admin commands that add a firm's bank account, put one first or retire one. Each finds the firm
 * through certifiedFirm and makes its checks before its single write, so a refusal, which throws,
 * leaves the accounts unchanged. Commands for an existing account find it through accountWith.
 */
import { membersOf } from '../service/account/people'
import type { Context } from '../service/core/call'
import { refuse } from '../service/core/reply'
import { accounts } from '../service/partners/records'
import { accountsOf } from '../service/partners/views'
import { certifiedFirm, type Command } from './command'

/**
 * Searches the firm's own accounts, so a number that another firm holds counts as unknown. The
 * refusal lists the numbers there are, or "none".
 */
function accountWith(context: Context, named: string, number: string) {
  const firm = certifiedFirm(context, named)
  const held = accountsOf(context, firm.id)
  const account = held.find(({ tenantBankNum }) => tenantBankNum === number)
  const numbers = held.map(({ tenantBankNum }) => tenantBankNum).join(', ') || 'none'
  return account
    ? { firm, held, account }
    : refuse(`${firm.entName} has no account ${number}. It has: ${numbers}.`)
}

export const ACCOUNT_COMMANDS: Record<string, Command> = {
  account: {
    takes: ['FIRM', 'BANK', 'BRANCH', 'NUMBER', '[BRANCH_NUMBER]'],
    does: "Adds one of the firm's own bank accounts. Receipts and invoices need one, and contracts name the first.",
    example: 'account 杭州远岚建材有限公司 招商银行 杭州分行 571900001234',
    run(context, named, tenantBankName, tenantBankDeposit, tenantBankNum, tenantOpenNum = '') {
      const { id, entName } = certifiedFirm(context, named)
      // This also catches values in the wrong order, such as a branch's name typed where the
      // number belongs.
      if (!/^\d{8,32}$/.test(tenantBankNum)) refuse('NUMBER must be 8 to 32 digits.')
      if (!/^\d*$/.test(tenantOpenNum)) refuse('BRANCH_NUMBER must be digits.')
      // A retired account is not in this list, so its number can be added again.
      if (accountsOf(context, id).some((held) => held.tenantBankNum === tenantBankNum)) {
        refuse(`${entName} has the account ${tenantBankNum} already.`)
      }
      // A command has no logged-in user, so the firm's first member is entered as the handler.
      const [founder] = membersOf(context, id)
      const owner = { firmId: id, sysUserId: founder.id, sysUserName: founder.nickName }
      const numbers = { tenantBankName, tenantBankDeposit, tenantBankNum, tenantOpenNum }
      accounts.insert(context, { ...owner, ...numbers, companyId: id })
      return `${entName} now has the account ${tenantBankNum} at ${tenantBankName}.`
    },
  },

  'account first': {
    takes: ['FIRM', 'NUMBER'],
    does: 'Puts an account first: new contracts name it.',
    example: 'account first 杭州远岚建材有限公司 571900001234',
    run(context, named, number) {
      const { firm, held, account } = accountWith(context, named, number)
      // An account's place is its firstId, or its id where it has none. With ids 5, 8 and 9,
      // putting 9 first gives it 4; putting 8 first after that gives 3.
      const places = held.map(({ id, firstId }) => firstId ?? id)
      accounts.update(context, account, { firstId: Math.min(...places) - 1 })
      return `The contracts of ${firm.entName} now name the account ${number}.`
    },
  },

  'account remove': {
    takes: ['FIRM', 'NUMBER'],
    does: 'Retires an account. The records that name it keep it.',
    example: 'account remove 杭州远岚建材有限公司 571900001234',
    run(context, named, number) {
      const { firm, account } = accountWith(context, named, number)
      // The row is flagged, not deleted, so records that refer to it still find it.
      accounts.update(context, account, { removed: true })
      return `${firm.entName} no longer offers the account ${number}.`
    },
  },
}
