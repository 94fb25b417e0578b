import { members } from '../../identity/accounts/tables'
import type { Store } from '../store'
import { sampleTown } from './tables'

export default {
  'a town knows whether it began with the sample': (store: Store) => {
    // In a town without it, whoever logged in "as the sample's resident" became sample-1: the others never came.
    if (store.has(members, { id: 2, openid: 'sample-2' })) store.add(sampleTown, {})
  },
}
