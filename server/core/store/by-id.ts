/** A list that is kept, by the ids of its rows. */
const known = new WeakMap<object, Map<unknown, unknown>>()

/** Made once for each list: a city has too many rows to look through them for each of many ids. */
export function byId<Row extends { id: unknown }>(rows: readonly Row[]): ReadonlyMap<Row['id'], Row> {
  const made = known.get(rows) ?? new Map(rows.map(row => [row.id, row]))
  known.set(rows, made)
  return made as Map<Row['id'], Row>
}
