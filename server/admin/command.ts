import { plainTaxNumber } from '@common/company'
import { firms, userByPhone, type Firm, type User } from '../service/account/people'
import type { Context } from '../service/core/call'
import { refuse } from '../service/core/reply'

export interface Command {
  /** The names of its values. The last may be left out where it is in brackets, and may be several where "..." ends it. */
  takes: string[]
  does: string
  example: string
  /** It runs outside a transaction, since it may take long. What it stores, it stores `inParts`. */
  isLong?: boolean
  /** Its values are paths, which may be longer than any name. */
  takesPaths?: boolean
  /** Answers what it has done. */
  run(context: Context, ...values: string[]): string
}

/** Only certification makes a name and a tax number one firm's alone. */
export function certifiedFirm(context: Context, named: string): Firm {
  const firm =
    firms.first(context, { isAuth: 1, qualificationNum: plainTaxNumber(named) }) ??
    firms.first(context, { isAuth: 1, entName: named })
  if (firm) return firm
  const names = firms.all(context, { isAuth: 1 }).map(({ entName }) => entName)
  return refuse(
    names.length
      ? `No certified firm has the tax number or name ${named}. Those that are certified: ${names.join(', ')}.`
      : 'No firm is certified yet. Certify it in the app first.',
  )
}

export const personWith = (context: Context, phone: string): User =>
  userByPhone(context, phone) ??
  refuse(`Nobody has the number ${phone}. Its owner must register in the app first.`)

export const nameOf = ({ nickName, phonenumber }: User) => `${nickName} (${phonenumber})`

export function memberWith(context: Context, firm: Firm, phone: string): User {
  const user = personWith(context, phone)
  if (user.firmIds.includes(firm.id)) return user
  return refuse(
    `${nameOf(user)} is no member of ${firm.entName}. Add them: npm run admin member ${firm.entName} ${phone}`,
  )
}
