/** The database: the only module that knows its driver and where it lies. */
import Driver from 'libsql'
import { randomUUID } from 'node:crypto'
import { mkdirSync, readFileSync, renameSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { dirname, join } from 'node:path'

type Value = string | number | bigint | boolean | null | Uint8Array
type Rows = Record<string, unknown>[]

interface DriverStatement {
  run: (values: unknown[]) => { changes: number; lastInsertRowid: number | bigint }
  all: (values: unknown[]) => Rows
  raw: (on: boolean) => DriverStatement
}

const MOST_STATEMENTS = 500

/** The driver ends the whole process at a boolean. */
const bound = (values: Value[]) => values.map(value => typeof value === 'boolean' ? Number(value) : value)

export class Database {
  #driver: { prepare: (sql: string) => DriverStatement; exec: (sql: string) => unknown; close: () => void } | undefined
  /** Compiled statements, the least used first. */
  #statements = new Map<string, DriverStatement>()
  #isBusy = false

  /** Without a file it lives as long as the process. It begins with the copy of another one, where that is given. */
  constructor(file?: string, copy?: Buffer) {
    if (file) {
      mkdirSync(dirname(file), { recursive: true })
      if (copy) {
        writeFileSync(`${file}.new`, copy)
        renameSync(`${file}.new`, file)
      }
      this.#driver = new Driver(file) as never
      // What is confirmed outlives the machine, not only the process.
      this.exec('pragma journal_mode = wal; pragma synchronous = full')
    } else {
      this.#driver = new Driver(':memory:') as never
      if (copy) this.#takeOver(copy)
    }
  }

  /** Everything that it holds now. */
  copy(): Buffer {
    return withPassingFile(file => {
      this.exec(`vacuum into '${file}'`)
      return readFileSync(file)
    })
  }

  #takeOver(copy: Buffer) {
    withPassingFile(file => {
      writeFileSync(file, copy)
      this.exec(`attach '${file}' as copy`)
      const made = this.prepare('select name, type, sql from copy.sqlite_master where sql is not null and name not like \'sqlite_%\'').all()
      const tables = made.filter(({ type }) => type === 'table')
      this.exec('begin')
      for (const { name, sql } of tables) this.exec(`${sql}; insert into main."${name}" select * from copy."${name}"`)
      for (const { type, sql } of made) if (type === 'index') this.exec(String(sql))
      this.exec('delete from main.sqlite_sequence; insert into main.sqlite_sequence select * from copy.sqlite_sequence; commit; detach copy')
    })
  }

  /** The form in which Drizzle asks for its statements. */
  prepare(sql: string) {
    return {
      run: (...values: Value[]) => this.#compile(sql).run(bound(values)),
      all: (...values: Value[]) => this.#compile(sql).all(bound(values)),
      get: (...values: Value[]) => this.#compile(sql).all(bound(values))[0],
      raw: () => ({
        all: (...values: Value[]) => this.#compile(sql, true).all(bound(values)),
        get: (...values: Value[]) => this.#compile(sql, true).all(bound(values))[0],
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
    try {
      const result = work()
      if (result instanceof Promise) throw new Error('What changes the town can’t wait: it would end outside of its transaction.')
      this.exec('commit')
      return result
    } catch (error) {
      this.exec('rollback')
      throw error
    } finally {
      this.#isBusy = false
    }
  }

  get isBusy() { return this.#isBusy }

  close() {
    this.#statements.clear()
    this.#driver?.close()
    this.#driver = undefined
  }

  /** The driver ends the whole process when a closed database is asked. */
  get #open() {
    return this.#driver ?? fail('The database is closed.')
  }

  /** In the raw form rows come as lists of values. */
  #prepare(sql: string, raw: boolean): DriverStatement {
    const statement = this.#open.prepare(sql)
    return raw ? statement.raw(true) : statement
  }

  #compile(sql: string, raw = false): DriverStatement {
    const key = raw ? `raw ${sql}` : sql
    const statement = this.#statements.get(key) ?? this.#prepare(sql, raw)
    this.#statements.delete(key)
    this.#statements.set(key, statement)
    if (this.#statements.size > MOST_STATEMENTS) this.#statements.delete(this.#statements.keys().next().value!)
    return statement
  }
}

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
