import { id, table, time } from '../store/columns'

/** One row in a town that began with the sample's people, none in any other. */
export const sampleTown = table('sampleTown', { id: id(), at: time() })
