/** What the shop's own figures suggest, each with where to do it. */
import { type Product, products } from '../../../catalog/products/tables'
import { dayAfter, dayOf } from '../../../core/town-time'
import { daysSince, lastSeen } from '../../../loyalty/customers/standing'
import { membersOf } from '../../../loyalty/members/membership'
import { averageSale, shopFigures, sumOf } from '../../../sales/figures'
import { factsOf } from '../../advice/facts'
import { findingsIn } from '../../advice/findings'
import { weekdayOf } from '../../records/asks'
import { money } from '../ability'
import { tellFigures } from '../figures'
import { nameOf, productsNamed } from '../named'
import type { Question } from '../question'

const MOST = 3
/** So many purchases make a regular, whom one misses after so many days. */
const REGULAR = 5
const MISSED = 14

/** Whole weeks, so that each weekday counts alike. */
export const lastWeeks = ({ store, shop }: Question, weeks = 4) => shopFigures(store, shop.id, dayAfter(dayOf(), -7 * weeks), dayAfter(dayOf(), -1))
export const regularsOf = ({ store, shop }: Question) => membersOf(store, shop.id).filter(({ purchases }) => purchases >= REGULAR)

/** From a little above what is spent now: it makes people add one thing. */
export function couponTerms(asked: Question): { least: number; off: number } {
  const least = Math.max(10, Math.ceil(averageSale(lastWeeks(asked)) * 1.2 / 500) * 5)
  return { least, off: Math.max(2, Math.round(least / 10)) }
}
export function couponFor(asked: Question): string {
  const { least, off } = couponTerms(asked)
  return `“满${least}减${off}”的券`
}

function quietestDay(asked: Question): string | undefined {
  const { days, sales } = lastWeeks(asked, 8)
  const on = (name: string) => sumOf(days.filter(({ day }) => weekdayOf(day) === name), 'sales')
  return sales ? days.slice(0, 7).map(({ day }) => weekdayOf(day)).sort((a, b) => on(a) - on(b))[0] : undefined
}

export function adviseAll(asked: Question): string {
  const { store, shop } = asked
  if (productsNamed(store, shop, asked.words)?.rows.length === 1) return tellSlow(asked)
  const facts = factsOf(store, shop.id)
  const { week, growth, hot: [best, next] } = facts
  const missed = regularsOf(asked).filter(member => daysSince(lastSeen(member)) >= MISSED).sort((a, b) => b.spent - a.spent).slice(0, MOST)
  const quiet = quietestDay(asked)
  const tips = [
    best && next && `${best.name}卖得最好，和${next.name}搭成一份卖，比分开买便宜一两块：在“AI建品”里建。`,
    quiet && `${quiet}最冷清：在“优惠券”里做一张${couponFor(asked)}，只写那天能用。`,
    missed.length && `${missed.map(member => nameOf(store, member)).join('、')}以前常来，好久没来了：在“生意Marrowind”→“标签”→“精准营销”里给他们发句话，附一张券。`,
    ...findingsIn(facts).map(({ title, why }) => `${title}。${why}`),
  ].filter(Boolean).slice(0, MOST)
  return `近7天收款${money(week.takings)}，比前7天${growth('takings') < 0 ? '少' : '多'}${Math.abs(growth('takings'))}%。可以这样做：\n${tips.map((tip, index) => `${index + 1}. ${tip}`).join('\n')}`
}

/** What customers complain of comes before what might bring more. */
export function adviseFirst(asked: Question): string {
  const poor = tellFigures(asked.instead('差评有哪些')).text
  return /没有差评/.test(poor) ? adviseAll(asked).replace(/^.*\n/, '').split('\n')[0].replace(/^1\. /, '先做这一样：') : `先改客人嫌的那一样：${poor}改好了，再想怎么多卖。`
}

export function tellBasket(asked: Question): string {
  const { hot: [best, next] } = factsOf(asked.store, asked.shop.id)
  return `现在平均每笔${money(averageSale(lastWeeks(asked)))}。做一张${couponFor(asked)}，客人会多拿一样来凑；再把${best && next ? `${best.name}和${next.name}` : '卖得好的两样'}搭成一份卖。`
}

/** What people want comes first. */
export function tellMenu({ store, shop }: Question): string {
  const names = store.all(products, { shopId: shop.id, onSale: true, deletedAt: null }, { order: '-sales' }).map(({ name }) => name)
  return `卖得最好的放在最前面，名字和价钱写大：${names.slice(0, MOST).join('、')}。${names.length > 2 * MOST ? `卖得最少的${names.at(-1)!}放到最后，还不动就下架；` : ''}样数少一点，客人选得快。`
}

/** Before one gives it up. */
export function tellSlow({ store, shop, words }: Question): string {
  const slow = productsNamed(store, shop, words)?.rows[0]
  const best = factsOf(store, shop.id).hot.find(({ name }) => name !== slow?.name)
  return `${slow ? `${slow.name}一共卖了${slow.sales}份。` : ''}先换张照片，${best ? `和卖得最好的${best.name}搭着卖` : '和卖得好的搭着卖'}，再发一张只能买它的券。两周还不动，就在“商品管理”里点“下架”。`
}

export function keepThem({ store, shop }: Question): string {
  const { asleep, members } = factsOf(store, shop.id)
  return `让他走的时候就想着下一次：记住他喜欢什么，结账时说一句“下次给您留着”，再给一张两周内能用的小券。${asleep ? `现在${members}位会员里有${asleep}位超过60天没来，先给他们发条消息，在“精准营销”里勾上。` : '来过三次的，在“精准营销”里单独谢他一句。'}`
}

/** What people want when it is hot or cold, and which goods are of that kind. */
const seasons: [said: RegExp, wanted: string, goods: RegExp][] = [
  [/冬(?!至)|冷(?!清|门|饮)|降温|下雪|热饮|暖/, '天冷要热的、暖身的', /奶茶|厚乳|姜|红枣|热|汤|锅/],
  [/夏|热(?!干|门|卖|销|饮|闹)|三伏|冰|凉|清爽/, '天热要清爽、冰的', /柠檬|橙|柚|瓜|冰|凉|鲜果/],
]
const seasonIn = (said: string) => seasons.find(([season]) => season.test(said))

/** What the shop sells for the season that they name, the best first. */
export function inSeason({ store, shop }: Question, said: string): Product[] {
  const season = seasonIn(said)
  return season ? store.all(products, { shopId: shop.id, onSale: true, deletedAt: null }, { order: '-sales' }).filter(({ name, description }) => season[2].test(name + description)) : []
}

/** What already sells is the surest beginning. */
export function tellNovelty(asked: Question): string {
  const { store, shop, words } = asked
  const { hot: [best], slow: [idle] } = factsOf(store, shop.id)
  const fitting = inSeason(asked, words).slice(0, 2).map(({ name }) => name)
  const begin = fitting.length ? `${seasonIn(words)![1]}：先把店里的${fitting.join('和')}放到最前面；要上新，就照这两样换个口味。`
    : best ? `从卖得最好的${best.name}变一变最稳：换个口味、出个小份。` : '先问常来的客人“还想要什么”，听到三次的就值得试。'
  return `${begin}${/机器|设备/.test(words) ? '用现有的料和锅就能做，不用添东西。' : ''}先少做一点试卖一周，有人点第二次再写进菜单。${idle ? `上一样就下一样，${idle.name}近30天没人订，可以让位。` : ''}`
}
