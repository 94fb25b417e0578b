import type { Store } from '../store'
import { sampleTown } from './tables'

export default function fill(store: Store) {
  store.add(sampleTown, { zone: process.env.TZ })
}
