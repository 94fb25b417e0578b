/** Makes whole what is half said: "那家", "第二家", "那洗衣机呢", and the name of a shop for which the assistant asked. */
import { isOnly, partsIn, replaced } from './parts'
import { withoutAsides } from './readings'
import { spelledOut } from './references'
import type { Ears, Turn } from './turn'

const ASKS_NAME = /说出店名|告诉我店名/
const ANOTHER = /[呢咧]$/
const WHICH = /^(?:[这那]?两家)?哪[家个](?:离我)?[更比较]*(?:[近远好贵]|便宜|划算|评分|环境)/

export function wholeOf(said: string, turns: Turn[], ears: Pick<Ears, 'names' | 'told' | 'such'>): string {
  const { text: core, isCorrected } = withoutAsides(said)
  const text = spelledOut(core, turns, ears)
  const last = turns.at(-1)
  if (!last) return text
  const parts = partsIn(text, ears.names)
  if (ASKS_NAME.test(last.answer) && parts.some(({ kind }) => kind === 'shop')) return `${text}，${last.question}`
  // "哪家近些" is asked of the two that were told.
  const told = WHICH.test(text) ? new Set(turns.slice(-2).flatMap(({ answer }) => ears.names(answer).filter(({ kind }) => kind === 'shop').map(({ called }) => called))) : undefined
  if (told?.size === 2) return `${[...told].join('和')}${text}`
  // "那夜潮呢" asks the last question of another, and so does "不是这种，是高压锅".
  const isOther = isCorrected || ANOTHER.test(text)
  // "那第二家呢" asks how that one is: who looked for any shop named none that it could replace.
  const isOfList = new Set(last.cards?.map(({ shopId }) => shopId)).size > 1 && !partsIn(last.question, ears.names).some(({ kind }) => kind === 'shop')
  if (isOther && isOfList && parts.length === 1 && parts[0].kind === 'shop' && isOnly(text, parts, '')) return parts[0].called
  return isOther && isOnly(text, parts, '') ? replaced(wholeOf(last.question, turns.slice(0, -1), ears), parts, ears.names) : text
}
