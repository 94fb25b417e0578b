import { id, table, text, time } from '../store/columns'

/** One row in a town that began with the sample's people, none in any other. */
export const sampleTown = table('sampleTown', {
  id: id(), at: time(),
  /** Its clock is that of the machine on which it began; older ones have China's. */
  zone: text(),
})
