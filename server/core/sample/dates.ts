/** The sample's dates stand beside today, so that the town never looks stale. */
const DAY = 24 * 60 * 60 * 1000

export const daysAgo = (days: number) => new Date(Date.now() - days * DAY).toISOString()

/** The same while people are awake: what would fall into the night was done in the evening before. */
export function daytimeAgo(days: number): string {
  const at = new Date(daysAgo(days))
  if (at.getHours() < 9) at.setHours(at.getHours() - 10)
  return at.toISOString()
}

/** When clocks last showed it, or so many days before. */
export function lastAt(clock: string, days: number): string {
  const before = Date.now() - days * DAY
  const at = new Date(before)
  const [hour, minute] = clock.split(':').map(Number)
  at.setHours(hour, minute, 0, 0)
  if (at.getTime() > before) at.setDate(at.getDate() - 1)
  return at.toISOString()
}

/** The end of that day. */
export function inDays(days: number): string {
  const end = new Date(Date.now() + days * DAY)
  end.setHours(23, 59, 59, 0)
  return end.toISOString()
}
