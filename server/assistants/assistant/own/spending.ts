/** What a resident has bought, where, and for how much. */
import { type SQL, sql } from 'drizzle-orm'
import { inFen, inYuan } from '../../../billing/money/amounts'
import { shops } from '../../../catalog/shops/tables'
import { laidOut } from '../../../core/laid-out'
import type { Store } from '../../../core/store'
import { dayAfter, dayOf, startOf } from '../../../core/town-time'
import { type Bought, boughtBy } from '../../../sales/purchases/list'
import { NUMBER, numberOf } from '../../../tools/hearing/numbers'
import type { Days } from '../../../tools/hearing/period'
import type { Rather } from '../abilities/ability'
import type { Answer } from '../answer'
import { myFootprints, myPayments } from '../tell/pages'
import type { Asked } from './asked'
import { callShops, type Own, reach, shopCalled } from './shops'

export const bill: Rather[] = [
  [/导出|表格|报销|发给我|对账/, '怎么导出上个月的消费记录，公司要报销', '记录不能导出，可以截图；要报销，请店家开发票。'],
  [/删/, '消费记录可以删除吗,不想让老婆看到买礼物', '消费记录删不掉，只有登录你的账号的人才看得到。'],
  [/自动扣|每个月扣|每月扣|银行扣|被人盗/, '银行扣了一百多是什么钱', 'App里不会自己扣钱。是谁扣的，在微信的账单里点开那一笔就能看到；自动续费在微信的“支付设置”里关。'],
  [/没收到|没付|付过了/, '定金付了 店里说没收到', '付没付成，看“交易记录”：写着“已完成”就是付成了，拿给店家看。'],
  [/省了/, '我总共在你们这省了多少钱', '省了多少没有单独记，每一笔减掉的在“交易记录”里能看到。'],
]

/** "昨天付的十九块是买的什么" */
const PAID = new RegExp(`(${NUMBER})(?:多)?(?:块|元)`)
/** Asks for the shop, not for the sum. */
const WHERE = /叫什么|哪家|那家|在哪里?[吃买洗]|店名|电话|联系/

/** Speaks of no single shop, and of no haircut. */
const MEALS = /吃饭|吃喝|外面吃|餐饮|吃的上/

const MOST = 5
const sumOf = (bought: Bought[]) => inYuan(bought.reduce((sum, { amount }) => sum + amount, 0))
const latest = (store: Store, from: SQL, where = sql`true`) => store.db.all<Bought>(sql`select * from (${from}) where ${where} order by at desc limit 1`).at(0)

