/** Tables of choices, asked by a name that came from outside: "constructor" and its kin stand in every object, and are no choice. */

export const isChoice = <Table extends object>(table: Table, name: PropertyKey): name is keyof Table => Object.hasOwn(table, name)

export const choiceOf = <Table extends object>(table: Table, name: PropertyKey): Table[keyof Table] | undefined =>
  isChoice(table, name) ? table[name] : undefined
