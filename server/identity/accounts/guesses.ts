/** How often somebody may try a password: for one account and from one address. */
import { refuse } from '../../core/call'
import { clockOf } from '../../core/town-time'

const WINDOW = 15 * 60_000
const LATELY = 30 * 24 * 3600_000

interface Tries { count: number; until: number }

declare module '../../core/call' { interface Backend { guesses: Guesses } }

export class Guesses {
  #tries = new Map<string, Tries>()
  /** Until when somebody counts as known. */
  #known = new Map<string, number>()

  constructor(private readonly mostKept = 10_000) {}

  /** Counts a try before it is checked, so that many at once don't pass together. */
  note(who: string, most: number) {
    const known = this.#tries.get(who)
    const tries = known && known.until > Date.now() ? known : { count: 0, until: Date.now() + WINDOW }
    if (tries.count >= most) refuse(`尝试次数过多，请于${clockOf(tries.until + 60_000)}后再试`)
    tries.count++
    this.#keep(this.#tries, who, tries)
  }

  /** A try that was right doesn't count. */
  takeBack(who: string) {
    const tries = this.#tries.get(who)
    if (tries) tries.count--
  }

  /** Who knows the password has mistyped it. */
  clear(who: string) {
    this.#tries.delete(who)
  }

  /** An account that was logged into from there. */
  remember(who: string) {
    this.#keep(this.#known, who, Date.now() + LATELY)
  }

  isKnown(who: string): boolean {
    return (this.#known.get(who) ?? 0) > Date.now()
  }

  /** What was used least lately makes room. */
  #keep<Value>(map: Map<string, Value>, who: string, value: Value) {
    map.delete(who)
    map.set(who, value)
    if (map.size > this.mostKept) map.delete(map.keys().next().value!)
  }
}
