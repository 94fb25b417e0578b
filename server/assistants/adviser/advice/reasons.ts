/** Why something went as it did: what the shop's own records tell, else what usually causes it, and then it is said so. */
import { gt, gte } from 'drizzle-orm'
import { figuresOf } from '../../../back-office/staff/figures'
import { products } from '../../../catalog/products/tables'
import { dayAfter, dayOf, startOf } from '../../../core/town-time'
import { staff } from '../../../identity/accounts/tables'
import { cardTemplates } from '../../../loyalty/cards/tables'
import { membersOf } from '../../../loyalty/members/membership'
import { shopMembers } from '../../../loyalty/members/tables'
import { reviews } from '../../../messaging/reviews/tables'
import { isClaimable } from '../../../promotion/coupons/record'
import { campaigns } from '../../../promotion/redpackets/tables'
import { payments } from '../../../sales/payments/tables'
import { factsOf } from '../../advice/facts'
import { weekdayOf } from '../../records/asks'
import { during, money, sentences } from '../ability'
import { tellFigures } from '../figures'
import type { Telling } from '../fixed'
import { nameOf } from '../named'
import { daysMeant, isMeant, lately, type Question } from '../question'
import { packetsOf } from '../tables/coupons'
import { averageBill, couponReasons } from './coupon-reasons'
import { couponFor, regularsOf, tellSlow } from './figures'
import { weekly } from './opening'

function whyPackets(asked: Question): string {
  const { store } = asked
  const open = packetsOf(asked).find(coupon => isClaimable(coupon) && store.has(campaigns, { couponId: coupon.id, closedAt: null }))
  if (!open) return '现在没有正在发的红包，所以没人领。在商户中心点“红包管理”→“发红包”。'
  const { radius } = store.first(campaigns, { couponId: open.id })!
  return `正在发的已经领了${open.claimed}个，还剩${open.total - open.claimed}个。要在${radius / 1000}公里以内、打开App才看得到，每个${money(open.value)}。领得慢，就把距离放远一点，或者每个多放一点。`
}

/** Nobody writes down why they stay away; what may have annoyed them stands in the reviews. */
function whyAway(asked: Question): string {
  const { asleep, members } = factsOf(asked.store, asked.shop.id)
  return `客人为什么不来，没有记录，要问他们自己。能看到的：${members}位会员里${asleep ? `有${asleep}位` : '没有人'}超过60天没来；${tellFigures(asked.instead('差评有哪些')).text}在“生意Marrowind”→“标签”→“精准营销”里问一句“好久不见”，比猜管用。`
}

/** Whoever looks may buy at the counter. */
function whyLookOnly(asked: Question): string {
  const { store, shop } = asked
  const { orders } = factsOf(store, shop.id).week
  const paid = store.count(payments, [{ shopId: shop.id, state: 'success' }, during(payments.paidAt, lately(7))])
  const bare = store.all(products, { shopId: shop.id, onSale: true, deletedAt: null }).filter(({ pictures }) => !pictures.length)
  return sentences(
    `多半是看完直接到店里买：近7天在App里下单的有${orders}单，到店扫码付的有${paid}笔。`, `页面一共被看过${shop.viewCount}次，谁看了没买，没有记录。`,
    bare.length && `${bare.length}款商品还没有照片，先补上。`, `想让人当场就下单，放一张${couponFor(asked)}到广场，写明“提前订，到店就拿”。`,
  )
}

function whyFewJoin({ store, shop }: Question): string {
  const { week, before } = factsOf(store, shop.id)
  return `多半是没人请他们扫码：客人要扫员工的推广码才会入会。近7天新增${week.newMembers}位，前7天${before.newMembers}位。把“员工推广”里的海报放在收银台，结账时说一句“扫一下就是会员”。`
}

function whyNoCards(asked: Question): string {
  const { store, shop } = asked
  const [cheapest] = store.all(cardTemplates, [{ shopId: shop.id, listed: true }, gt(cardTemplates.price, 0)], { order: 'price' })
  if (!cheapest) return '现在没有在卖的卡，所以没人办。在商户中心点“卡模板管理”创建一张。'
  return `多半是一次要付的太多：最便宜的${cheapest.name}要${money(cheapest.price)}，平时一单才${averageBill(asked)}。愿意先存钱的是常客，买过5次以上的有${regularsOf(asked).length}位：结账时先问他们，或者加一张小一点的卡。`
}

