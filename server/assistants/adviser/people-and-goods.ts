/** Members and products of the shop that a question names. */
import { and, eq, exists, gt, isNotNull, or, sql } from 'drizzle-orm'
import { operator } from '../../../src/legal/operator'
import type { MemberId } from '../../../src/types/numbers'
import { type Product, products } from '../../catalog/products/tables'
import type { Shop } from '../../catalog/shops/tables'
import type { Store } from '../../core/store'
import { dayOfRow } from '../../core/town-time'
import { isCalledIn } from '../../identity/accounts/called'
import { members, partners, staff } from '../../identity/accounts/tables'
import { cardTemplates } from '../../loyalty/cards/tables'
import { type ShopMember, shopMembers } from '../../loyalty/members/tables'
import { reviews } from '../../messaging/reviews/tables'
import { entryApplications } from '../../onboarding/applications/tables'
import { coupons } from '../../promotion/coupons/tables'
import { orders } from '../../sales/orders/tables'
import { visits } from '../../sales/purchases/tables'
import { isThing, needOf } from '../../tools/hearing/needs'
import { TAKEN } from '../../tools/hearing/period'
import { read } from '../../tools/hearing/said'
import { namesMended } from '../../tools/hearing/sounds'
import { mended, STRANGER, wordsIn } from '../../tools/hearing/words'
import { namedIn } from '../records/named'
import { once } from './once'

export const nameOf = (store: Store, { name, memberId }: Pick<ShopMember, 'memberId'> & Partial<Pick<ShopMember, 'name'>>) => name ?? store.find(members, memberId)?.nickname ?? '一位会员'

interface Named<Row> { row: Row; called: string; /** Who else is called so. */ others: Row[] }

/** With these no name begins: 桂花糕不加糖 isn't meant by 加糖. */
const VERBS = '加喝吃不的爱跑饿在去来看做'

/** Asked of nobody but people: "橘子的电话多少". */
const PERSONAL = /是谁|电话|手机|生日|办卡|会员|来过|几次|花了|消费/

/** So the shop calls its members, each with what tells them from others of that name. One text is read much faster than thousands of rows. */
const namesOf = once((store, { id: shopId }) => {
  const name = sql`coalesce(${shopMembers.name}, ${members.nickname}, '')`
  const apart = sql`coalesce('尾号' || substr(${shopMembers.phone}, -4), ${dayOfRow(shopMembers.joinedAt)} || '入会')`
  const rows = sql`select ${shopMembers.id} as id, ${shopMembers.memberId} as memberId, ${name} as name, ${apart} as apart
    from ${shopMembers} left join ${members} on ${members.id} = ${shopMembers.memberId} where ${shopMembers.shopId} = ${shopId} and ${shopMembers.leftAt} is null`
  return JSON.parse(store.db.get<{ names: string }>(sql`select json_group_array(json_array(id, name, memberId, apart)) as names from (${rows})`).names) as [id: number, name: string, memberId: MemberId, apart: string][]
})

/** Those who share their name with another member: "书台街陈叔（尾号2213）". */
const namesakes = once((store, shop) => {
  const all = namesOf(store, shop)
  const counts = new Map<string, number>()
  for (const [, name] of all) counts.set(name, (counts.get(name) ?? 0) + 1)
  return new Map(all.flatMap(([, name, memberId, apart]) => counts.get(name)! > 1 ? [[memberId, `${name}（${apart}）`]] : []))
})

/** As they meant to type it: 优惠券 for 优惠卷, and 老徐 for 老许 where nobody else sounds like that. */
export const withoutSlips = (store: Store, shop: Shop, question: string): string =>
  namesMended(mended(question), () => [...namesOf(store, shop).map(([, name]) => name), ...store.all(staff, { shopId: shop.id, removedAt: null }).map(({ name }) => name)])

/** Members who share a sign with whom nobody knows, but for 姐 and 老: 温泉路小周 for 周姐. */
export const namesLike = (store: Store, shop: Shop, name: string): string[] => {
  const own = Array.from(name.replace(/[老小阿大]|[姐哥叔姨总]|先生|女士|老师|老板/g, ''))
  return namesOf(store, shop).filter(([, called]) => own.some(sign => called.includes(sign))).map(([, called, memberId]) => namesakes(store, shop).get(memberId) ?? called)
}

const ownNames = once((store, shop) => ({ ids: new Set(namesOf(store, shop).map(([, , id]) => id)), names: new Set(namesOf(store, shop).map(([, name]) => name)) }))