export function tellSpending(asker: Own, { said, shop, rather }: Asked): Answer {
  const { store, member } = asker
  const amount = inFen(numberOf(PAID.exec(said.about)?.[1] ?? '0'))
  const paid = amount ? latest(store, boughtBy(member.id), sql`amount >= ${amount} and amount < ${amount + 100}`) : undefined
  if (paid) return { text: `${dayOf(paid.at)}在${shopCalled(store, paid.shopId)}付了${inYuan(paid.amount)}元：${paid.title}。`, suggestions: [myPayments] }

  const meant = shop()
  if (meant && !meant.sure) return { text: `没查到你在这样的店里消费过，可能没在这个App里付。附近有${reach(meant.shop, asker)}，是不是它？`, suggestions: [...callShops([meant.shop]), myPayments] }
  const all = boughtBy(member.id, meant?.shop.id)
  const { about, days, isEver, wants } = said
  const isAll = isEver || /[去来]过几/.test(about)
  const { name, from, to } = days[0] ?? { name: isAll ? '到现在' : '近30天', from: isAll ? dayOf(member.createdAt) : dayAfter(dayOf(), -29), to: dayOf() }
  const isFood = !meant && MEALS.test(about)
  const withoutCards = said.without?.includes('卡') ? sql`type <> 'card'` : sql`true`
  const boughtOn = ({ from, to }: Pick<Days, 'from' | 'to'>) => store.db.all<Bought>(sql`select * from (${all}) where at >= ${startOf(from)} and at < ${startOf(dayAfter(to, 1))} and ${withoutCards} order by at desc`)
    .filter(({ shopId }) => !isFood || store.find(shops, shopId)?.type === 4)
  const bought = boughtOn({ from, to })
  const last = bought.at(0) ?? latest(store, all)
  if (days.length > 1) return { text: days.map(span => ({ name: span.name, sum: sumOf(boughtOn(span)) })).map(({ name, sum }) => `${name}你花了${sum}元`).join('，') + '。', suggestions: [myPayments, myFootprints] }
  if (wants.best && bought.length && /店|哪家/.test(about)) return { text: `${name}${mostOf(store, bought, /花|贵|钱/.test(about))}`, suggestions: [myPayments, myFootprints] }
  if (last && !amount && WHERE.test(about)) return tellWhere(asker, last, bought, name)

  const advice = rather(bill)?.text ?? (amount ? '没查到这一笔，多半不是在这个App里付的，微信的账单里能看到是谁收的。' : '')
  const left = `${said.without?.includes('卡') ? '不算会员卡，' : ''}${isFood ? '吃的喝的，' : ''}`
  const there = meant ? `在${meant.shop.name}` : ''
  const lastWords = last ? `最近一次是${dayOf(last.at)}在${shopCalled(store, last.shopId)}，${/什么|啥/.test(about) ? `${last.title}，` : ''}${inYuan(last.amount)}元。` : ''
  if ((wants.last || meant && /上[次回]/.test(about)) && lastWords && !advice) return { text: lastWords, suggestions: [myPayments, myFootprints] }
  const sums = bought.length ? `${left}${name}你${there}消费了${bought.length}次，一共${sumOf(bought)}元。${partsOf(store, bought)}` : `${name}没有查到你${there}的消费。只有在这个App里付的、到店核销的才会记下来。`
  return { text: laidOut(advice + sums + lastWords), suggestions: [myPayments, myFootprints] }
}

/** "上次那家店叫什么" */
function tellWhere(asker: Own, { at, shopId }: Bought, bought: Bought[], when: string): Answer {
  const { store } = asker
  const shop = store.find(shops, shopId)!
  const others = [...new Set(bought.map(({ shopId }) => shopId))].filter(id => id !== shopId).slice(0, MOST).map(id => shopCalled(store, id))
  return { text: `最近一次是${dayOf(at)}去的${reach(shop, asker)}。${others.length ? `${when}你还去过${others.join('、')}。` : ''}`, suggestions: [...callShops([shop]), myFootprints] }
}

/** Where they went most often, or left most. */
function mostOf(store: Store, bought: Bought[], isMoney: boolean): string {
  const ids = [...new Set(bought.map(({ shopId }) => shopId))]
  const byShop = ids.map(id => bought.filter(({ shopId }) => shopId === id)).sort((a, b) => isMoney ? sumOf(b) - sumOf(a) : b.length - a.length)
  const tell = (own: Bought[]) => `${shopCalled(store, own[0].shopId)}（${own.length}次，${sumOf(own)}元）`
  const [first, ...others] = byShop.slice(0, 3).map(tell)
  return `你${isMoney ? '花得' : '去得'}最多的是${first}${others.length ? `，后面是${others.join('、')}` : ''}。`
}

/** By shop, the dearest first, and what a card has paid of it. */
function partsOf(store: Store, bought: Bought[]): string {
  const ids = [...new Set(bought.map(({ shopId }) => shopId))]
  const byShop = ids.map(id => ({ id, sum: sumOf(bought.filter(({ shopId }) => shopId === id)) })).sort((a, b) => b.sum - a.sum)
  const byCard = bought.filter(({ type }) => type === 'card')
  return [
    ids.length > 1 ? `花在：${byShop.slice(0, MOST).map(({ id, sum }) => `${shopCalled(store, id)}${sum}元`).join('、')}${ids.length > MOST ? '等' : ''}。` : '',
    byCard.length && byCard.length < bought.length ? `其中${sumOf(byCard)}元是用会员卡付的。` : '',
  ].join('')
}
