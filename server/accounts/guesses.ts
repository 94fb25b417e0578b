/** How often somebody may try a password: for one account and from one address. */
import { refuse } from '../call'
import { clockOf } from '../town-time'

const WINDOW = 15 * 60_000
const MOST_KNOWN = 10_000

interface Tries { count: number; until: number }

export class Guesses {
  #tries = new Map<string, Tries>()

  /** Counts a try before it is checked, so that many at once don't pass together. */
  note(who: string, most: number) {
    const known = this.#tries.get(who)
    const tries = known && known.until > Date.now() ? known : { count: 0, until: Date.now() + WINDOW }
    if (tries.count >= most) refuse(`尝试次数过多，请于${clockOf(tries.until + 60_000)}后再试`)
    tries.count++
    this.#tries.delete(who)
    this.#tries.set(who, tries)
    if (this.#tries.size > MOST_KNOWN) this.#tries.delete(this.#tries.keys().next().value!)
  }

  /** A try that was right doesn't count. */
  takeBack(who: string) {
    const tries = this.#tries.get(who)
    if (tries) tries.count--
  }
}