/** As the shop tells them apart, its members from each other and from strangers of their name. */
export function calledIn({ store, shop }: { store: Store; shop: Shop }, member: Parameters<typeof nameOf>[1]): string {
  const name = namesakes(store, shop).get(member.memberId) ?? nameOf(store, member)
  const { ids, names } = ownNames(store, shop)
  return names.has(name) && !ids.has(member.memberId) ? `${name}（不是会员）` : name
}

/** Of these and of times merchants speak whoever is called so: a resident who takes such a name hides no shop's figures. */
const EVERYDAY = /^(?:新|老|本?店|今日)?(?:收款|收入|收了|赚了|卖了|营业额?|流水|生意|客人|顾客|客户|会员|员工|店员|老板|订单|单子|预[订约定]|评价|[差好中]评|商品|库存|优惠券?|红包|会员卡|储值卡|次卡|充值|消费|核销|退款|微信|支付宝|现金|一共|平均|多少钱?|几[个位单笔张]|哪[个些天款]|什么|怎么样?|有没有|最[多少近])$/
const isEveryday = (name: string) => EVERYDAY.test(name) || read(name).about.replaceAll(TAKEN, '').length < 2

/** What of a name the text says: all of it, or of a long one its end, and 老陈 for 老陈爱喝汤. */
function saidOf(name: string, text: string): string | undefined {
  if (name.length > 1 && text.includes(name)) return name
  const [start, end] = [name.slice(0, 2), name.slice(-2)]
  if (name.length < 4) return undefined
  return text.includes(end) && !VERBS.includes(end[0]) ? end : '老小阿'.includes(start[0]) && text.includes(start) ? start : undefined
}

/** Each whom the text names: as they are called, or by the end of a long name, 老徐 for 早起的老徐. Those of one name stand together, who comes more often first. */
export const membersNamed = once((store, shop, question: string): (Named<ShopMember> & { at: number })[] => {
  const shopId = shop.id
  const phone = /1\d{10}/.exec(question)?.[0]
  const caller = phone ? store.first(shopMembers, { shopId, phone, leftAt: null }) : undefined
  if (caller) return [{ row: caller, called: phone!, others: [], at: question.indexOf(phone!) }]
  // Only who says what tells them apart needs that: 书台街陈叔（尾号2213）.
  const isApart = question.includes('（')
  const rows = namesOf(store, shop).flatMap(([id, name, memberId]) => {
    const own = isApart ? namesakes(store, shop).get(memberId) : undefined
    const called = own && question.includes(own) ? own : saidOf(name, question)
    return called && !isEveryday(called) ? [{ id, name, called }] : []
  })
  const known = new Map(store.all(shopMembers, { id: rows.map(({ id }) => id) }).map(row => [row.id, row]))
  rows.sort((a, b) => b.called.length - a.called.length || known.get(b.id)!.purchases - known.get(a.id)!.purchases)
  const found: (Named<ShopMember> & { at: number })[] = []
  for (const one of rows) {
    // "书台街的那个橘子" is 书台街橘子; 等风来的橘子 isn't meant by who asks for 橘子.
    const isWhole = one.name.length > one.called.length && question.includes(one.name.slice(0, -one.called.length).replace(/的$/, ''))
    const at = question.indexOf(one.called)
    const same = found.find(other => other.called === one.called)
    if (!isWhole && one.name !== one.called && needOf(one.called) && !PERSONAL.test(question)) continue
    const row = known.get(one.id)!
    if (same && isWhole) Object.assign(same, { row, others: [] })
    else if (same) same.others.push(row)
    else if (!found.some(other => at < other.at + other.called.length && other.at < at + one.called.length)) found.push({ row, called: one.called, others: [], at })
  }
  // 怀德路木木 hasn't joined: the member 木木 is another.
  const stranger = found.length ? customerNamed(store, shop, question)?.name ?? '' : ''
  return found.filter(({ called }) => called === stranger || !stranger.includes(called)).sort((a, b) => a.at - b.at)
})

/** The one of whom they speak. */
export const memberNamed = (store: Store, shop: Shop, question: string): Named<ShopMember> | undefined => membersNamed(store, shop, question).at(0)

const MOST_NAMED = 50

/** Who buys without having joined is known by what they pay and order. Few are called so: only their visits are looked for, and with the plus no index of all that the shop had. */
export const customerNamed = once((store, { id: shopId }, question: string): { id: MemberId; name: string } | undefined =>
  store.db.select({ id: members.id, name: members.nickname }).from(members)
    .where(and(isCalledIn(question), or(
      exists(store.db.select({ id: visits.id }).from(visits).where(and(eq(sql`+${visits.shopId}`, shopId), eq(visits.memberId, members.id), gt(visits.purchases, 0)))),
      exists(store.db.select({ id: orders.id }).from(orders).where(and(eq(orders.shopId, shopId), eq(orders.memberId, members.id)))),
    )))
    .orderBy(sql`length(${members.nickname}) desc`).limit(MOST_NAMED).all().find(({ name }) => !isEveryday(name)))

