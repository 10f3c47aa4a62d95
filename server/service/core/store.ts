import Database from 'better-sqlite3'
import { indexStatement, tables } from './indexes'

/** Raise it with each change, here or in a kind's fields, that an older database cannot follow. */
const VERSION = 1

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
  CREATE TABLE IF NOT EXISTS sequence (last INTEGER NOT NULL);
  INSERT INTO sequence SELECT 1000 WHERE NOT EXISTS (SELECT * FROM sequence);
  PRAGMA user_version = ${VERSION};
`

/** Why this program cannot use a database, found out without writing to it. */
function faultOf(db: Database.Database) {
  try {
    const isEmpty = !db.prepare('SELECT 1 FROM sqlite_schema').get()
    const version = db.pragma('user_version', { simple: true })
    if (!isEmpty && version !== VERSION)
      return `it has version ${version}, and this program reads version ${VERSION}`
  } catch (error) {
    return (error as Error).message
  }
}

export class Store {
  private readonly db: Database.Database
  private readonly statements = new Map<string, Database.Statement>()

  constructor(file: string) {
    this.db = new Database(file)
    const fault = faultOf(this.db)
    if (fault) {
      this.db.close()
      throw new Error(`${file} cannot be read (${fault}). Move it away, or set another DATA_DIR.`)
    }
    this.db.pragma('journal_mode = WAL')
    // A save that was answered must outlive a power cut too.
    this.db.pragma('synchronous = FULL')
    this.transaction(() => {
      this.db.exec(SCHEMA)
      for (const { kind, indexes } of tables.values()) {
        for (const index of indexes) this.db.exec(indexStatement(kind, index))
      }
    })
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
      this.db.exec('ROLLBACK')
      throw error
    }
  }

  /** Does the work and takes all of it back. Like `batch`, only while no calls are being served. */
  async rehearse<T>(work: () => Promise<T>) {
    this.sql('SAVEPOINT rehearsal').run()
    try {
      return await work()
    } finally {
      this.sql('ROLLBACK TO rehearsal').run()
      this.sql('RELEASE rehearsal').run()
    }
  }

  close() {
    this.db.close()
  }
}