/** What the shelf itself shows of it, beside the others. */
function whySlow(asked: Question): string | undefined {
  const { store, shop } = asked
  // "珍珠奶茶卖得好，抹茶怎么没人点" asks of the latter.
  const slow = asked.words.split(/[，,]/).map(clause => asked.instead(clause).goods?.rows[0]).findLast(Boolean)
  if (!slow) return undefined
  const others = store.all(products, { shopId: shop.id, onSale: true, deletedAt: null }, { order: '-price' })
  const dearer = others.findIndex(({ id }) => id === slow.id)
  const seen = [!slow.onSale && '它下架了，客人买不到', !slow.pictures.length && '它还没有照片', !slow.description && '它没写介绍', dearer === 0 && `${money(slow.price)}，是店里最贵的`].filter(Boolean)
  return `${seen.length ? `多半是因为${seen.join('，')}` : `为什么没有记录：照片和介绍都有，${money(slow.price)}也不是店里最贵的`}。${tellSlow(asked.instead(slow.name))}`
}

/** Whoever misses members may have lost none. */
function whyFewMembers({ store, shop }: Question): string {
  const left = store.count(shopMembers, [{ shopId: shop.id }, gte(shopMembers.leftAt, startOf(dayAfter(dayOf(), -29)))])
  const { members } = factsOf(store, shop.id)
  return `${left ? `近30天有${left}位自己退出了` : '没有变少，近30天没有人退出'}。现在有${members}位会员。`
}

function whyNoReviews({ store, shop }: Question): string | undefined {
  if (store.has(reviews, { shopId: shop.id, published: true })) return undefined
  const buyers = membersOf(store, shop.id).filter(({ purchases }) => purchases).length
  return `多半是没人开口请他们写：${buyers ? `来买过的会员有${buyers}位，` : ''}评价一条也没有。客人满意的时候说一句：“麻烦您在App里给我们写一句。”`
}

const whyNoGoods = ({ store, shop }: Question): string | undefined => store.has(products, { shopId: shop.id, deletedAt: null }) ? undefined : '还没有建过商品：在商户中心点“AI建品”，拍张照、说一句名字和价钱就能建好。'

/** "怎么收了0块" */
function whyNothing(asked: Question): string | undefined {
  const { store, shop } = asked
  const found = store.all(payments, [{ shopId: shop.id, state: 'success' }, during(payments.paidAt, daysMeant(asked, '近30天'))], { order: '-paidAt' }).filter(payment => payment.amount <= payment.discount && isMeant(asked, payment.paidAt!))
  return found.length ? found.map(({ memberId, amount, discount }) => `${nameOf(store, { memberId: memberId! })}买了${money(amount)}的东西，用券抵了${money(discount)}，所以收了0元。`).join('') : undefined
}

/** "付了钱，我这边没响" */
const whySilent = (asked: Question): string => `没响不等于没到账：“收款播报”那一页没开着、手机静音，都不响。看到账要看这里：${tellFigures(asked.instead('最近一笔收款')).text}`

/** "礼拜一老是没人" is of all of them. */
function whyWeekday(asked: Question): string | undefined {
  const day = asked.said.days.find(({ weekdays }) => weekdays?.length === 1)
  if (!day) return undefined
  const usual = weekly(asked)
  const sums = Array.from({ length: 7 }, (_, at) => dayAfter(day.from, at)).map(one => ({ name: weekdayOf(one), ...usual(one) })).sort((a, b) => a.takings - b.takings)
  const place = sums.findIndex(({ name }) => name === weekdayOf(day.from))
  const own = sums[place]
  const other = sums.find(({ name }) => asked.said.days.some(({ from, weekdays }) => weekdays && from !== day.from && weekdayOf(from) === name))
  return `为什么没有记录，多半是大家的习惯。${own.name}近4周平均收${money(own.takings)}（${own.sales}笔），在一周里从少到多排第${place + 1}；${other ? `${other.name}${money(other.takings)}（${other.sales}笔）` : `最旺的是${sums.at(-1)!.name}，${money(sums.at(-1)!.takings)}`}。那天适合做会员日，或者轮休。`
}

