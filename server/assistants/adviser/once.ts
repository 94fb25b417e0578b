/** What an answer has looked up is known as long as it takes to answer. So it can begin anew after others were answered, and soon is where it was. */
import type { Shop } from '../../catalog/shops/tables'
import type { Store } from '../../core/store'
import { ownTurn } from '../../core/turns'

/** So many milliseconds an answer looks things up before others are answered. */
const PIECE = 15

class Pause extends Error {}
/** When others are next; nothing is set for an answer that is given in one piece. */
let piece: { end?: number } | undefined

/** Many ask for the same while a question is answered: it is looked up once. Each answer has a shop record of its own, and forgets with it. */
export function once<Found, About extends unknown[]>(find: (store: Store, shop: Shop, ...about: About) => Found) {
  const known = new WeakMap<Shop, Map<string, Found>>()
  return (store: Store, shop: Shop, ...about: About): Found => {
    const found = known.get(shop) ?? new Map<string, Found>()
    known.set(shop, found)
    const name = JSON.stringify(about)
    if (!found.has(name)) {
      const began = performance.now()
      found.set(name, find(store, shop, ...about))
      if (piece && performance.now() > (piece.end ??= began + PIECE)) throw new Pause()
    }
    return found.get(name)!
  }
}

/** Others are answered between its pieces. */
export async function inPieces<Answer>(answer: () => Answer): Promise<Answer> {
  for (;;) {
    await ownTurn()
    try {
      piece = {}
      return answer()
    } catch (error) {
      if (!(error instanceof Pause)) throw error
    } finally {
      piece = undefined
    }
  }
}
