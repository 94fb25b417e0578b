/** What names only a part takes the place of its like in what was asked before: "那上个月呢", "阿澄呢", "不是今天，是这个月". */
import { isOnly, type Names, type Part, partsIn, replaced } from './parts'
import { allOf, ASKS, type Half, type Whole } from './questions'

/** "阿芳呢" after 小满, whom nobody knows either. */
const OTHER = /^(?!.*[我你要都也还有会能])([\p{Script=Han}]{1,4}[^的])呢$/u

const isTime = ({ kind }: Part) => kind === 'time' || kind === 'hour'
/** Whether a question has a part of the same kind as one of these. */
export const hasLike = (question: string, parts: Part[], names: Names) => partsIn(question, names).some(({ kind }) => parts.some(part => part.kind === kind))

function partsSaid({ text, last, ears: { names } }: Half): Part[] {
  const known = partsIn(text, names)
  const spoken = partsIn(allOf(last), names).find(part => !isTime(part))
  const unknown = known.length || !spoken ? undefined : OTHER.exec(text)?.[1]
  return unknown ? [{ kind: spoken!.kind, called: unknown, at: 0 }] : known
}

export function replacing(half: Half): Whole | undefined {
  const { text, last, ears: { names }, refused = '', isMeant } = half
  const parts = partsSaid(half)
  // "说错了，是烧烤" corrects a wish, too: "想吃火锅".
  const asked = ASKS.exec(last.text)?.[0] ?? (isMeant ? '' : undefined)
  if (asked === undefined || !isOnly(text, parts, asked)) return undefined
  const before = last.text.replace(refused, '')
  const clauses = last.earlier?.split('，') ?? []
  const [times, things] = [parts.filter(isTime), parts.filter(part => !isTime(part))]
  // "不是风扇，是空调" corrects what was asked of it; "有没有" looks for it anew.
  const clause = isMeant && !before.includes('有没有') || hasLike(before, things, names) ? undefined : clauses.findLast(one => hasLike(one, things, names))
  const others = (some: Part[]) => clauses.map(one => hasLike(one, some, names) ? replaced(one, some, names) : one).join('，') || undefined
  // "昨天办了几张卡，谁办的，那上周呢": another time is that of all that was asked since.
  if (!clause) return { isMade: true, text: replaced(before, parts, names), earlier: others(times) }
  // "小满来了几次，花了多少，阿芳呢" asks the last of somebody else, "鸡蛋卖得怎么样，比上个月多吗，那新米呢" the first.
  return things.some(({ kind }) => kind === 'person') ? { isMade: true, text: before, earlier: others(things) } : { isMade: true, text: replaced(clause, parts, names) }
}
