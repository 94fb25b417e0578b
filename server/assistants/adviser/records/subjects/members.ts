/** What a shop knows of its members, each as something that they may be told by: "用过券的", "卡里有钱的". */
import { DAY, dayAfter, dayOf } from '../../../../core/town-time'
import { staff } from '../../../../identity/accounts/tables'
import { standingOf } from '../../../../loyalty/cards/record'
import { type Card, cardMoves, cards } from '../../../../loyalty/cards/tables'
import { lastSeen } from '../../../../loyalty/customers/standing'
import { memberTags, tagDefs } from '../../../../loyalty/member-tags/tables'
import { membersOf } from '../../../../loyalty/members/membership'
import type { ShopMember } from '../../../../loyalty/members/tables'
import { reviews } from '../../../../messaging/reviews/tables'
import { claims, coupons } from '../../../../promotion/coupons/tables'
import { visits } from '../../../../sales/purchases/tables'
import type { Days } from '../../../../tools/hearing/period'
import { during, money } from '../../ability'
import { nameOf } from '../../named'
import { type Asked, lately } from '../../question'
import { dayText } from '../../takings/days'
import { comingsOn, spentBy } from '../comings'
import type { Figure, Subject, Trait } from './subject'

/**
 * Tells members of a shop apart by what they did or have, and ranks them by figures such as
 * visits, spending or days away. Most traits turn the question and its days into a test that is
 * then put to a member, often by gathering member ids from another table first. Where no days are
 * given, many fall back to this wide span, so one query serves both cases. Index.ts takes the
 * finished record and adds which traits may stand alone.
 */
const EVER: Days = { name: '', from: '2000-01-01', to: '2099-12-31' }
/**
 * Compares days as text, which works because they are written year first with leading zeros; both
 * ends count.
 */
const isOn = (time: string, { from, to }: Days) => dayOf(time) >= from && dayOf(time) <= to

/**
 * The set is built once, when the test is made, so asking it of many members costs no further
 * queries. Duplicate rows do no harm, and rows without a member match nobody.
 */
function among(rows: { memberId?: ShopMember['memberId'] | null }[]) {
  const ids = new Set(rows.map(({ memberId }) => memberId))
  return ({ memberId }: ShopMember) => ids.has(memberId)
}

/** The tags that they name. */
export const tagsIn = ({ store, shop, said: { about } }: Asked) => store.all(tagDefs, { shopId: shop.id }).filter(({ name }) => about.includes(name))

/** Those that they name, else all of the shop's. */
function couponsMeant({ store, shop, said: { about } }: Asked): number[] {
  const own = store.all(coupons, { shopId: shop.id })
  // Either end of the title will do: 桂花冻代金券 is found by 桂花冻 or by 代金券, and the latter finds every
  // title that ends so.
  const named = own.filter(({ title }) => about.includes(title.slice(0, 3)) || about.includes(title.slice(-3)))
  // With no title heard, "用过券的" means a claim on any of the shop's coupons.
  return (named.length ? named : own).map(({ id }) => id)
}

const CARD_KINDS: [said: RegExp, kind: Card['kind'], name: string][] = [[/储值卡/, 1, '储值卡'], [/次卡|十[杯次]卡/, 2, '次卡']]
/**
 * Undefined when neither kind is named, as with plain 会员卡; callers must supply their own fallback.
 */
const cardKind = ({ said: { about } }: Asked) => CARD_KINDS.find(([said]) => said.test(about))
/**
 * Only cards in standing 1 count: balances of 30 and 50 beside a card of 20 in another standing
 * make 80. No cards make 0.
 */
const balanceOf = (member: ShopMember, { store, shop }: Asked): number =>
  store.all(cards, { shopId: shop.id, memberId: member.memberId, disabled: false }).filter(card => standingOf(card).status === 1).reduce((sum, { balance }) => sum + balance, 0)

/**
 * The member's own row carries spent and purchases over all time, so it can stand in for spentBy's
 * result when no days are given.
 */
const purchased = (member: ShopMember, asked: Asked, days?: Days) => days ? spentBy(asked, member, days) : member

