/** A list that is kept, by the ids of its rows. */
const known = new WeakMap<object, Map<unknown, unknown>>()

/** Made once for each list: a city has too many rows to look through them for each of many ids. */
export function byId<Row extends { id: unknown }>(rows: readonly Row[]): ReadonlyMap<Row['id'], Row> {
  const made = known.get(rows) ?? new Map(rows.map(row => [row.id, row]))
  known.set(rows, made)
  return made as Map<Row['id'], Row>
}

/** Where the row with this id stands among rows in the order of their ids, or -1: to look at each takes long in a city. */
export function placeOf(rows: readonly { id: number }[], id: number): number {
  let [from, to] = [0, rows.length]
  while (from < to) {
    const middle = (from + to) >> 1
    if (rows[middle].id < id) from = middle + 1
    else to = middle
  }
  return rows.at(from)?.id === id ? from : -1
}
