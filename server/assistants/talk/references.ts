/** Spells out what points back: 他, 它, 那家, 那天, 第二家, 火锅那家. */
import { NUMBER, numberOf } from '../../tools/hearing/numbers'
import type { Ears, Turn } from './turn'

export const PERSON = /(?<!其)[他她](?!们|家|俩)|[这那]个(?:人|客人|顾客|会员)(?!的|[都每])/
const PAIR = /[他她](?:们?俩|们两个?人?)/
const THING = /它(?!们)|那[款样](?!的)/
const SHOP = /[他她它]们家?|[他她它](?:家|屋里)|[这那]家店?|[这那]店|那里(?!面)|^店里(?=有|能|可)|(?<=在)那(?=[^个里边种天家])/
const COUPON = /[这那]张?券/
/** "火锅那家", "会员价那个" */
const SUCH = /(?:^那)?([\p{Script=Han}]{1,4}?)的?那[家个](?!人|时|点|月)/u
const NTH = new RegExp(`第(${NUMBER})[名个家条款位张样种](?:人|店)?`)
const DAY = /(?<![\d日号])那一?天(?!.*我)|当天/
const KIN = /老[婆公伴]|爱人|[爸妈]|爷爷|奶奶|儿子|女儿|孩子|[细小]?[伢娃]|媳妇|对象/

/** "谁是我最大的客户，他电话多少": what follows points to whom that asks for, and to nobody who was told before. */
const ASKS_WHOM = /^.*?(?:谁|哪)[^，,。？?\s]*(?=[，,。？?\s])/

/** "他有卡吗" after "消费最多的是谁" is "老徐有卡吗". */
export function spelledOut(said: string, turns: Turn[], { names, told: toldBy }: Pick<Ears, 'names' | 'told'>): string {
  const [text] = ASKS_WHOM.exec(said) ?? [said]
  const told = turns.map(({ answer }) => toldBy(answer))
  // What the last answer told of comes before what they asked, and that before older answers.
  const asked = turns.map(({ question }) => question).toReversed()
  // Of a list of what they have none is meant before the one that they named.
  const isList = turns.at(-1)?.isOwn && told.at(-1)!.length > 1
  const spoken = [...isList ? [] : told.at(-1) ?? [], ...asked, ...told.toReversed().flat()]
  // 奶茶红包 is no 奶茶.
  const last = (...kinds: string[]) => spoken.flatMap(one => names(one).filter(({ kind }) => kinds.includes(kind)).sort((a, b) => b.called.length - a.called.length).at(0)?.called ?? []).at(0)
  // "我老婆头痛", "她还要去医院吗" speaks of nobody who was told.
  const isOfKin = KIN.test(`${turns.at(-1)?.question ?? ''}${text}`)
  // Of a shop and a neighbour who does it, too, the shop was told before all.
  const isOfShop = names(told.at(-1)?.at(0) ?? '').some(({ kind }) => kind === 'shop')
  const [, how] = SUCH.exec(text) ?? []
  const list = turns.map(({ cards }, at) => cards?.length ? cards.map(({ called }) => called) : told[at]).findLast(({ length }) => length > 1)
  // "我说的是热干面那家": its end names it.
  const ends = Array.from(how ?? '', (_, at) => how.slice(at)).filter((end, at) => !at || end.length > 1)
  const such = ends.flatMap(end => told.toReversed().flatMap(list => list.find(name => name.includes(end)) ?? [])).at(0)
  // "淦河岸那家", "安家茶那个" say which.
  const isNamed = names(text).some(({ kind, called, at }) => kind === 'shop' && /^的?那[家个]/.test(text.slice(at + called.length)))
  // "他们俩谁花得多"
  const peopleIn = (...texts: string[]) => [...new Set(texts.flatMap(names).flatMap(({ kind, called }) => kind === 'person' ? called : []))]
  const both = [peopleIn(turns.at(-1)?.answer ?? ''), peopleIn(...turns.slice(-2).map(({ question }) => question))].find(({ length }) => length === 2)
  const spelled: [points: RegExp, find: () => string | undefined][] = [
    [NTH, () => list?.at(numberOf(NTH.exec(text)![1]) - 1)], [SUCH, () => isNamed || such && text.includes(such) ? undefined : such], [SHOP, () => isNamed ? '' : last('shop')], [PAIR, () => both?.join('和')], [PERSON, () => isOfKin || isOfShop ? undefined : last('person')], [THING, () => last('thing', 'coupon', 'shop')], [COUPON, () => last('coupon')],
    [DAY, () => /\d+月\d+日/.exec(turns.at(-1)?.answer ?? '')?.[0]],
  ]
  // "王姐电话多少" after 晒太阳的王姐 means her, whoever else is called so.
  const people = (told.at(-1) ?? []).flatMap(one => names(one).filter(({ kind }) => kind === 'person').map(({ called }) => called))
  const wholeNames = names(text).filter(({ kind }) => kind === 'person').flatMap(({ called }) => {
    const like = new Set(people.filter(name => name.replace(/（.*/, '').endsWith(called)))
    return like.size === 1 ? [[called, [...like][0]] as const] : []
  })
  const named = wholeNames.reduce((rest, [called, whole]) => rest.includes(whole) ? rest : rest.replace(called, whole), text)
  return spelled.reduce((rest, [points, find]) => points.test(text) ? rest.replace(points, find() ?? '$&') : rest, named) + said.slice(text.length)
}
