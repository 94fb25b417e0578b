/** What the adviser can do. By which questions they know an ability stands in `hearing/questions/merchants`, under the same name. */
import { and, type Column, gte, lt } from 'drizzle-orm'
import type { Fen } from '../../../src/types/numbers'
import { inYuan } from '../../billing/money/amounts'
import type { Shop } from '../../catalog/shops/tables'
import { dayAfter, startOf } from '../../core/town-time'
import { beginsWithCards } from '../../loyalty/cards/trades'
import type { Days } from '../../tools/hearing/period'
import { rowFor } from '../../tools/hearing/rows'
import type { Asked, Question } from './question'

export interface Ability<Given = Question> {
  answer: (asked: Given) => string
  /** What its records can't be narrowed by: any time, since they tell how things stand now, or hours, since they only know days. It is said then. */
  never?: 'time' | 'hours'
  /** Its fixed answers. */
  rows?: Row[]
  /** What somebody says who wants the same otherwise: "再短一点". */
  again?: RegExp
}

export type Abilities = Record<string, Ability>
/** They answer from the shop's records, by what was read in the question and by nothing else. */
export type Records = Record<string, Ability<Asked>>

export const money = (fen: number) => `${inYuan(fen as Fen)}元`

/** Only where something is known is there a sentence. */
export const sentences = (...parts: (string | false | undefined | 0)[]) => parts.filter(Boolean).join('')

/** The rows whose time lies on these days. */
export const during = (time: Column, { from, to }: Pick<Days, 'from' | 'to'>) => and(gte(time, startOf(from)), lt(time, startOf(dayAfter(to, 1))))!

type Telling = string | ((asked: Question) => string)
/** A fixed answer with the words that call for it, and a question that must get it. */
export type Row = [said: RegExp, example: string, telling: Telling]

/** An answer that is always the same, or the first of several whose words the question has. */
export const says = (usual: Telling, rather: Row[] = []): Ability => ({
  rows: rather,
  answer(asked) {
    const telling = rowFor(rather, asked.words)?.[2] ?? usual
    return typeof telling === 'string' ? telling : telling(asked)
  },
})

/** Where the products of a shop stand in its center: by what it sells. */
const shelves: Partial<Record<Shop['type'], string>> = { 2: '服务管理', 3: '经营概览' }
/** A center that begins with cards has no tile for these: one gets there otherwise. */
const detours: [usual: string, way: string][] = [
  ['在商户中心点“优惠券”那一格', '打开“生意Marrowind”，点“核销”那个数，再点“查看优惠券列表”'],
  ['在商户中心点“今日预定”', '用员工账号登录，点“订单核销”'], ['商户中心的“今日预定”', '员工账号的“订单核销”'], ['“今日预定”', '员工账号的“订单核销”'],
  ['点商户中心的“今日收款”', '在商户中心点“收款播报”，再点“最近收款”旁边的“查看全部”'], ['“今日收款”', '“收款播报”的“查看全部”'],
]

/** The way as this shop's center has it. */
export const wayIn = (shop: Shop, text: string) => (beginsWithCards(shop) ? detours : []).reduce((told, [usual, way]) => told.replaceAll(usual, way), text.replaceAll('商品管理', shelves[shop.type] ?? '商品管理'))

const ORDER = /^(?:你|请)?(?:能|可以|能不能|可不可以)?(?:直接)?(?:帮我|替我|给我|把)(?!.{0,2}[看查算想])/
const MAY = /能不能|可不可以|行不行|能[^，。]{1,20}[吗么不没]$|可以[^，。]{1,20}[吗么不]$|可以[吗么不]|有没有(?:办法|法子|功能)/
/** "能发红包吗" asks for nothing but the way. */
const PLAIN = 8
const UNSURE = '能不能正好这样，我说不准。App里是这么做的：'
/** How the way to a page begins. */
const WAY = /^(?:在|打开|点|回到)/

/**
 * The way to a page, or to the one that fits what they said better. They open none themselves, and say so to whoever tells them to.
 * "能不能" gets its yes only from a way that was written for just this: of the usual one nobody knows whether it is, and that is said.
 */
export const leads = (usual: string, rather: Row[] = []): Ability => ({
  rows: rather,
  answer(asked) {
    const { words, shop } = asked
    const telling = rowFor(rather, words)?.[2]
    const own = typeof telling === 'function' ? telling(asked) : telling
    const text = own ?? usual
    const opening = !WAY.test(text) ? '' : ORDER.test(words) ? '这个要你自己来点：' : !MAY.test(words) ? '' : own ? '可以，' : words.length > PLAIN ? UNSURE : ''
    return `${opening}${wayIn(shop, text)}`
  },
})
