/** Spells out what points back: 他, 它, 那天, 第二个, 美团那个. */
import { NUMBER, numberOf } from '../../tools/hearing/numbers'
import type { Names } from './parts'
import { toldIn } from './told'
import type { Turn } from './turn'

export const PERSON = /(?<!其)[他她](?!们|家|俩)|[这那]个(?:人|客人|顾客|会员)(?!的|[都每])/
const PAIR = /[他她](?:们?俩|们两个?人?)/
const THING = /它(?!们)|那[款样](?!的)/
const COUPON = /[这那]张?券/
/** "会员价那个" */
const SUCH = /(?:^那)?([\p{Script=Han}]{1,4}?)的?那个(?!人|时|点|月)/u
const NTH = new RegExp(`第(${NUMBER})[名个条款位张样种]人?`)
const DAY = /(?<![\d日号])那一?天(?!.*我)|当天/

/** "谁是我最大的客户，他电话多少": what follows points to whom that asks for, and to nobody who was told before. */
const ASKS_WHOM = /^.*?(?:谁|哪)[^，,。？?\s]*(?=[，,。？?\s])/

/** "他有卡吗" after "消费最多的是谁" is "老徐有卡吗". */
export function spelledOut(said: string, turns: Turn[], names: Names): string {
  const [text] = ASKS_WHOM.exec(said) ?? [said]
  const told = turns.map(({ answer }) => toldIn(answer))
  const last = turns.at(-1)
  // What the last answer told of comes before what they asked, and that before older answers.
  const spoken = [...told.at(-1) ?? [], ...turns.map(({ question }) => question).toReversed(), ...told.toReversed().flat()]
  // 奶茶红包 is no 奶茶.
  const named = (...kinds: string[]) => spoken.flatMap(one => names(one).filter(({ kind }) => kinds.includes(kind)).sort((a, b) => b.called.length - a.called.length).at(0)?.called ?? []).at(0)
  const such = (how: string) => told.toReversed().flatMap(list => list.find(name => name.includes(how)) ?? []).at(0)
  // "他们俩谁花得多"
  const peopleIn = (...texts: string[]) => [...new Set(texts.flatMap(names).flatMap(({ kind, called }) => kind === 'person' ? called : []))]
  const both = () => [peopleIn(last?.answer ?? ''), peopleIn(...turns.slice(-2).map(({ question }) => question))].find(({ length }) => length === 2)
  const spelled: [points: RegExp, find: (said: string) => string | undefined][] = [
    [NTH, number => told.findLast(({ length }) => length > 1)?.at(numberOf(number) - 1)], [SUCH, such], [PAIR, () => both()?.join('和')],
    [PERSON, () => named('person')], [THING, () => named('thing', 'coupon')], [COUPON, () => named('coupon')], [DAY, () => /\d+月\d+日/.exec(last?.answer ?? '')?.[0]],
  ]
  // "王姐电话多少" after 晒太阳的王姐 means her, whoever else is called so.
  const lately = peopleIn(...told.at(-1) ?? [])
  const whole = peopleIn(text).reduce((rest, called) => {
    const like = lately.filter(name => name.replace(/（.*/, '').endsWith(called))
    return like.length === 1 && !rest.includes(like[0]) ? rest.replace(called, like[0]) : rest
  }, text)
  return spelled.reduce((rest, [points, find]) => rest.replace(points, (it, how: string) => find(how) ?? it), whole) + said.slice(text.length)
}
