/** What the shop knows of its members, each as something that they may be told by: "用过券的", "卡里有钱的". */
import { and, count, eq, gt, inArray, isNotNull, lt, max, or, sql } from 'drizzle-orm'
import { literally } from '../../../../src/shared/literally'
import { products } from '../../../catalog/products/tables'
import { daysUntil } from '../../../core/calendar'
import { DAY, dayAfter, dayOf } from '../../../core/town-time'
import { staff } from '../../../identity/accounts/tables'
import { standingOf } from '../../../loyalty/cards/record'
import { cardMoves, cards } from '../../../loyalty/cards/tables'
import { lastSeen, usualSpending } from '../../../loyalty/customers/standing'
import { tagDefs } from '../../../loyalty/member-tags/tables'
import { carries } from '../../../loyalty/member-tags/tags'
import { type ShopMember, shopMembers } from '../../../loyalty/members/tables'
import { ofShop, reviews } from '../../../messaging/reviews/tables'
import { claims, coupons } from '../../../promotion/coupons/tables'
import { knownToShop } from '../../../sales/orders/in-words'
import { orders } from '../../../sales/orders/tables'
import { visits } from '../../../sales/purchases/tables'
import { dayText } from '../../records/aims'
import { namedIn } from '../../records/named'
import { source } from '../../records/source'
import type { Named, Trait, Value } from '../../records/table'
import { lately, type When, within } from '../../records/when'
import { once } from '../once'
import { calledIn, membersNamed, nameOf, namesLike } from '../people-and-goods'
import { clubOf, during, ofCustomers, sumsBy, visitsIn, WHEN, type Whose } from './whose'

const among = (memberIds: (ShopMember['memberId'] | null)[]) => {
  const ids = new Set(memberIds)
  return ({ memberId }: ShopMember) => ids.has(memberId)
}

/** So many purchases make a regular; who stays away so many days is missed. */
const [REGULAR, SLEEPS] = [5, 60]
/** Who came before and stays away so many days, "好久没来了". */
const AWAY = 14

/** By the calendar: last night is yesterday. */
const daysAway = (member: ShopMember) => Math.round((Date.parse(dayOf()) - Date.parse(dayOf(lastSeen(member)))) / DAY)
const away: Value<ShopMember> = { said: /久|多长时间|没[^，]{0,2}来/, called: '没来', unit: '天', most: '最久没来', least: '来得最近', of: daysAway, isEach: true, tell: days => days ? `${Math.round(days)}天没来` : '今天来过' }

/** What somebody buys most, or bought in a time; at the counter it isn't noted. */
const FEW = 5

function tellBought({ store, shop }: Whose, memberId: ShopMember['memberId'], when?: When): string {
  const pieces = store.all(visits, [{ shopId: shop.id, memberId }, during(visits.gotAt, when)]).flatMap(({ bought }) => bought.flatMap(({ pieces }) => pieces))
  const counts = [...new Set(pieces.map(({ productId }) => productId))].map(id => ({
    title: store.find(products, id)?.name ?? '', count: pieces.reduce((sum, { productId, quantity }) => productId === id ? sum + quantity : sum, 0),
  })).sort((a, b) => b.count - a.count)
  if (!counts.length) return '买过什么没有记录'
  const titles = counts.slice(0, FEW).map(({ title }) => title).join('、')
  if (when && when.from > shop.createdAt) return `买了${titles}`
  // One piece makes no habit, and of most purchases at the counter nobody knows it.
  const all = counts.reduce((sum, { count }) => sum + count, 0)
  return counts[0].count > Math.max(1, counts[1]?.count ?? 0) ? `App里记下的${all}份里买得最多的是${counts[0].title}` : `买过${titles}`
}