/** So many purchases make a regular. */
const REGULAR = 5

/**
 * 没来过 is kept out, since it means never having come; 没来 and 不怎么来 get the stretch of SLEEPS days as
 * their usual time.
 */
const LATELY = /[没不](?:再|怎么)?来(?!过|用)/
/** Who stays away so long is missed. */
const SLEEPS = 60

/** By the calendar: last night is yesterday. */
const daysAway = (member: ShopMember) => Math.round((Date.parse(dayOf()) - Date.parse(dayOf(lastSeen(member)))) / DAY)

/** The first that fits a place of the sentence counts there. */
const traits: Trait<ShopMember>[] = [
  {
    said: /(?:拉|带|招|推广|介绍)(?:进?来|过来)?(?:[的了过](?!生意|钱)|(?=新|会员))/, what: ({ worker }) => `${worker ?? '店员'}带来`, not: '不是店员带来',
    whose({ store, shop, worker }, days = EVER) {
      // A named worker narrows the set to staff of that name, otherwise all the shop's staff are
      // in it. The type admits null only so that has() takes a member without staffId, who never
      // matches.
      const ids = new Set<number | null | undefined>(store.all(staff, { shopId: shop.id }).filter(({ name }) => !worker || name === worker).map(({ id }) => id))
      return ({ staffId, joinedAt }) => ids.has(staffId) && isOn(joinedAt, days)
    },
  },
  {
    said: /新(?:来|入会|加入|增|进)?的?(?:会员|客人?|人(?!券)|那)|(?<!什么时候|哪天|几时|最[早近先晚后])(?:入会|加入|注册|进来)(?:的|了|后|·|(?=[，,]|$))/, what: (_, days) => `${days ? '' : '近30天'}入会`,
    // Going back 29 days and counting today makes 30, the number that the text above tells; change
    // both together.
    whose: (_, days = { name: '', from: dayAfter(dayOf(), -29), to: dayOf() }) => ({ joinedAt }) => isOn(joinedAt, days),
  },
  { said: /领(?:了|过|走)?[^，,用]{0,6}券/, what: () => '领过券', whose: (asked, days = EVER) => among(asked.store.all(claims, [{ couponId: couponsMeant(asked) }, during(claims.claimedAt, days)])) },
  { said: /(?:用|核销)(?:了|过|掉|完)?[^，,]{0,6}券|券[^，,]{0,4}用/, what: () => '用过券', whose: (asked, days = EVER) => among(asked.store.all(claims, [{ couponId: couponsMeant(asked) }, during(claims.usedAt, days)])) },
  { said: /卡(?:[里上]面?)?[^，,]{0,4}(?:[有剩够][^，,]{0,3}[钱元块]|余额)|卡[里上]面?[^，,]{0,3}(?:有|钱)|有余额/, isNow: true, what: () => '卡里有钱', not: '卡里没钱', whose: asked => member => balanceOf(member, asked) > 0 },
  { said: /充(?:过|了)?[值钱]/, what: () => '充过值', whose: ({ store, shop }, days = EVER) => among(store.all(cardMoves, [{ shopId: shop.id, kind: 'recharge' }, during(cardMoves.at, days)])) },
  {
    said: /(?:办|开|买|持|有)(?:过|了|有)?[^，,用没]{0,4}卡/, what: (asked, days) => `${days ? '办了' : '有'}${cardKind(asked)?.[2] ?? '会员卡'}`,
    // With no kind named, each card's kind is compared with itself, so all pass.
    whose: (asked, days = EVER) => among(asked.store.all(cards, [{ shopId: asked.shop.id }, during(cards.createdAt, days)]).filter(({ kind }) => kind === (cardKind(asked)?.[1] ?? kind))),
  },
  {
    said: /(?:写|给|打)(?:过|了)?[^，,]{0,3}(?:差评|好评|评价)|评价过/, what: ({ said: { about } }) => about.includes('差评') ? '写过差评' : '写过评价',
    // A score of 3 counts as 差评, a 4 no longer does. Without that word every published review
    // counts.
    whose: ({ store, shop, said: { about } }, days = EVER) => among(store.all(reviews, [{ shopId: shop.id, published: true }, during(reviews.createdAt, days)]).filter(({ score }) => !about.includes('差评') || score < 4)),
  },
  { said: /(?:留|填|登记)(?:过|了|下)?[^，,]{0,3}(?:电话|手机|号码)/, isNow: true, what: () => '留了电话', not: '没留电话', whose: () => ({ phone }) => Boolean(phone) },
  {
    // "要少糖的" are known by what the shop noted of them.
    said: asked => new RegExp(['标签', ...tagsIn(asked).map(({ name }) => name.replace(/[^\p{L}\p{N}]/gu, '.'))].join('|')), isNow: true,
    // When no known tag is named, the two to four characters before 标签 are told back: "有少糖标签的"
    // gives 少糖. Of several known tags only the first is told.
    what: asked => `标签里有“${tagsIn(asked)[0]?.name ?? /[^，,·贴打有的了]{2,4}(?=标签)/.exec(asked.said.about)?.[0] ?? ''}”`,
    whose: asked => among(asked.store.all(memberTags, { tagId: tagsIn(asked).map(({ id }) => id) })),
  },
  {
    // Without goods in the question this trait is never heard, so 买过 alone is left to the later
    // trait 消费过.
    said: ({ goods }) => goods && /(?:买|喝|点|订|吃)过(?!东西|[的，,·]|$)|(?:买|喝|点|订|吃)了?(?=·*[^，,]{2,6}的(?:人|客|会员))/, what: ({ goods }) => `买过${goods?.rows.length === 1 ? goods.rows[0].name : goods?.called ?? '东西'}`,
    whose({ store, shop, goods }, days = EVER) {
      const names = goods?.rows.map(({ name }) => name)
      // A bought title needs only to contain the product's name, so one with an addition behind
      // the name still counts. Without names, any visit with purchases does.
      return among(store.all(visits, { shopId: shop.id }).filter(({ day, purchases, bought }) => day >= days.from && day <= days.to && (names ? bought.some(({ title }) => names.some(name => title.includes(name))) : purchases)))
    },
  },
  { said: /(?:头一|第一)[回次]来?/, what: () => '头一回来', whose: ({ said: { days: [first] } }, days = first ?? EVER) => ({ firstPurchaseAt }) => Boolean(firstPurchaseAt) && isOn(firstPurchaseAt!, days) },
  { said: /(?:再|又)?(?:来过?了?)?第二[次回]|又来|再来/, what: (_, days) => days ? '来过' : '来过两次以上', whose: (asked, days) => days ? among(comingsOn(asked, days)) : ({ purchases }) => purchases > 1 },
  { said: /老客|[常熟]客(?!储)|老顾客|常来/, isNow: true, what: () => '常来', not: '不常来', whose: () => ({ purchases }) => purchases >= REGULAR },
  { said: /来?(?:消费|花|买)过(?:东西|钱)?|(?<=[没不未])(?:消费|花|买)了?(?:东西|钱)?(?!的钱)/, what: () => '消费过', whose: (asked, days) => member => purchased(member, asked, days).purchases > 0 },
  {
    said: /来过|(?<=[没不未](?:有|再|怎么|人|常)?)来(?:光顾)?(?![用 ])|来了(?!几|多少)|来(?:的(?=[人客会那里老，,]|$)|(?=·))|露过?面|光顾/, what: () => '来过',
    // Who "不来了" was there once.
    usual: ({ said: { about } }) => LATELY.test(about) ? lately(SLEEPS) : undefined,
    whose(asked, days) {
      // Where the question holds more than one stretch of days, its hours and weekdays are dropped
      // before comings are looked up.
      if (days) return among(comingsOn(asked.said.days.length > 1 ? asked.but({ hours: undefined, weekdays: undefined }) : asked, days))
      return ({ purchases }) => purchases > 0
    },
  },
]

