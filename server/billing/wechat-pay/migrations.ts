import { isSampleTown } from '../../core/sample'
import type { Store } from '../../core/store'
import { awaitNumbers } from '../../onboarding/applications/decide'

export default {
  'real shops are paid under numbers of their own': (store: Store) => { if (!isSampleTown(store)) awaitNumbers(store) },
}