/** "评分只有4.4，明明都是好评" */
function whyScore({ store, shop }: Question): string | undefined {
  const scores = store.all(reviews, { shopId: shop.id, published: true }).map(({ score }) => score)
  const told = [5, 4, 3, 2, 1].flatMap(star => { const count = scores.filter(score => score === star).length; return count ? `${star}分${count}条` : [] })
  return scores.length ? `评分是所有评价平均出来的：${told.join('，')}，平均${Math.round(scores.reduce((all, score) => all + score, 0) / scores.length * 10) / 10}分。条数少，一条低的就拉下来；多几条5分就上去了。` : undefined
}

/** "小满为什么一个人都没拉到" */
function whyWorker({ store, shop, worker, words }: Question): string | undefined {
  const two = worker ? store.all(staff, { shopId: shop.id, removedAt: null }).filter(({ name }) => words.includes(name)).map(person => ({ ...person, brought: figuresOf(store, person).new_member_count })) : []
  if (two.length === 2) return `${two.map(({ name, scans, brought }) => `${name}的码被扫过${scans}次，入会${brought}位`).join('；')}。${two[0].scans === two[1].scans ? '' : '差在拿出来的次数：'}把“海报”放在手边，结账时说一句“扫一下就是会员”。`
  const person = worker && store.first(staff, { shopId: shop.id, name: worker, removedAt: null })
  if (!person) return undefined
  const { new_member_count: brought } = figuresOf(store, person)
  return `${worker}的推广码被扫过${person.scans}次，入会${brought}位。${person.scans ? '扫了没入会，多半是没人帮客人点完那一步' : '多半是码没拿出来'}：把“海报”打印出来放在手边，结账时说一句“扫一下就是会员”。${person.active ? '' : '这个账号已经停用了，码也扫不了。'}`
}

/** By the questions that name them. */
export const reasons = {
  怎么一个评价都没有: whyNoReviews, 店里怎么没有商品: whyNoGoods,
  ...couponReasons, 红包怎么没人抢: whyPackets, 老客怎么都不来了: whyAway, 怎么没人入会: whyFewJoin, 怎么没人办卡: whyNoCards, 会员怎么变少了: whyFewMembers,
  '看的人多，买的人少': whyLookOnly, 商品名怎么没人买: whySlow, 怎么有一笔收了0块: whyNothing, '客人说付了钱，我这边没响': whySilent, 周一怎么老是没人: whyWeekday, 评分怎么掉了: whyScore, 员工怎么一个人都没拉到: whyWorker,
  怎么标着沉睡: '“沉睡”就是超过60天没来消费的会员，来买一次就变回来。',
  为什么看不到客人的手机号: '客人没同意把手机号给你，就看不到。请他下次来打开App，在你的店铺页面点一下授权；急着找他，在“精准营销”里单独发条站内信。',
  帖子怎么没人看: '多半是没有照片、开头不抓人。从居民首页的社区发，能带9张照片；第一句写最想让人知道的，中午和下班后发，看的人多。多少人看、多少人赞，在“AI自媒体”的“我的帖子”里。',
  给会员发消息为什么没人回: '多半是没打开App：站内信在客人App的消息里，不是手机短信，关了“消息推送”就没有提示。标题先说好处，比如“送您一杯小的”，中午和傍晚发，看的人多。',
  首页的今日预定怎么是0: '“今日预定”数的是今天下的单。昨天就下了、约在今天来拿的不算在里面，往下拉列表能看到。',
  新品怎么没人买: '多半是客人还不知道：新东西排在后面，没人往下翻。在“商品分类”里单独建一类“新品”放到最前面，拍张照在“AI自媒体”发出来，老客来了送一小口尝。',
  海报上的码怎么扫不了: '多半是那个员工的账号停用了，或者删掉重新加过：旧海报上的码就没用了。在“员工推广”点“启用”，或者重新打印一张“海报”。',
  '自动发的关了，怎么还在发': '关掉以后就不再发了。客人现在收到的，多半是关掉以前发的，或者是“新人券”：那个要在商户中心的“新人券”里另外关。',
  生日券怎么没发给客人: '多半是条件没到：生日是提前三天发，客人入会时填了生日才有；最近刚收到过的先不发。再看看“自动巡航”和那条规则是不是都开着。',
} satisfies Record<string, Telling>
