/** The parts of a question that another of the same kind can replace: "那上个月呢", "阿澄呢". */
import { TAKEN } from '../../tools/hearing/period'
import { read } from '../../tools/hearing/said'
import { isNoun, wordsIn } from '../../tools/hearing/words'

export interface Part { kind: string; called: string; at: number; /** 农家菜籽油, where they say 油. */ whole?: string }

/** The names of theirs that a text holds: people, goods, coupons. */
export type Names = (text: string) => Part[]

const TIMES = new RegExp(`${TAKEN}+(?:到${TAKEN}+)?`, 'g')
export function partsIn(text: string, names: Names): Part[] {
  const own = names(text)
  const { about } = read(text, undefined, own.map(({ called }) => called))
  const times = Array.from(about.matchAll(TIMES), ({ 0: { length }, index }): Part => {
    const called = text.slice(index, index + length)
    return { kind: read(called).days.length ? 'time' : 'hour', called, at: index }
  })
  return [...own, ...times].sort((a, b) => a.at - b.at)
}

/** "花了多少" speaks of no flowers. */
export const SPENDS = /花(?=[在了掉钱多得过])/g

export const isTime = ({ kind }: Part) => kind === 'time' || kind === 'hour'

const FILLERS = /[那呢咧的吗吧啊呀嘛哦个款张条家位种边 ，,。?？]|怎么样|如何|一共|总共/g
/** "有没有30个装的" asks for another size, "有没有不辣的" for something else. */
const HAS = /有没有?|有(?=吗?$)/

/** Whether nothing is said beside these parts, but for what the last question asked, too: "30枚那种多少钱". */
export function isOnly(text: string, parts: Part[], last: string): boolean {
  const rest = parts.reduce((left, { called }) => left.replace(called, ''), text).replace(FILLERS, '')
  const isOfThing = parts.some(({ kind }) => kind === 'thing')
  return parts.length > 0 && Array.from(isOfThing ? rest : rest.replace(HAS, '')).every(sign => last.includes(sign))
}

/** The question with these in place of its own; what it has no like of comes first. */
export function replaced(question: string, parts: Part[], names: Names): string {
  return parts.reduceRight((whole, { kind, called }) => {
    const own = partsIn(whole, names).find(part => part.kind === kind)
    return own ? `${whole.slice(0, own.at)}${called}${whole.slice(own.at + own.called.length)}` : `${called}${whole}`
  }, question)
}

/** What a question is about, as they call it. */
export const thingsIn = (question: string) => wordsIn(read(question).about.replaceAll(TAKEN, ' ')).filter(isNoun).join('')
