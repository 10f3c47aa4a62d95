import Database from 'better-sqlite3'
import { indexStatement, tables } from './indexes'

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
  CREATE TABLE IF NOT EXISTS sequence (last INTEGER NOT NULL);
  INSERT INTO sequence SELECT 1000 WHERE NOT EXISTS (SELECT * FROM sequence);
`

export class Store {
  private readonly db: Database.Database
  private readonly statements = new Map<string, Database.Statement>()

  constructor(file: string) {
    this.db = new Database(file)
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

  /** All of the work is stored, or none of it. */
  transaction<T>(work: () => T): T {
    return this.db.transaction(work)()
  }

  /** A transaction for work that awaits. Only safe while no calls are being served. */
  async batch(work: () => Promise<void>) {
    this.db.exec('BEGIN')
    try {
      await work()
      this.db.exec('COMMIT')
    } catch (error) {
      this.db.exec('ROLLBACK')
      throw error
    }
  }

  close() {
    this.db.close()
  }
}
