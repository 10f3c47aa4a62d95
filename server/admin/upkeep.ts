/*
 * Gives a person a new password, or copies the server's data into a new folder. The password
 * change runs in the runner's transaction, so the hash and the ended logins are stored together.
 * The backup is marked `isLong` because SQLite refuses `VACUUM` inside a transaction.
 */
import { randomInt } from 'node:crypto'
import {
  copyFileSync,
  existsSync,
  mkdirSync,
  mkdtempSync,
  readdirSync,
  realpathSync,
  renameSync,
  rmSync,
  statSync,
} from 'node:fs'
import { join, resolve, sep } from 'node:path'
import { hashPasswordAtOnce } from '../service/account/passwords'
import { users } from '../service/account/people'
import { endAllSessions } from '../service/account/sessions'
import type { Context } from '../service/core/call'
import { refuse } from '../service/core/reply'
import { databaseFile, uploadFolder } from '../settings'
import { nameOf, personWith, type Command } from './command'

/** Copies only what the server cannot make anew. */
function copyData({ store, settings }: Context, folder: string) {
  const uploads = uploadFolder(settings)
  const copies = uploadFolder({ dataDir: folder })
  // Links are resolved first, which needs folders that exist. The separator keeps `/data-copy`
  // from counting as within `/data`.
  const isWithin = (outer: string) => realpathSync(folder).startsWith(realpathSync(outer) + sep)
  if ([settings.dataDir, uploads].some(isWithin)) refuse('FOLDER must lie outside DATA_DIR.')

  // The database first: an upload is there before any record names it.
  store.sql('VACUUM INTO ?').run(databaseFile({ dataDir: folder }))
  mkdirSync(copies)
  for (const name of readdirSync(uploads)) {
    const upload = join(uploads, name)
    // An upload deleted since the listing gives undefined and is skipped, as folders are.
    const isFile = statSync(upload, { throwIfNoEntry: false })?.isFile()
    if (isFile) copyFileSync(upload, join(copies, name))
  }
}

export const UPKEEP_COMMANDS: Record<string, Command> = {
  password: {
    takes: ['PHONE'],
    does: 'Gives a person a new password, and ends all their logins, as on a lost phone.',
    example: 'password 13700000002',
    run(context, phone) {
      const user = personWith(context, phone)
      // Digits are read out on the phone without a mistake.
      const password = String(randomInt(1e12)).padStart(12, '0')
      // Only the hash is stored, so the answer below is the one place that shows the password.
      users.update(context, user, { passwordHash: hashPasswordAtOnce(password) })
      endAllSessions(context, user.id)
      return `${nameOf(user)} is logged out everywhere, and now has the password ${password}`
    },
  },

  backup: {
    takes: ['FOLDER'],
    does: 'Copies the database and the uploads into a new folder, which only you can open.',
    example: 'backup ../kestrine-backup',
    isLong: true,
    takesPaths: true,
    run(context, named) {
      // npm has left the folder that a relative path starts from.
      const folder = resolve(process.env.INIT_CWD ?? '', named)
      if (existsSync(folder)) refuse(`${folder} exists already. Name a new folder.`)
      // Made beside the target, so that the renaming stays on one file system and FOLDER appears
      // only when complete. `mkdtemp` opens it to its owner alone.
      const draft = mkdtempSync(`${folder}.unfinished-`)
      try {
        copyData(context, draft)
        renameSync(draft, folder)
      } catch (error) {
        // Takes away the half-made copy, then passes the error on to be printed.
        rmSync(draft, { recursive: true })
        throw error
      }
      return `The database and the uploads of ${context.settings.dataDir} are now in ${folder}.`
    },
  },
}
