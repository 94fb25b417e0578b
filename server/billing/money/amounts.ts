/** Records hold fen; pages read yuan. */
import type { Fen, Yuan } from '../../../src/types/numbers'

export const inYuan = (fen: Fen): Yuan => fen / 100
export const inFen = (yuan: Yuan): Fen => Math.round(yuan * 100)
