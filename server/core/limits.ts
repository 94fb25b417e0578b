/** How often something may be done in an hour, or how much of it in another time. Forgotten when the backend stops. */
import { refuse } from './call'
import { clockOf, HOUR } from './town-time'

export class Limits {
  #uses = new Map<string, { times: number; until: number }>()

  /** Counts once more; refuses when that is too often. */
  count(what: string, most: number, within = HOUR) {
    if (!this.allows(what, most, 1, within)) refuse(`操作太频繁，请在${clockOf(this.#uses.get(what)!.until)}以后再试`)
  }

  /** Once less: it turned out to be right. */
  takeBack(what: string) {
    const known = this.#uses.get(what)
    if (known) known.times--
  }

  /** Counts once more, unless that is too often. */
  allows(what: string, most: number, times = 1, within = HOUR): boolean {
    const now = Date.now()
    const known = this.#uses.get(what)
    if (known && known.until >= now) return known.times + times <= most && Boolean(known.times += times)
    for (const [key, { until }] of this.#uses) if (until < now) this.#uses.delete(key)
    this.#uses.set(what, { times, until: now + within })
    return true
  }
}
