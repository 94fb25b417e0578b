/** Spells out what points back: 他, 它, 那家, 那天, 第二名, 最后那张, 近的那家. */
import { NUMBER, numberOf } from '../../tools/hearing/numbers'
import { partsIn } from './parts'
import type { Ears, Turn } from './turn'

const WHICH = new RegExp(`(?:卖)?(?:第(${NUMBER})|(最后)一?|(?:排)?(最前)面?)(?:[名个家条款位张样种]|那[个家条款位张样种])(?:人|店)?(?!月|星期|小时)`)
export const PERSON = /(?<!其)[他她](?!们|家)|[这那]个人(?!的|[都每])/
/** "给他们发张券" after "一个月没来的会员有几个" */
const THEY = /[他她]们(?!家)/
const WHOSE = /[^，,]{2,}?的(?:会员|老?客人?|顾客|人)/
const THING = /它(?!们)|那[款样](?!的)/
const SHOP = /[他她它]们家?|[他她它](?:家|屋里)|[这那]家店?|[这那]店|那里(?!面)|(?<=在)那(?=[^个里边种天家])/
/** "近的那家", "火锅那个" */
const SUCH = /([\p{Script=Han}]{1,4}?)的?那[家个](?!人|时|点|月)/u
/** "找个别的保洁" wants none of those of whom was told; "别的，便宜点的" is compared with them. */
const ANOTHER = /(?:有没有)?别的(?=\p{Script=Han}{2})(?!.*便宜)/u
const DAY = /那一?天|当天/
const HOUR = /(?:那|这)个?(?:时[间段候]+|钟?点)/

const KIN = /老[婆公伴]|爱人|[爸妈]|爷爷|奶奶|儿子|女儿|孩子|[细小]?[伢娃]|媳妇|对象/

/** "他有卡吗" after "消费最多的是谁" is "老徐有卡吗". */
export function spelledOut(text: string, turns: Turn[], { names, told: toldBy, which }: Ears): string {
  const told = turns.map(({ answer }) => toldBy(answer))
  const answer = turns.at(-1)?.answer ?? ''
  const ofKind = (kind: string, one: string) => names(one).find(part => part.kind === kind)?.called
  // What the last answer told of comes before what they asked, and that before older answers.
  const spoken = [...told.at(-1) ?? [], ...turns.map(({ asked }) => asked).toReversed(), ...told.toReversed().flat()]
  const last = (kind: string) => spoken.flatMap(one => ofKind(kind, one) ?? []).at(0)
  // "我老婆头痛", "她还要去医院吗" speaks of nobody who was told.
  const isOfKin = KIN.test(`${turns.at(-1)?.asked ?? ''}${text}`)
  const time = (said: RegExp) => partsIn(answer, names).find(({ kind, called }) => /time|hour/.test(kind) && said.test(called))?.called

  const [whole = '', place] = WHICH.exec(text) ?? []
  const list = told.findLast(({ length }) => length > 1)
  const end = whole.includes('最后') ? -1 : 0
  // "第二名呢" asks for whoever is second.
  const item = whole && !/^那?.{0,4}呢$/.test(text.replace(whole, '')) ? list?.at(place ? numberOf(place) - 1 : end) : undefined
  // "第一个人" is whoever stands first, not what they ordered.
  const one = item && /人$|位$/.test(whole) ? ofKind('person', item) : item
  const [, how] = SUCH.exec(text) ?? []
  const such = how && list ? which?.(list, how) ?? list.find(name => name.includes(how)) : undefined
  const shops = ANOTHER.test(text) ? (told.at(-1) ?? []).flatMap(one => ofKind('shop', one) ?? []) : []
  // "火锅那家" is another than the one of which was told.
  const isOther = names(text).some(({ kind, called, at }) => kind === 'thing' && /^的?[这那]家/.test(text.slice(at + called.length)))
  const ofThose = (said: RegExp, kind: string): [RegExp, string?] => [said, said.test(text) ? last(kind) : undefined]
  const spelled: [said: RegExp, is?: string][] = [
    [WHICH, one], [SUCH, such], [ANOTHER, shops.length === 1 ? `除了${shops[0]}${ANOTHER.exec(text)?.[0]}` : undefined],
    ...isOther ? [] : [ofThose(SHOP, 'shop')], [THEY, WHOSE.exec(turns.at(-1)?.asked ?? '')?.[0]], ...isOfKin ? [] : [ofThose(PERSON, 'person')], ofThose(THING, 'thing'), [DAY, time(/\d[日号]/)], [HOUR, time(/\d[点时]/)],
  ]
  return spelled.reduce((rest, [said, is]) => is ? rest.replace(said, is) : rest, text)
}
