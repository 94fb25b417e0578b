/** What stands beside an answer, or in place of one: all that matters of the one whom they speak of, so that they find there what they ask in words of their own. */
import type { Heard } from '../../tools/hearing/listener'
import { writtenLike } from '../assistant/about'
import { type Line, linesOf } from '../assistant/find/lines'
import { townOf } from '../assistant/find/town'
import { portraitIn, rowsTold } from '../records/portrait'
import { EVER } from '../records/when'
import { spelledOut } from '../talk/references'
import { toldIn } from '../talk/told'
import { RECENT, type Turn } from '../talk/turn'
import { tellFigures } from './figures'
import { tablesOf } from './tables'
import type { Whose } from './tables/whose'
import { earsOf } from './talk-names'

const aboutOne = ({ store, shop }: Whose, text: string) => portraitIn(tablesOf(store, shop, text), text)

/** Of a customer, a product or an offer that they name, or point to. */
export const aboutNamed = (whose: Whose, question: string, talk: Turn[]): string | undefined =>
  aboutOne(whose, question) ?? aboutOne(whose, spelledOut(question, talk, earsOf(whose)))

/** Of whom they spoke last. */
export function aboutLast(whose: Whose, talk: Turn[]): string | undefined {
  for (const { asked, answer } of talk.slice(-RECENT).toReversed()) {
    const told = toldIn(answer)
    const about = aboutOne(whose, asked) ?? (told.length === 1 ? aboutOne(whose, told[0]) : undefined)
    if (about) return about
  }
  return undefined
}

/** Their customers' words, and what they wrote down themselves. */
const WRITTEN = new Set(['reviews', 'talks', 'knowledge'])

const linesIn = ({ store, shop }: Whose, isMeant: (name: string) => boolean): Line[] => tablesOf(store, shop, '').filter(({ name }) => isMeant(name)).flatMap(({ table }) =>
  table.rows(EVER).map((row): Line => ({ from: 'intro', text: [table.call(row), ...(table.facts ?? []).map(({ of }) => of(row))].join('，') })))

/** Few of each, and often spoken of without a word that names them: "有没有现成的券给他". */
const LISTS = new Set(['couponKinds', 'packets', 'cardsOffered', 'links', 'staff'])
const listsOf = ({ store, shop }: Whose): Line[] => rowsTold(tablesOf(store, shop, '').filter(({ name }) => LISTS.has(name)), () => true).map(text => ({ from: 'intro', text }))

/** Whatever stands written that is most like the question: who left an umbrella, who waited too long, whether one brings it home. */
export const aboutWritten = (whose: Whose, question: string): string =>
  writtenLike([...linesOf(whose.shop, townOf(whose.store)), ...linesIn(whose, name => WRITTEN.has(name)), ...listsOf(whose)], question)

/** The rules that the shop gave itself: whether it takes back what somebody didn't like. */
export const aboutRules = (whose: Whose, question: string, isTalk: boolean): string =>
  writtenLike([...linesIn(whose, name => name === 'knowledge'), ...isTalk ? listsOf(whose) : []], question)

/** What tells most of each kind of record. */
const TODAY = ['哪些预订没来取', '没回的客户消息有哪些', '近7天每天收了多少', '近7天每天来了几个客人', '这周和上周比怎么样', '本月比上个月收得多吗', '本月平均每笔多少', '上个月收了多少']
const overviews: Partial<Record<string, string[]>> = {
  orders: ['哪些预订没来取'], memberCards: ['充值送多少', '会员卡余额最多的是谁', '会员卡余额最少的是谁', '卡里一共还有多少钱'], staff: ['员工有哪些', '哪些员工不能登录'],
}
/** Likely enough that they ask of it. */
const LIKELY = 0.15

/** Of the shop as a whole: of what they most likely ask, or how it stands today where `isWhole`. */
export function aboutShop({ store, shop }: Whose, { wishes }: Pick<Heard<string>, 'wishes'>, isWhole: boolean): string {
  const topic = wishes.find(({ name, sure }) => sure >= LIKELY && overviews[name])
  const asked = topic ? overviews[topic.name]! : isWhole ? TODAY : []
  return asked.length ? `关于店里的情况：${asked.map(words => tellFigures({ store, shop, words }).text).join('\n· ')}` : ''
}
