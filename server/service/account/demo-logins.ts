/*
 * Builds the text that tells the operator which demo people the database holds and whether the
 * configured password opens their logins. It tests the stored password hashes, because the
 * settings may have changed since the database was filled.
 */
import { USUAL_DEMO_PASSWORD } from '../../settings'
import type { Context } from '../core/call'
import { passwordMatches } from './passwords'
import { userByPhone } from './people'
import { PEOPLE } from './seed'

const ROLES = {
  [PEOPLE.trader]: 'trader of the buying firm',
  [PEOPLE.manager]: 'its manager',
  [PEOPLE.director]: 'its director',
  [PEOPLE.supplierTrader]: 'trader of the supplying firm',
  [PEOPLE.supplierManager]: 'its manager',
  [PEOPLE.newcomer]: 'not certified yet',
}

/** What the operator is told of the demo logins that this database has, whatever is set now. */
export async function describeDemoLogins(context: Context) {
  const { demo, demoPassword } = context.settings
  // A demo number without a user gives an empty list, which flatMap drops.
  const people = Object.keys(ROLES).flatMap((phone) => userByPhone(context, phone) ?? [])
  if (!people.length) return 'There are no demo logins: register in the app.'

  const matching = new Set<string>()
  // People with the same stored hash share one check.
  for (const hash of new Set(people.map((person) => person.passwordHash))) {
    if (await passwordMatches(demoPassword, hash)) matching.add(hash)
  }
  // A password that the deployment chose is a secret; the well-known default is not.
  const password = demoPassword === USUAL_DEMO_PASSWORD ? demoPassword : 'as set in DEMO_PASSWORD'
  const heading = matching.size
    ? `Demo logins (password ${password}):`
    : 'Demo logins (with their earlier passwords: DEMO_PASSWORD counts only for a new database):'
  const lines = people.map(({ phonenumber, passwordHash }) => {
    // When no hash matches, the heading already says so for everyone, and no line is marked.
    const differs = matching.size && !matching.has(passwordHash)
    return `  ${phonenumber}  ${ROLES[phonenumber]}${differs ? ' (has another password)' : ''}`
  })
  const warning = demo ? [] : ['DEMO=off counts only for a new database: these still log in.']
  return [heading, ...lines, ...warning].join('\n')
}