/** Who works there may be called like a customer: they are meant where it is about work. */
const WORK = /还在不在|带来|扫码|拉[了来人到过]|[停启]用|登录|推广|账号|密码|辞|离职|不干|不做|走了|下个?[月周]走|删|踢|业绩|上班|请假|工资|提成|班|员工|店员|伙计|迟到|看[到得]|店长|奖金/

export function workerNamed(store: Store, shop: Shop, question: string): string | undefined {
  const worker = store.all(staff, { shopId: shop.id, removedAt: null }).find(({ name }) => question.includes(name))
  return worker && (WORK.test(question) || !memberNamed(store, shop, question)) ? worker.name : undefined
}

/** Only the operator closes shops and gives new passwords. */
export const platform = `平台（邮箱${operator.email}）`

/** Who won the shop for the operator: whatever no page does, they see to, as long as they are a partner. */
export function partnerOf(store: Store, { id: shopId }: Shop): string {
  const partner = store.find(partners, store.first(entryApplications, { shopId, standing: 'approved' })?.partnerId)
  return partner?.active ? `合伙人${partner.name}（电话${partner.phone}）` : platform
}

/** Who wrote of the shop needn't belong to it: "半夜饿了那条差评". */
const reviewersIn = (store: Store, { id: shopId }: Shop, question: string): string[] =>
  store.db.selectDistinct({ name: members.nickname })
    .from(reviews)
    .innerJoin(members, eq(members.id, reviews.memberId))
    .where(and(eq(reviews.shopId, shopId), sql`instr(${question}, ${members.nickname})`))
    .all()
    .map(({ name }) => name)

/** What the shop has that is called by a time: 平安夜红包, 下午茶套餐. Who names it means no time, unless it is called by nothing else. */
export const namesOfTimes = once((store, shop, question: string): string[] =>
  [
    ...store.all(coupons, { shopId: shop.id }).map(({ title }) => title),
    ...store.all(products, { shopId: shop.id, deletedAt: null }).map(({ name }) => name),
    ...store.all(cardTemplates, { shopId: shop.id }).map(({ name }) => name),
    ...reviewersIn(store, shop, question).filter(name => !isEveryday(name)),
  ]
    .filter(name => name && question.includes(name) && read(name).about.replaceAll(TAKEN, '').length > 1))

/** By what people say of their names; else by their category. */
export const productsNamed = once((store, { id: shopId }, question: string): { rows: Product[]; called: string } | undefined => {
  // "哪款奶茶" and "什么奶茶" name none of them.
  if (/(?<![在从到])哪(?![些个位]?(?:人|客|会员))|(?<!为)(?:什么|啥)(?!时候)|别的|隔壁|店/.test(question)) return undefined
  const text = question.replace(NO_THING, said => ' '.repeat(said.length))
  const all = store.all(products, { shopId, deletedAt: null })
  // What was deleted has still been sold: its whole name means it.
  const deleted = store.all(products, [{ shopId }, isNotNull(products.deletedAt)], { order: '-id' }).filter(({ name }) => text.includes(name))
  // "桂花奶茶" is rather 金桂珍珠奶茶 than 西柚桂花饮.
  const shared = ({ rows: [{ name }] }: { rows: Product[] }) => Array.from(name).filter(sign => text.includes(sign)).length
  const [named] = namedIn(text, [...all, ...deleted], ({ name }) => name, true).sort((a, b) => b.called.length - a.called.length || shared(b) - shared(a))
  if (named) return named
  const things = wordsIn(text).filter(isThing)
  const isOf = (thing: string) => ({ category, name }: Product) => category.includes(thing) || name.includes(thing)
  const called = things.find(thing => all.some(isOf(thing)))
  return called ? { rows: all.filter(isOf(called)), called } : undefined
})

/** 花 is spent here, and no 西柚 is meant by 东西. */
const NO_THING = /东西|下午茶|花(?=[得的了掉费多几好过出最不在]|钱)/g

/** With 客人名, 员工名 and 商品名 where names stand, as the questions have them that were taught. */
export function withPlaces(store: Store, shop: Shop, question: string): string {
  const worker = workerNamed(store, shop, question)
  if (worker) return question.replace(worker, '员工名')
  const product = productsNamed(store, shop, question)
  if (product) return question.replace(product.called, '商品名').replace('小商品名', '商品名')
  const customer = memberNamed(store, shop, question)?.called ?? customerNamed(store, shop, question)?.name
  return question.replace(customer ?? STRANGER, '客人名')
}
