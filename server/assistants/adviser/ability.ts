/** What the adviser can do. By which questions they know an ability stands in `hearing/questions/merchants`, under the same name. */
import { and, type Column, gte, lt } from 'drizzle-orm'
import type { Fen } from '../../../src/types/numbers'
import { yuanWords } from '../../billing/money/amounts'
import type { Shop } from '../../catalog/shops/tables'
import { dayAfter, startOf } from '../../core/town-time'
import { beginsWithCards } from '../../loyalty/cards/trades'
import type { Days } from '../../tools/hearing/period'
import type { Question } from './question'

export interface Ability<Given = Question> {
  answer: (asked: Given) => string
}

export type Abilities = Record<string, Ability>

export const money = (fen: number) => `${yuanWords(fen as Fen)}元`

/** Only where something is known is there a sentence. */
export const sentences = (...parts: (string | false | undefined | 0)[]) => parts.filter(Boolean).join('')

/** The rows whose time lies on these days. */
export const during = (time: Column, { from, to }: Pick<Days, 'from' | 'to'>) => and(gte(time, startOf(from)), lt(time, startOf(dayAfter(to, 1))))!

/** Where the products of a shop stand in its center: by what it sells. */
const shelves: Partial<Record<Shop['type'], string>> = { 2: '服务管理', 3: '经营概览' }
/** A center that begins with cards has no tile for these: one gets there otherwise. */
const detours: [usual: string, way: string][] = [
  ['在商户中心点“优惠券”那一格', '打开“生意Marrowind”，点“核销”那个数，再点“查看优惠券列表”'],
  ['在商户中心点“今日预定”', '用员工账号登录，点“订单核销”'], ['商户中心的“今日预定”', '员工账号的“订单核销”'], ['“今日预定”', '员工账号的“订单核销”'],
  ['点商户中心的“今日收款”', '在商户中心点“收款播报”，再点“最近收款”旁边的“查看全部”'], ['“今日收款”', '“收款播报”的“查看全部”'],
]

/** The way as this shop's center has it. */
export function wayIn(shop: Shop, text: string): string {
  const own = text.replaceAll('商品管理', shelves[shop.type] ?? '商品管理')
  return beginsWithCards(shop) ? detours.reduce((told, [usual, way]) => told.replaceAll(usual, way), own) : own
}