/**
 * Kept as text to be put into larger patterns; it needs a group around it there, or its bars would
 * split the whole pattern.
 */
const WHEN = '什么时候|几时|哪天|几号'

/**
 * Joining time is negated so that the earliest member has the greatest value, as most expects:
 * -100 is above -200. 每次 divides all-time totals, even when days are given: 100 over 3 purchases
 * is 33, and no purchases give 0. The phone figure is a constant 0, there only for its text.
 */
const figures: Figure<ShopMember>[] = [
  { said: /每[次回]/, called: '每次', most: '每次花得最多', least: '每次花得最少', of: ({ spent, purchases }) => purchases ? Math.round(spent / purchases) : 0, tell: value => `每次${money(value)}` },
  { said: /久|没[^，,]{0,2}来/, asked: new RegExp(`多久没|(?:${WHEN})来|最后一?次`), called: '没来', most: '最久没来', least: '来得最近', of: daysAway, tell: value => value ? `${value}天没来` : '今天来过' },
  { said: /入会|加入|注册/, asked: new RegExp(`(?:${WHEN}).{0,2}(?:入|加|注册)`), called: '入会', most: '最早入会', least: '最晚入会', of: ({ joinedAt }) => -Date.parse(joinedAt), tell: (_, { joinedAt }) => `${dayText(dayOf(joinedAt))}入会` },
  { said: /余额|卡[里上]/, asked: /(?:余额|卡[里上])[^，,]{0,4}多少/, called: '卡里', unit: '元', most: '卡里钱最多', least: '卡里钱最少', of: balanceOf, tell: value => `卡里${money(value)}`, isSum: true },
  { said: /来得|[来跑].{0,2}[次回趟]|勤|常来|光顾|次数|来[过了]/, asked: /来.{0,2}(?:几|多少)[次回趟]/, called: '来过', unit: '次', most: '来得最多', least: '来得最少', of: (member, asked, days) => purchased(member, asked, days).purchases, tell: value => `${value}次` },
  { said: /领/, asked: /领了?(?:几|多少)张/, called: '领券', unit: '张', most: '领券最多', least: '领券最少', of: ({ memberId }, asked) => asked.store.count(claims, { memberId, couponId: couponsMeant(asked) }), tell: value => `领了${value}张` },
  { said: /电话|联系/, asked: /电话|联系/, called: '电话', most: '', least: '', of: () => 0, tell: (_, { phone }) => phone ?? '没留电话' },
  { said: /花|消费|买|钱/, asked: /(?:花|消费|买|付)[^，,]{0,3}(?:多少|几)/, called: '消费', unit: '元', most: '花得最多', least: '花得最少', of: (member, asked, days) => purchased(member, asked, days).spent, tell: money, isSum: true },
]

