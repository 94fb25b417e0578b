/** The database: the only module that knows its driver and where it lies. */
import { randomUUID } from 'node:crypto'
import { chmodSync, existsSync, mkdirSync, readFileSync, renameSync, rmSync, statSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { dirname, join } from 'node:path'
// The one whose binary comes as a package: others fetch it from elsewhere or compile it, and Node 20 has none of its own.
import Driver from 'libsql'
import { StartupError } from '../startup-error'

type Value = string | number | bigint | boolean | null | Uint8Array
type Row = Record<string, unknown>

/** Which table a statement changes. */
const changedBy = (sql: string) => /^\s*(?:insert(?: or \w+)? into|update(?: or \w+)?|delete from)\s+"?(\w+)/i.exec(sql)?.[1]

interface Compiled { statement: DriverStatement; changes?: string }

interface DriverStatement {
  run: (values: unknown[]) => { changes: number; lastInsertRowid: number | bigint }
  /** Keeps almost a kilobyte until the process has a moment's rest, which a migration never has: single rows are read by `get`. */
  all: (values: unknown[]) => Row[]
  get: (values: unknown[]) => Row | undefined
  raw: (on: boolean) => DriverStatement
}

const MOST_STATEMENTS = 500

/** The driver ends the whole process at a boolean. */
const bound = (values: Value[]) => values.map(value => typeof value === 'boolean' ? Number(value) : value)

export class Database {
  #driver: { prepare: (sql: string) => DriverStatement; exec: (sql: string) => unknown; close: () => void; inTransaction: boolean } | undefined
  /** Compiled statements, the least used first. */
  #statements = new Map<string, Compiled>()
  #isBusy = false
  /** How often each table may have changed. */
  #versions = new Map<string, number>()
  #touched = new Set<string>()

  /** Without a file it lives as long as the process. It begins with the copy of another one, where that is given. */
  constructor(file?: string, copy?: Buffer) {
    if (file) {
      mkdirSync(dirname(file), { recursive: true })
      if (copy) {
        writeFileSync(`${file}.new`, copy, { flush: true })
        // What a deleted one left behind would be played into it.
        for (const rest of ['-wal', '-shm']) rmSync(file + rest, { force: true })
        renameSync(`${file}.new`, file)
      }
      if (existsSync(file)) checkFile(file)
      this.#driver = new Driver(file) as never
      // What is confirmed outlives the machine, not only the process.
      // A change of half a million rows would take half a gigabyte otherwise.
      this.exec('pragma synchronous = full; pragma temp_store = file')
      // A restored one changes its form here, and waits for a backup that reads it.
      this.exec('pragma busy_timeout = 60000; pragma journal_mode = wal; pragma busy_timeout = 0')
    } else if (copy) {
      // Its name goes at once, the file itself with the process.
      withPassingFile(passing => {
        writeFileSync(passing, copy)
        this.#driver = new Driver(passing) as never
        this.exec('pragma journal_mode = memory; pragma synchronous = off; select 1 from sqlite_master')
      })
    } else {
      this.#driver = new Driver(':memory:') as never
    }
  }

  /** Everything that it holds now. */
  copy(): Buffer {
    return withPassingFile(file => {
      this.exec(`vacuum into '${file}'`)
      return readFileSync(file)
    })
  }

  /** The form in which Drizzle asks for its statements. */
  prepare(sql: string) {
    return {
      run: (...values: Value[]) => this.#run(sql, bound(values)),
      all: (...values: Value[]) => this.#compile(sql).statement.all(bound(values)),
      get: (...values: Value[]) => withoutNote(this.#compile(sql).statement.get(bound(values))),
      raw: () => ({
        all: (...values: Value[]) => this.#compile(sql, true).statement.all(bound(values)),
        get: (...values: Value[]) => this.#compile(sql, true).statement.get(bound(values)),
      }),
    }
  }

  exec(sql: string) {
    this.#open.exec(sql)
  }

  /** All of it or nothing. An inner transaction belongs to the outer one. */
  transaction<Result>(work: () => Result): Result {
    if (this.#isBusy) return work()
    this.exec('begin immediate')
    this.#isBusy = true
    this.#touched.clear()
    try {
      const result = work()
      if (result instanceof Promise) throw new Error('What changes the town can’t wait: it would end outside of its transaction.')
      this.exec('commit')
      return result
    } catch (error) {
      // A full disk has taken it back already.
      if (this.#driver?.inTransaction) this.exec('rollback')
      // Who has read what was taken back must read again.
      for (const table of this.#touched) this.#touch(table)
      throw error
    } finally {
      this.#isBusy = false
    }
  }

  get isBusy() { return this.#isBusy }
  /** Whether the transaction has changed anything so far. */
  get hasChanges() { return this.#touched.size > 0 }
  get isOpen() { return this.#driver !== undefined }

  /** Stays the same as long as the table does. */
  versionOf(table: string): number {
    return this.#versions.get(table) ?? 0
  }

  #run(sql: string, values: unknown[]) {
    const { statement, changes } = this.#compile(sql)
    if (changes) this.#touch(changes)
    return statement.run(values)
  }

  #touch(table: string) {
    this.#versions.set(table, this.versionOf(table) + 1)
    this.#touched.add(table)
  }

  /** Leaves one whole file: what lay beside it would be played into whichever file stands there next. */
  close() {
    if (this.#driver) this.exec('pragma wal_checkpoint(truncate)')
    this.#statements.clear()
    this.#driver?.close()
    this.#driver = undefined
  }

  /** The driver ends the whole process when a closed database is asked. */
  get #open() {
    return this.#driver ?? fail('The database is closed.')
  }

  /** In the raw form rows come as lists of values. */
  #prepare(sql: string, raw: boolean): Compiled {
    const statement = this.#open.prepare(sql)
    return { statement: raw ? statement.raw(true) : statement, changes: changedBy(sql) }
  }

  #compile(sql: string, raw = false): Compiled {
    const key = raw ? `raw ${sql}` : sql
    const statement = this.#statements.get(key) ?? this.#prepare(sql, raw)
    this.#statements.delete(key)
    this.#statements.set(key, statement)
    if (this.#statements.size > MOST_STATEMENTS) this.#statements.delete(this.#statements.keys().next().value!)
    return statement
  }
}

/** Refuses a damaged one: the driver itself would answer from what is left, and write into it. */
export function checkFile(file: string) {
  const fault = faultOf(file)
  if (fault) throw new StartupError(`${file} 坏了（${fault}），什么也没有改。\`npm run restore\` 恢复最新的备份。`)
}

function faultOf(file: string): string | undefined {
  if (!statSync(file).size) return '是空的'
  const driver = new Driver(file)
  try {
    const found = (driver.prepare('pragma quick_check(1)').all([]) as { quick_check: string }[])[0].quick_check
    return found === 'ok' ? undefined : found.replaceAll('\n', ' ')
  } catch (error) {
    return (error as Error).message
  } finally {
    driver.close()
  }
}

/** A whole one, also of a file that a backend works with. */
export function copyFile(file: string, to: string) {
  checkFile(file)
  const driver = new Driver(file)
  driver.exec(`vacuum into ${quoted(to)}`)
  driver.close()
  checkFile(to)
}

/** Asks a file that may be damaged, which the questions call `main`, beside another state of the same town, `kept`. What can't be read is undefined. */
export function compareFiles(file: string, kept: string, questions: string[]): (Row[] | undefined)[] {
  if (!existsSync(file)) return questions.map(() => undefined)
  const driver = new Driver(file)
  const read = <Result>(ask: () => Result) => {
    try {
      return ask()
    } catch {
      return undefined
    }
  }
  // Where some tables' names are lost, too, the others can still be read.
  read(() => driver.exec(`pragma writable_schema = on; attach ${quoted(kept)} as kept`))
  const answers = questions.map(sql => read(() => driver.prepare(sql).all([]) as Row[]))
  driver.close()
  return answers
}

/** Where the last ids that the town has given can't be read. */
const FAR_AHEAD = 10_000

/** No id is ever given again: a shop's id hangs on the wall beside its counter. `later` is a later state of the same town, if there is one. */
export function continueIds(file: string, later?: string) {
  const driver = new Driver(file)
  try {
    if (!later || !existsSync(later)) throw new Error('There is no later state.')
    driver.exec(`attach ${quoted(later)} as later`)
    driver.exec(`begin;
      update sqlite_sequence set seq = max(seq, coalesce((select seq from later.sqlite_sequence as gave where gave.name = sqlite_sequence.name), 0));
      insert into sqlite_sequence select * from later.sqlite_sequence where name not in (select name from main.sqlite_sequence);
      commit`)
  } catch {
    if (driver.inTransaction) driver.exec('rollback')
    // Of what had none yet the first may have come since.
    driver.exec(`insert into sqlite_sequence select name, 0 from sqlite_master where sql like '%autoincrement%' and name not in (select name from sqlite_sequence);
      update sqlite_sequence set seq = seq + ${FAR_AHEAD}`)
  } finally {
    driver.close()
  }
}

/** For one backend alone. The machine itself takes it away from a process that ends, however it ends. */
export function holdFolder(folder: string): () => void {
  try {
    mkdirSync(folder, { recursive: true })
    // Identity cards lie there: nobody else on this machine reads them.
    if (statSync(folder).uid === process.getuid?.()) chmodSync(folder, 0o700)
    const lock = new Driver(`${folder}/running.lock`)
    lock.exec('pragma journal_mode = off; begin exclusive')
    return () => lock.close()
  } catch (error) {
    const { code, message } = error as NodeJS.ErrnoException
    throw new StartupError(code === 'SQLITE_BUSY' ? `${folder} 里的城市还在运行：请先停止它，例如 systemctl stop vorlane。` : `${folder} 里什么都保存不了：${message}。`)
  }
}

/** The driver writes into a row how long it took. */
function withoutNote(row: Row | undefined) {
  delete row?._metadata
  return row
}

const quoted = (file: string) => `'${file.replaceAll('\'', '\'\'')}'`

function withPassingFile<Result>(use: (file: string) => Result): Result {
  const file = join(tmpdir(), `${randomUUID()}.db`)
  try {
    return use(file)
  } finally {
    rmSync(file, { force: true })
  }
}

function fail(why: string): never {
  throw new Error(why)
}
