const isRecord = (value: unknown): value is Record<string, unknown> => typeof value === 'object' && value !== null && !Array.isArray(value)

/** The record as it is now, with all that was edited since `before` was loaded: field by field, so that nobody's change is lost. */
export function withEdits<Value>(fresh: Value, edited: Value, before: Value): Value {
  if (JSON.stringify(edited) === JSON.stringify(before)) return fresh
  if (!isRecord(fresh) || !isRecord(edited) || !isRecord(before)) return edited
  const names = Object.keys({ ...fresh, ...edited })
  return Object.fromEntries(names.map(name => [name, withEdits(fresh[name], edited[name], before[name])])) as Value
}

export const copyOf = <Value>(record: Value) => JSON.parse(JSON.stringify(record)) as Value
