/** How often something may be done in an hour, for what strangers may do or try. Forgotten when the backend stops. */
import { refuse } from './call'
import { clockOf, HOUR } from './town-time'

export class Limits {
  #uses = new Map<string, { times: number; until: number }>()

  /** Counts once more; refuses when that is too often. */
  count(what: string, most: number) {
    if (!this.allows(what, most)) refuse(`操作太频繁，请在${clockOf(this.#uses.get(what)!.until)}以后再试`)
  }

  /** Counts once more, unless that is too often. */
  allows(what: string, most: number): boolean {
    const now = Date.now()
    const known = this.#uses.get(what)
    if (known && known.until >= now) return known.times < most && Boolean(++known.times)
    for (const [key, { until }] of this.#uses) if (until < now) this.#uses.delete(key)
    this.#uses.set(what, { times: 1, until: now + HOUR })
    return true
  }
}
