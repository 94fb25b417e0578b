/** Remembers what was found about something, by a name, as long as that itself stands: a list, a town, whoever asks. */
export function keptWith<Found>() {
  const known = new WeakMap<object, Map<string, Found>>()
  return (about: object, name: string, find: () => Found): Found => {
    const found = known.get(about) ?? new Map<string, Found>()
    known.set(about, found)
    if (!found.has(name)) found.set(name, find())
    return found.get(name)!
  }
}
