import type { Context } from '../service/core/call'
import { refuse } from '../service/core/reply'
import { ACCOUNT_COMMANDS } from './accounts'
import { CATALOGUE_COMMANDS } from './catalogue'
import type { Command } from './command'
import { FIRM_COMMANDS } from './firms'
import { UPKEEP_COMMANDS } from './upkeep'

const LONGEST_VALUE = 60

/** By their names, of one word or two. */
const COMMANDS = new Map<string, Command>(
  Object.entries({
    ...FIRM_COMMANDS,
    ...ACCOUNT_COMMANDS,
    ...CATALOGUE_COMMANDS,
    ...UPKEEP_COMMANDS,
  }),
)

function describe([name, { takes, does, example }]: [string, Command]) {
  return `  npm run admin ${[name, ...takes].join(' ')}\n      ${does}\n      npm run admin ${example}`
}

export const HELP = [
  'Does what no page of the app can. The server may be running.',
  ...[...COMMANDS].map(describe),
  "FIRM is a certified firm's tax number or full name. DATA_DIR must be the server's.",
].join('\n\n')

/** The longest name that the words begin with, and the words after it. */
function commandIn(words: string[]) {
  for (const length of [2, 1]) {
    const name = words.slice(0, length).join(' ')
    const command = COMMANDS.get(name)
    if (command) return { name, command, values: words.slice(length) }
  }
  const related = [...COMMANDS].filter(([name]) => name.split(' ')[0] === words[0])
  if (related.length) refuse(`It takes one more word:\n\n${related.map(describe).join('\n\n')}`)
  return refuse(`There is no command "${words[0]}".\n\n${HELP}`)
}

/**
 * Does all that the words ask for and answers what it did, or refuses and stores nothing. A long command
 * that is cut off can be run again.
 */
export function runCommand(context: Context, words: string[]) {
  const { name, command, values } = commandIn(words.map((word) => word.trim()))
  const { takes, run, isLong, takesPaths } = command
  const needed = takes.filter((value) => !value.startsWith('[')).length
  const most = takes.at(-1)!.endsWith('...') ? Infinity : takes.length
  if (values.length < needed || values.length > most || values.includes('')) {
    refuse(`Usage:\n${describe([name, command])}\nPut a value with spaces in quotes.`)
  }
  if (!takesPaths && values.some((value) => value.length > LONGEST_VALUE)) {
    refuse(`A value can have at most ${LONGEST_VALUE} characters.`)
  }
  return isLong ? run(context, ...values) : context.store.transaction(() => run(context, ...values))
}
