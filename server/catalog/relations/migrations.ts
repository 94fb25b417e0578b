import type { Store } from '../../core/store'
import { keepFirst } from '.'

export default {
  /** A guest's came on top of those of the resident that they became. */
  'one follow and one like a person': (store: Store) => keepFirst(store),
}
