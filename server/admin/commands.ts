import { isYes } from '@common/flag'
import { addMember, firms, membersOf, userByPhone } from '../service/account/people'
import { addItems } from '../service/catalogue/range'
import { mills, skus } from '../service/catalogue/records'
import type { Context } from '../service/core/call'
import { refuse } from '../service/core/reply'
import { accounts } from '../service/partners/records'

interface Command {
  /** The names of its values; the last may be in brackets, and can then be left out. */
  takes: string[]
  does: string
  /** Answers what it has done. */
  run(context: Context, ...values: string[]): string
}

const LONGEST_VALUE = 60

/** Only certification makes a name and a tax number one firm's alone. */
const certifiedFirm = (context: Context, named: string) =>
  firms.first(context, { isAuth: 1, qualificationNum: named.toUpperCase() }) ??
  firms.first(context, { isAuth: 1, entName: named }) ??
  refuse(`No certified firm has the tax number or name ${named}. Certify it in the app first.`)

const COMMANDS: Record<string, Command> = {
  member: {
    takes: ['FIRM', 'PHONE'],
    does: 'Makes a person a member of the firm. They register in the app first, with their own password.',
    run(context, named, phone) {
      const firm = certifiedFirm(context, named)
      const user =
        userByPhone(context, phone) ??
        refuse(`Nobody has the number ${phone}. They must register in the app first.`)
      const who = `${user.nickName} (${phone})`
      if (user.firmIds.includes(firm.id)) refuse(`${who} is a member of ${firm.entName} already.`)
      addMember(context, firm.id, user)
      const advice = isYes(user.isAuth) ? '' : ' They can work once they are certified in the app.'
      return `${who} is now a member of ${firm.entName}.${advice}`
    },
  },

  account: {
    takes: ['FIRM', 'BANK', 'BRANCH', 'NUMBER', '[BRANCH_NUMBER]'],
    does: "Adds one of the firm's own bank accounts. Its contracts name the first.",
    run(context, named, tenantBankName, tenantBankDeposit, tenantBankNum, tenantOpenNum = '') {
      const { id, entName } = certifiedFirm(context, named)
      if (!/^\d{8,32}$/.test(tenantBankNum)) refuse('NUMBER must be 8 to 32 digits.')
      if (!/^\d*$/.test(tenantOpenNum)) refuse('BRANCH_NUMBER must be digits.')
      if (accounts.count(context, { companyId: id, tenantBankNum })) {
        refuse(`${entName} has the account ${tenantBankNum} already.`)
      }
      const [founder] = membersOf(context, id)
      const owner = { firmId: id, sysUserId: founder.id, sysUserName: founder.nickName }
      const numbers = { tenantBankName, tenantBankDeposit, tenantBankNum, tenantOpenNum }
      accounts.insert(context, { ...owner, ...numbers, companyId: id })
      return `${entName} now has the account ${tenantBankNum} at ${tenantBankName}.`
    },
  },

  address: {
    takes: ['FIRM', 'PROVINCE', 'CITY', 'DISTRICT', 'STREET'],
    does: "Sets the firm's own address, which its new contracts and invoice applications name.",
    run(context, named, province, city, district, address) {
      const firm = certifiedFirm(context, named)
      firms.update(context, firm, { province, city, district, address })
      return `${firm.entName} is now at ${province}${city}${district}${address}.`
    },
  },

  goods: {
    takes: ['NAME', 'MATERIAL', 'MODEL', '[CATEGORY]'],
    does: 'Adds an item to the catalogue, which all firms share.',
    run(context, breedName, materialName, modelName, parentName = '其他') {
      const cateTwoName = skus.first(context, { breedName })?.cateTwoName ?? breedName
      const item = { breedName, materialName, modelName, parentName, cateTwoName }
      const name = `${breedName} ${materialName} ${modelName}`
      if (!addItems(context, [item])) refuse(`The catalogue has ${name} already.`)
      return `The catalogue now has ${name}.`
    },
  },

  origin: {
    takes: ['NAME'],
    does: 'Adds a steel mill to the origins, which all firms share.',
    run(context, name) {
      if (mills.count(context, { name })) refuse(`${name} is an origin already.`)
      mills.insert(context, { name })
      return `${name} is now an origin.`
    },
  },
}

const usageOf = (name: string) => `npm run admin ${name} ${COMMANDS[name].takes.join(' ')}`

export const HELP = [
  'Adds what the app reads and none of its pages writes. The server may be running.',
  ...Object.entries(COMMANDS).map(([name, { does }]) => `  ${usageOf(name)}\n      ${does}`),
  "FIRM is a certified firm's tax number or full name. DATA_DIR must be the server's.",
].join('\n\n')

/** Does all that the words ask for and answers what it did, or refuses and stores nothing. */
export function runCommand(context: Context, [name, ...words]: string[]) {
  if (!Object.hasOwn(COMMANDS, name)) refuse(`There is no command "${name}".\n\n${HELP}`)
  const { takes, run } = COMMANDS[name]
  const values = words.map((word) => word.trim())
  const needed = takes.filter((value) => !value.startsWith('[')).length
  if (values.length < needed || values.length > takes.length || values.includes('')) {
    refuse(`Usage: ${usageOf(name)}\nPut a value with spaces in quotes.`)
  }
  if (values.some((value) => value.length > LONGEST_VALUE)) {
    refuse(`A value can have at most ${LONGEST_VALUE} characters.`)
  }
  return context.store.transaction(() => run(context, ...values))
}