/** What each bought in a time. */
const purchasesIn = once((store, shop, when?: When): (member: ShopMember) => { purchases: number; spent: number; came: boolean } => {
  const isOfDays = !when?.hours && !when?.weekdays
  if (!when || isOfDays && when.from <= dayOf(shop.createdAt) && when.to >= dayOf()) return member => ({ ...member, came: Boolean(member.lastPurchaseAt) })
  const isMeant = within(when)
  const sums = new Map<number | null, { purchases: number; spent: number; came: boolean }>()
  // Whole days are added up in the database.
  const bought = store.db.select({ memberId: visits.memberId, gotAt: max(visits.gotAt), purchases: sql<number>`sum(${visits.purchases})`, spent: sql<number>`sum(${visits.spent})` })
    .from(visits).where(and(eq(visits.shopId, shop.id), visitsIn(when))).groupBy(isOfDays ? visits.memberId : visits.id).all()
  for (const { memberId, gotAt, purchases, spent } of bought) {
    if (!isMeant(gotAt!)) continue
    const known = sums.get(memberId)
    sums.set(memberId, { purchases: (known?.purchases ?? 0) + purchases, spent: (known?.spent ?? 0) + spent, came: true })
  }
  return ({ memberId }) => sums.get(memberId) ?? { purchases: 0, spent: 0, came: false }
})

const buyersOf = once((store, { id: shopId }, names: string[], when?: When) =>
  among(store.values(visits, 'memberId', [{ shopId }, visitsIn(when), or(...names.map(name => sql`instr(${visits.bought}, ${name})`))])))

/** How often each came: who buys twice on a day came once. */
const cameIn = once((store, shop, when?: When): (memberId: ShopMember['memberId']) => number => {
  const isMeant = when ? within(when) : () => true
  const came = store.db.select({ memberId: visits.memberId, gotAt: max(visits.gotAt), days: count() }).from(visits)
    .where(and(eq(visits.shopId, shop.id), isNotNull(visits.gotAt), visitsIn(when))).groupBy(when?.hours || when?.weekdays ? visits.id : visits.memberId).all()
  return sumsBy(came.filter(({ gotAt }) => isMeant(gotAt!)), ({ memberId }) => memberId, ({ days }) => days)
})

