import Database from 'better-sqlite3'
import { indexStatement, tables } from './indexes'
import { latestVersion, prepareUpdate, update } from './updates'

/** Records are JSON; what all lists filter and sort by has a column. Kinds add their own indexes. */
const SCHEMA = `
  CREATE TABLE IF NOT EXISTS records (
    id INTEGER PRIMARY KEY,
    kind TEXT NOT NULL,
    firm INTEGER,
    other_firm INTEGER,
    status INTEGER,
    handler INTEGER,
    time TEXT NOT NULL,
    search TEXT NOT NULL,
    body TEXT NOT NULL
  );
  CREATE INDEX IF NOT EXISTS by_time ON records (kind, firm, time, id, handler, search);
  CREATE INDEX IF NOT EXISTS by_status ON records (kind, firm, status, time, id, handler, search);
  CREATE INDEX IF NOT EXISTS by_other ON records (kind, other_firm, time, id, status) WHERE other_firm IS NOT NULL;
  CREATE TABLE IF NOT EXISTS replies (name TEXT PRIMARY KEY, time INTEGER NOT NULL, sealed BLOB NOT NULL);
  CREATE INDEX IF NOT EXISTS replies_by_time ON replies (time);
  CREATE TABLE IF NOT EXISTS saves (record INTEGER PRIMARY KEY, call TEXT NOT NULL);
  CREATE TABLE IF NOT EXISTS changes (record INTEGER PRIMARY KEY, person INTEGER NOT NULL);
  CREATE TABLE IF NOT EXISTS deleted (record INTEGER PRIMARY KEY, firm INTEGER NOT NULL);
  CREATE TABLE IF NOT EXISTS taken_back (record INTEGER, firm INTEGER, PRIMARY KEY (record, firm));
  CREATE TABLE IF NOT EXISTS sequence (last INTEGER NOT NULL);
  INSERT INTO sequence SELECT 1000 WHERE NOT EXISTS (SELECT * FROM sequence);
`

/** Finds out without writing whether the database can be used; a new one has the latest version. */
function versionOf(db: Database.Database) {
  const isEmpty = !db.prepare('SELECT 1 FROM sqlite_schema').get()
  if (isEmpty) return latestVersion()
  const version = db.pragma('user_version', { simple: true }) as number
  if (version >= 1 && version <= latestVersion()) return version
  throw new Error(
    `it has version ${version}, and this program reads up to ${latestVersion()}. ` +
      'Restore a backup, or set another DATA_DIR.',
  )
}

/** SQLite says what is wrong, but not with which file. */
function naming(file: string, fault: NodeJS.ErrnoException) {
  // This one is not about the file: SQLite's module was installed for another version of Node.
  if (fault.code === 'ERR_DLOPEN_FAILED') return fault
  if (fault.code === 'SQLITE_BUSY') fault.message = 'another program has it open. Stop that first.'
  fault.message = `${file} cannot be used: ${fault.message}`
  return fault
}

export class Store {
  private readonly db: Database.Database
  private readonly statements = new Map<string, Database.Statement>()

  /** Updates a database that an older version wrote, or refuses it where `mayUpdate` is false. */
  constructor(file: string, { mayUpdate = true } = {}) {
    let db: Database.Database | undefined
    try {
      this.db = db = new Database(file)
      this.open(mayUpdate)
    } catch (error) {
      db?.close()
      throw naming(file, error as Error)
    }
  }

  private open(mayUpdate: boolean) {
    const version = versionOf(this.db)
    const isOlder = version < latestVersion()
    if (isOlder && !mayUpdate) throw new Error('it is of an older version. Start the server first.')
    if (isOlder) prepareUpdate(this.db, version)

    // A save that was answered must outlive a power cut too.
    this.db.pragma('synchronous = FULL')
    // Counting 100,000 records reads an index larger than the usual 16 MB, on each call anew.
    this.db.pragma('cache_size = -64000')
    this.transaction(() => {
      if (isOlder) update(this.db, version)
      this.db.exec(SCHEMA)
      this.db.pragma(`user_version = ${latestVersion()}`)
      for (const { kind, indexes } of tables.values()) {
        for (const index of indexes) this.db.exec(indexStatement(kind, index))
      }
    })
    this.db.pragma('locking_mode = NORMAL')
    this.db.pragma('journal_mode = WAL')
  }

  /** A prepared statement. The text comes from our code alone; values are always bound. */
  sql(text: string): Database.Statement {
    let statement = this.statements.get(text)
    if (!statement) this.statements.set(text, (statement = this.db.prepare(text)))
    return statement
  }

  /** One sequence serves all kinds and their lines, so an id never names two things. */
  nextId(): number {
    return this.sql('UPDATE sequence SET last = last + 1 RETURNING last').pluck().get() as number
  }

  lastId(): number {
    return this.sql('SELECT last FROM sequence').pluck().get() as number
  }

  /** Grows with every row that is written or deleted. */
  writes(): number {
    return this.sql('SELECT total_changes()').pluck().get() as number
  }

  /** What all that is stored takes up, in bytes. */
  size(): number {
    const from = 'pragma_page_count, pragma_freelist_count, pragma_page_size'
    const select = this.sql(`SELECT (page_count - freelist_count) * page_size FROM ${from}`)
    return select.pluck().get() as number
  }

  /** Runs the work, and answers whether it has written anything. */
  isChangedBy(work: () => void): boolean {
    const before = this.writes()
    work()
    return this.writes() > before
  }

  /**
   * All of the work is stored, or none of it. The write lock is taken at once: where `npm run admin`
   * writes too, a transaction that has already read could not wait for it, and would fail.
   */
  transaction<T>(work: () => T): T {
    return this.db.transaction(work).immediate()
  }

  /** A transaction for work that awaits. Only safe while no calls are being served. */
  async batch(work: () => Promise<void>) {
    this.db.exec('BEGIN IMMEDIATE')
    try {
      await work()
      this.db.exec('COMMIT')
    } catch (error) {
      // SQLite has done it already where the disk is full.
      if (this.db.inTransaction) this.db.exec('ROLLBACK')
      throw error instanceof Database.SqliteError ? naming(this.db.name, error) : error
    }
  }

  /**
   * Does the work and takes all of it back, to learn whether it is refused. Like `batch`, work that
   * awaits is only safe while no calls are being served.
   */
  rehearse<T>(work: () => T): T {
    this.sql('SAVEPOINT rehearsal').run()
    const undo = () => {
      this.sql('ROLLBACK TO rehearsal').run()
      this.sql('RELEASE rehearsal').run()
    }
    let isAwaited = false
    try {
      const result = work()
      isAwaited = result instanceof Promise
      return isAwaited ? ((result as Promise<unknown>).finally(undo) as T) : result
    } finally {
      if (!isAwaited) undo()
    }
  }

  close() {
    this.db.close()
  }
}