/** "老徐和陈叔谁来得勤": of several who are called so it is who comes most. */
function membersApart({ store, shop, said: { about } }: Asked): ShopMember[] {
  const called = new Map<string, ShopMember>()
  // Those who buy most come first, so they get a shared name before anybody else does.
  for (const member of membersOf(store, shop.id).sort((a, b) => b.purchases - a.purchases)) {
    const name = nameOf(store, member)
    // A name of four or more characters may also be called by its last two; shorter ones must
    // appear whole.
    const words = about.includes(name) ? name : name.length > 3 && about.includes(name.slice(-2)) ? name.slice(-2) : undefined
    // Words that contain, or lie within, words already taken are skipped, so one mention in the
    // question never stands for two members.
    if (words && ![...called.keys()].some(other => other.includes(words) || words.includes(other))) called.set(words, member)
  }
  // Back to the order of the question, as the loop went by purchases.
  return [...called].sort(([a], [b]) => about.indexOf(a) - about.indexOf(b)).map(([, member]) => member)
}

/**
 * When the question already has a member, index.ts lets this list answer only if named finds at
 * least two. The phone's last four digits help to tell members of the same name apart.
 */
export const ofMembers: Subject<ShopMember> = {
  named: membersApart,
  unit: '位', called: '会员', all: ({ store, shop }) => membersOf(store, shop.id), name: (member, { store }) => nameOf(store, member), tail: ({ phone }) => phone ? `尾号${phone.slice(-4)}` : undefined, traits, figures,
}