export function members(whose: Whose, question: string) {
  const { store, shop } = whose
  const shopId = shop.id
  const all = () => clubOf(store, shop)
  const tags = store.all(tagDefs, { shopId }).filter(({ name }) => question.includes(name))
  const own = store.all(coupons, { shopId })
  const couponsMeant = namedIn(question, own, ({ title }) => title).flatMap(({ rows }) => rows)
  const couponId = (couponsMeant.length ? couponsMeant : own).map(({ id }) => id)
  const tail = /尾号(\d+)/.exec(question)?.[1]
  const cardKind = /储值/.test(question) ? 1 : /次卡|十[杯次]卡/.test(question) ? 2 : undefined
  // A language model has no question here: it chooses among them.
  const cardKinds: (1 | 2 | undefined)[] = question ? [cardKind] : [undefined, 1, 2]
  const cardNames = { 0: '会员卡', 1: '储值卡', 2: '次卡' }
  const workers = store.all(staff, { shopId })
  const goods = namedIn(question, store.all(products, { shopId, deletedAt: null }), ({ name }) => name)
  const worker = workers.find(({ name }) => question.includes(name))

  let balances: ((memberId: ShopMember['memberId']) => number) | undefined
  const balanceOf = ({ memberId }: ShopMember) => {
    balances ??= sumsBy(store.all(cards, { shopId, disabled: false }).filter(card => standingOf(card).status === 1), card => card.memberId, ({ balance }) => balance)
    return balances(memberId)
  }
  let holders: ReturnType<typeof among> | undefined
  const hasCard = (member: ShopMember) => (holders ??= among(store.values(cards, 'memberId', { shopId, kind: 1, disabled: false })))(member)
  const boughtIn = (when?: When) => purchasesIn(store, shop, when)

  const traits: Trait<ShopMember>[] = [
    {
      said: new RegExp(`(?<!谁)(?:${literally(worker?.name ?? '店员')}|店员|员工)?(?:·*)(?:拉|带|招|推广)(?:进?来|过来)?(?:[的了过](?!生意|钱)|(?=新|会员))`), called: `${worker?.name ?? '店员'}带来`, not: '不是店员带来',
      on: ({ staffId, joinedAt }) => (worker ? [worker] : workers).some(({ id }) => id === staffId) ? joinedAt : undefined,
    },
    {
      said: /新(?:来|入会|加入|增|进)?的?(?:会员|顾?客人?|人(?!券)|那)|新增了?|增加了?|新(?:来|加入|入会|进来?)了|[几多]少?[个位]新的|(?<!什么时候|哪天|几时|最[早先晚后])(?:入会|加入|注册|进来)(?:的|了|后|·|(?=，|没|吗|$))/,
      called: '入会',
      usual: lately(30),
      on: ({ joinedAt }) => joinedAt,
    },
    { said: /领(?:了|过|走)?[^，用]{0,6}券/, called: '领过券', during: when => among(store.values(claims, 'memberId', [{ couponId }, during(claims.claimedAt, when)])) },
    { said: /(?:用|核销)(?:了|过|掉|完)?[^，]{0,6}券|券[^，]{0,4}用/, called: '用过券', during: when => among(store.values(claims, 'memberId', [{ couponId }, isNotNull(claims.usedAt), during(claims.usedAt, when)])) },
    {
      said: /卡(?:[里上]面?)?[^，]{0,4}(?:[有剩够](?!了?[多几])[^，多几]{0,3}[钱元块]|余额(?!还?[有剩]?[多几]))|卡[里上]面?(?!还?[有剩]了?[多几])[^，多几]{0,3}(?:有|钱)|有余额/,
      called: '卡里有钱', not: '卡里没钱',
      is: member => balanceOf(member) > 0, can: hasCard,
    },
    ...cardKinds.map((kind): Trait<ShopMember> => ({
      said: /(?:用|刷|划)(?:过|了)?[^，券]{0,4}卡/, called: `用过${kind ? cardNames[kind] : '卡'}`,
      during: when => among(store.values(cardMoves, 'memberId', [
        { shopId, kind: 'use' }, kind && inArray(cardMoves.cardId, store.db.select({ id: cards.id }).from(cards).where(and(eq(cards.shopId, shopId), eq(cards.kind, kind)))), during(cardMoves.at, when),
      ])),
    })),
    { said: /充(?:过|了)?[值钱]/, called: '充过值', during: when => among(store.values(cardMoves, 'memberId', [{ shopId, kind: ['sale', 'recharge'] }, gt(cardMoves.amount, 0), during(cardMoves.at, when)])) },
    ...cardKinds.map((kind): Trait<ShopMember> => ({
      said: /(?:办|开|买|持|有)(?:过|了|有)?[^，用没]{0,4}卡|(?:储值|次卡|办卡)的?(?=[客顾会])/,
      called: `办了${cardNames[kind ?? 0]}`,
      during: when => among(store.values(cards, 'memberId', [{ shopId, kind: kind ?? [1, 2, 3] }, during(cards.createdAt, when)])),
    })),
    {
      said: /(?:写|给|打)(?:过|了)?[^，]{0,3}(?:差评|好评|评价)|评价过/,
      called: question.includes('差评') ? '写过差评' : '写过评价',
      during: when => among(store.values(reviews, 'memberId', [ofShop(shopId), question.includes('差评') ? lt(reviews.score, 4) : undefined, during(reviews.createdAt, when)])),
    },
    { said: /(?:留|填|登记)(?:过|了|下)?[^，]{0,3}(?:电话|手机|号码)|能?(?:打得[通到]|打[^，]{0,2}电话|电话|联系)[^，]{0,2}(?:找|得|的)?[到上通](?:的|得)?/, called: '留了电话', not: '入会时没留电话', is: ({ phone }) => Boolean(phone) },
    { said: /[好很许][长]?[久时]间?[都就]?没有?(?:来|见|光顾)[过了]?|(?<=^(?:都有)?(?:谁|哪[几些]?个?人?)[都就]?)没来了$/, called: '最近来过', not: `超过${AWAY}天没来`, shows: away, is: member => daysAway(member) < AWAY, can: ({ purchases }) => purchases > 0 },
    { said: /沉睡|流失|睡着/, called: `超过${SLEEPS}天没来`, is: member => daysAway(member) >= SLEEPS },
    ...tags.map((tag): Trait<ShopMember> => ({
      said: new RegExp(`(?:[打贴标带有]了?)?${tag.name.replace(/[^\p{L}\p{N}]/gu, '.')}.?(?:的?标签)?`),
      called: `有“${tag.name}”标签`,
      is: among(store.values(shopMembers, 'memberId', [{ shopId, leftAt: null }, carries(tag, usualSpending(store, shopId))])),
    })),
    ...goods.map(({ called, rows }): Trait<ShopMember> => ({
      said: new RegExp(`[买喝点订吃做][过了]?[^，过了]{0,6}?${literally(called)}|${literally(called)}(?:都?是?谁[买喝点订吃做][的了过]|(?=的[客人顾会]))`),
      called: `买过${rows.length === 1 ? rows[0].name : called}`, during: when => buyersOf(store, shop, rows.map(({ name }) => name), when),
    })),
    ...tail ? [{ said: /(?:手机|电话)?(?:号码)?尾号\d+/, called: `尾号${tail}`, is: ({ phone }: ShopMember) => Boolean(phone?.endsWith(tail)) }] : [],
    { said: /(?<=^[^，]{2,24})是(?:不是)?会员(?=[吗不没]*$)/, called: '是会员', not: '不是会员', is: () => true },
    { said: /过?生日(?!是?(?:哪|几|什么时候|多少))|寿星/, called: '过生日', isAhead: true, can: ({ birthday }) => Boolean(birthday), during: when => ({ birthday }) => Boolean(birthday) && (!when || dayAfter(when.from, daysUntil(birthday, when.from)) <= when.to) },
    { said: /只(?:来|买|消费)过?[一1][次回]|[一1]次客/, called: '只来过一次', not: '来过不止一次', is: ({ memberId }) => cameIn(store, shop)(memberId) === 1, can: ({ purchases }) => purchases > 0 },
    { said: /又来过?|再来过?|回头|第二[次回]/, called: '又来过', not: '没再来过', during: when => {
      const came = cameIn(store, shop, when)
      return ({ memberId, firstPurchaseAt }) => came(memberId) > 1 || came(memberId) === 1 && when !== undefined && dayOf(firstPurchaseAt!) < when.from
    } },
    { said: /(?:头一|第一)[回次]来?/, called: '头一回来', on: ({ firstPurchaseAt }) => firstPurchaseAt },
    { said: /老客|老会员|[常熟]客(?!储)|老顾客|常来|活跃/, called: `买过${REGULAR}次以上`, not: `没买过${REGULAR}次`, is: ({ purchases }) => purchases >= REGULAR },
    { said: /(?:消费|花|买)过(?!些?(?:什么|啥|哪些))(?:东西|钱)?|(?<=(?<!钱[还]?)[没不未])(?:消费|花|买)了?(?:东西|钱)?/, called: '消费过', during: when => { const of = boughtIn(when); return member => of(member).purchases > 0 } },
    {
      isVisit: true,
      said: /(?<!(?:多久|多长时间|几天|多少天)[都就]?没有?)(?:来过(?!几|多少)|还来(?=[·吗]|$)|(?<=[没不未](?:有|再|怎么|人|常)?)来(?:光顾)?(?!用)|来了(?!几|多少)|(?<![拉带招])来的(?=[人客会那里老，]|$)|露过?面|光顾)/,
      called: '来过',
      during: when => { const of = boughtIn(when); return member => of(member).came },
    },
  ]
  // Who shared no number when they joined may be called while they wait for an order.
  const phoneOf = ({ phone, memberId }: ShopMember) => phone || store.all(orders, { shopId, memberId, state: 'booked' }, { order: '-id' }).map(order => knownToShop(order).phone).find(Boolean)
  const values: Value<ShopMember>[] = [
    { said: /(?<!没)花|消费|买|(?<!多少)钱|贡献/, called: '花了', unit: '元块', most: '花得最多', least: '花得最少', during: when => { const of = boughtIn(when); return member => of(member).spent } },
    { said: /来得|来我|来店|(?<!多久|几天)[来跑].{0,2}[次回趟]|勤|常来|光顾|次数|来[过了]/, called: '来过', unit: '次回趟', most: '来得最多', least: '来得最少', during: when => { const daysOf = cameIn(store, shop, when); return ({ memberId }) => daysOf(memberId) } },
    away,
    { said: /余额|卡[里上]面?(?:还?[有剩]了?)?/, called: '卡里', unit: '元块', most: '卡里钱最多', least: '卡里钱最少', of: balanceOf },
    { said: /每[次回]/, called: '每次花', unit: '元块', most: '每次花得最多', least: '每次花得最少', isEach: true, of: ({ spent, memberId }) => Math.round(spent / (cameIn(store, shop)(memberId) || 1)) },
    { said: /(?<=最(?!近).{0,3})(?:入会|加入|注册)|最[老早]/, called: '入会', unit: '', most: '最早入会', least: '最晚入会', isEach: true, of: ({ joinedAt }) => -Date.parse(joinedAt), tell: (_, row) => row ? `${dayOf(row.joinedAt)}入会` : '' },
    {
      said: /隔?(?:几|多少)天来|多久来/,
      called: '', unit: '天', most: '隔得最久', least: '来得最密', isEach: true,
      of: ({ purchases, firstPurchaseAt, lastPurchaseAt }) => purchases > 1 ? Math.round((Date.parse(lastPurchaseAt!) - Date.parse(firstPurchaseAt!)) / DAY / (purchases - 1)) : 0,
      tell: days => days ? `${Math.round(days) || 1}天来一次` : '看不出多久来一次',
    },
    { said: /领/, called: '领了', unit: '张', most: '领券最多', least: '领券最少', of: ({ memberId }) => store.count(claims, { memberId, couponId }) },
  ]
  // Of whom was told before is known by the same rows.
  const named = (text: string): Named<ShopMember>[] => membersNamed(store, shop, text).map(({ called, at, row, others }) => ({
    called, at, rows: [row, ...others].flatMap(({ id }) => all().find(one => one.id === id) ?? []),
  }))
  return source<ShopMember>('members', {
    note: goods.length ? '在柜台直接付的不记买了什么。' : undefined,
    called: '会员', whom: '位会员', unit: '位个', said: /会员|客人?|顾客|人|来(?=了?[几多])/, never: /来的客人(?=，?比)|还[有剩](?:几|多少)/, elsewhere: /[订约](?:的|了)?(?:什么|啥)/, rows: all, named, traits, values,
    call: member => calledIn(whose, member), who: ({ memberId }) => memberId, nameOf: member => calledIn(whose, member), like: name => namesLike(store, shop, name),
    facts: [
      { said: /喜欢|爱[吃喝点]|口味|[买吃喝点](?:了|的|过)?(?:些|点|是)?(?:什么|啥)/, isTimed: true, of: ({ memberId }, when) => tellBought(whose, memberId, when) },
      { said: /电话|手机|号码|联系/, of: member => { const phone = phoneOf(member); return phone ? `电话${phone}` : '没留电话' } },
      { said: /(?:是|被)?谁(?:给)?(?:拉|带|招|介绍|推广)(?:进|过)?来?的?/, of: ({ staffId }) => { const name = workers.find(({ id }) => id === staffId)?.name; return name ? `${name}带来的` : '自己来的' } },
      { said: /生日/, of: ({ birthday }) => birthday ? `生日${dayText(birthday.slice(0, 10))}` : '没登记生日' },
      { said: new RegExp(`(?:${WHEN}).{0,2}(?:入|加|注册)`), of: ({ joinedAt }) => `${dayOf(joinedAt)}入会` },
      { said: new RegExp(`上[次回](?!.*[做卖修问说写])来?|最近(?!.{0,2}(?:入会|加入|注册))|(?:多久|多长时间)没来?|(?:${WHEN})来|最后一?次`), of: member => member.lastPurchaseAt ? `上次来是${['今天', '昨天', '前天'][daysAway(member)] ?? `${daysAway(member)}天前`}` : '还没消费过' },
    ],
  })
}

/** Who was a member, and left. */
export function leavers(whose: Whose) {
  const { store, shop: { id: shopId } } = whose
  return source<ShopMember>('leavers', {
    called: '退会的会员', unit: '位个', never: /^(?!.*(?:退|不当))/, said: /(?:会员)?[^，]{0,2}(?:退(?:了|出)?(?:会|出|会员)|不当会员)的?(?:会员)?|会员/, at: ({ leftAt }) => leftAt!, ...ofCustomers(whose),
    rows: when => store.all(shopMembers, [{ shopId }, isNotNull(shopMembers.leftAt), during(shopMembers.leftAt, when)], { order: '-leftAt' }), call: member => nameOf(store, member),
  })
}
