/** Records hold fen; pages read yuan. */
import { shortYuan } from '../../../src/shared/format'
import type { Fen, Yuan } from '../../../src/types/numbers'
import { refuse } from '../../core/call'

export const inYuan = (fen: Fen): Yuan => fen / 100
/** In a sentence: "12", "12.50". */
export const yuanWords = (fen: Fen) => shortYuan(inYuan(fen))
export const inFen = (yuan: Yuan): Fen => Math.round(yuan * 100)

/** A sum in yuan, as the operator gives it to a command. */
export const sumNamed = (yuan = ''): Fen => /^\d{1,9}(\.\d{1,2})?$/.test(yuan) && inFen(Number(yuan)) || refuse(`${yuan ? `“${yuan}”不是金额。` : '多少钱？'}请只写数字，例如 50 或 50.5。`)
