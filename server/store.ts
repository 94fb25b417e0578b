/** The town's records in memory, kept in one JSON file. */
import { Low, Memory } from 'lowdb'
import { JSONFile } from 'lowdb/node'
import { mkdirSync } from 'node:fs'
import { dirname } from 'node:path'
import type { Town } from './town'

type ListName = keyof Town
type Row<Name extends ListName> = Town[Name][number]

const SAVE_AFTER = 300

export class Store {
  #timer?: NodeJS.Timeout
  #saving: Promise<void> = Promise.resolve()

  private constructor(private readonly file: Low<Town>) {}

  /** Opens the town in `path`, or a new one from the sample; without a path it lives as long as the process. */
  static async open(sample: () => Town, path?: string): Promise<Store> {
    if (path) mkdirSync(dirname(path), { recursive: true })
    const file = new Low<Town>(path ? new JSONFile(path) : new Memory(), null as never)
    await file.read().catch(cause => { throw new Error(`The town in ${path} can't be read.`, { cause }) })
    // A town from an earlier version lacks the lists that came later.
    file.data = { ...sample(), ...file.data }
    return new Store(file)
  }

  get town(): Town { return this.file.data }

  add<Name extends ListName>(list: Name, row: Omit<Row<Name>, 'id'>): Row<Name> {
    const rows = this.town[list] as Row<Name>[]
    const id = rows.reduce((highest, { id }) => Math.max(highest, id), 0) + 1
    const added = { ...row, id } as Row<Name>
    rows.push(added)
    return added
  }

  find<Name extends ListName>(list: Name, id: number | undefined): Row<Name> | undefined {
    return (this.town[list] as Row<Name>[]).find(row => row.id === id)
  }

  remove<Name extends ListName>(list: Name, gone: (row: Row<Name>) => boolean) {
    const rows = this.town[list] as Row<Name>[]
    rows.splice(0, rows.length, ...rows.filter(row => !gone(row)))
  }

  /** Writes the town soon; changes in between are written together. */
  save() {
    this.#timer ??= setTimeout(() => void this.saveNow(), SAVE_AFTER)
  }

  async saveNow() {
    clearTimeout(this.#timer)
    this.#timer = undefined
    this.#saving = this.#saving.then(() => this.file.write()).catch(error => console.error('The town could not be saved:', error))
    await this.#saving
  }
}
