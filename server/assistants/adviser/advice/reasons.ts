/** Why something went as it did: what the shop's own records tell, else what usually causes it, and then it is said so. */
import { gt, gte } from 'drizzle-orm'
import { figuresOf } from '../../../back-office/staff/figures'
import { products } from '../../../catalog/products/tables'
import { dayAfter, dayOf, startOf } from '../../../core/town-time'
import { staff } from '../../../identity/accounts/tables'
import { cardTemplates } from '../../../loyalty/cards/tables'
import { shopMembers } from '../../../loyalty/members/tables'
import { reviews } from '../../../messaging/reviews/tables'
import { isClaimable } from '../../../promotion/coupons/record'
import { campaigns } from '../../../promotion/redpackets/tables'
import { payments } from '../../../sales/payments/tables'
import { factsOf } from '../../advice/facts'
import { weekdayOf } from '../../records/asks'
import { during, money, sentences } from '../ability'
import { tellFigures } from '../figures'
import { nameOf } from '../named'
import { daysMeant, isMeant, lately, type Question } from '../question'
import { packetsOf } from '../tables/coupons'
import { averageBill, whyCoupons } from './coupon-reasons'
import { couponFor, regularsOf, tellSlow } from './figures'
import { weekly } from './opening'

const WHY = /为[什啥何么]|回事|认不认|[作算]数|(?:没|冇)响|[怎咋]么?(?:会|还|没|不(?!多)|都|老|总|这么|那么|就|越|突然|一直|回事)|(?:怎么|咋)(?![样办弄搞设改把让给才能去])[^，,]{0,14}?(?:没|冇|不(?!多)|少|差|旧|低|慢|(?<!\d)0|老是|总是)|原因|什么情况/

function whyPackets(asked: Question): string | undefined {
  if (/退/.test(asked.words)) return undefined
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
  if (/帖|动态/.test(asked.words)) return '多半是没有照片、开头不抓人。从居民首页的社区发，能带9张照片；第一句写最想让人知道的，中午和下班后发，看的人多。多少人看、多少人赞，在“AI自媒体”的“我的帖子”里。'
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

function whyNoCards(asked: Question): string | undefined {
  const { store, shop } = asked
  const [cheapest] = store.all(cardTemplates, [{ shopId: shop.id, listed: true }, gt(cardTemplates.price, 0)], { order: 'price' })
  if (!cheapest) return '现在没有在卖的卡，所以没人办。在商户中心点“卡模板管理”创建一张。'
  return `多半是一次要付的太多：最便宜的${cheapest.name}要${money(cheapest.price)}，平时一单才${averageBill(asked)}。愿意先存钱的是常客，买过5次以上的有${regularsOf(asked).length}位：结账时先问他们，或者加一张小一点的卡。`
}

/** What the shelf itself shows of it, beside the others. */
function whySlow(asked: Question): string | undefined {
  if (/库存|份数/.test(asked.words)) return STOCK
  const { store, shop, goods } = asked
  const [slow] = goods?.rows ?? []
  if (!slow && /新品|刚上|上新/.test(asked.words)) return '多半是客人还不知道：新东西排在后面，没人往下翻。在“商品分类”里单独建一类“新品”放到最前面，拍张照在“AI自媒体”发出来，老客来了送一小口尝。'
  if (!slow || !/[不没冇少差慢]/.test(asked.words)) return undefined
  const others = store.all(products, { shopId: shop.id, onSale: true, deletedAt: null }, { order: '-price' })
  const dearer = others.findIndex(({ id }) => id === slow.id)
  const seen = [!slow.onSale && '它下架了，客人买不到', !slow.pictures.length && '它还没有照片', !slow.description && '它没写介绍', dearer === 0 && `${money(slow.price)}，是店里最贵的`].filter(Boolean)
  return `${seen.length ? `多半是因为${seen.join('，')}` : `为什么没有记录：照片和介绍都有，${money(slow.price)}也不是店里最贵的`}。${tellSlow(asked)}`
}

/** Whoever misses members may have lost none. */
function whyFewMembers({ store, shop }: Question): string {
  const left = store.count(shopMembers, [{ shopId: shop.id }, gte(shopMembers.leftAt, startOf(dayAfter(dayOf(), -29)))])
  const { members } = factsOf(store, shop.id)
  return `${left ? `近30天有${left}位自己退出了` : '没有变少，近30天没有人退出'}。现在有${members}位会员。`
}

const STOCK = '库存是你自己填的数，卖出去不会自动减，卖完也不会自动下架。在“商品管理”点“编辑”改“库存”。'
const TODAY = '“今日预定”数的是今天下的单。昨天就下了、约在今天来拿的不算在里面，往下拉列表能看到。'

const HOURS = '显示营业还是休息，是按“店铺设置”里的营业时间自动变的：先看时间填对没有、点没点“保存修改”；都对，就请客人退出来，重新点进你的店。'
const OLD = /旧|老[的样]|原来的|以前的|没[变换更]|看不[到见]|没看[到见]|还[是显写]/

/** What is changed shows at once to whoever opens the page anew. */
const whyOld = ({ words }: Question): string | undefined => /库存|份数/.test(words) ? STOCK : /休息中|打烊/.test(words) ? HOURS : OLD.test(words)
  ? '多半是客人手机上还开着旧的那一页：请他退出来，重新点进你的店。还是旧的，就看看你改完有没有点“保存修改”，新商品有没有点“上架”；保存了，客人那边马上就是新的。' : undefined

/** "怎么收了0块" */
function whyNothing(asked: Question): string | undefined {
  const { store, shop, words } = asked
  if (!/(?<!\d)0[元块]|零[元块]|没收到钱/.test(words)) return undefined
  const found = store.all(payments, [{ shopId: shop.id, state: 'success' }, during(payments.paidAt, daysMeant(asked, '近30天'))], { order: '-paidAt' }).filter(payment => payment.amount <= payment.discount && isMeant(asked, payment.paidAt!))
  return found.length ? found.map(({ memberId, amount, discount }) => `${nameOf(store, { memberId: memberId! })}买了${money(amount)}的东西，用券抵了${money(discount)}，所以收了0元。`).join('') : undefined
}

/** "付了钱，我这边没响" */
const whySilent = (asked: Question): string | undefined => /响|声音|播报/.test(asked.words)
  ? `没响不等于没到账：“收款播报”那一页没开着、手机静音，都不响。看到账要看这里：${tellFigures(asked.instead('最近一笔收款')).text}` : undefined

/** "礼拜一老是没人" is of all of them. */
function whyWeekday(asked: Question): string | undefined {
  const day = /老是|总是|一直|每/.test(asked.words) && asked.said.days.find(({ weekdays }) => weekdays?.length === 1)
  if (!day) return undefined
  const usual = weekly(asked)
  const sums = Array.from({ length: 7 }, (_, at) => dayAfter(day.from, at)).map(one => ({ name: weekdayOf(one), ...usual(one) })).sort((a, b) => a.takings - b.takings)
  const place = sums.findIndex(({ name }) => name === weekdayOf(day.from))
  const own = sums[place]
  const other = sums.find(({ name }) => asked.said.days.some(({ from, weekdays }) => weekdays && from !== day.from && weekdayOf(from) === name))
  return `为什么没有记录，多半是大家的习惯。${own.name}近4周平均收${money(own.takings)}（${own.sales}笔），在一周里从少到多排第${place + 1}；${other ? `${other.name}${money(other.takings)}（${other.sales}笔）` : `最旺的是${sums.at(-1)!.name}，${money(sums.at(-1)!.takings)}`}。那天适合做会员日，或者轮休。`
}

const whyNoPhone = ({ words }: Question): string | undefined => /电话|手机号|号码/.test(words) ? '客人没同意把手机号给你，就看不到。请他下次来打开App，在你的店铺页面点一下授权；急着找他，在“精准营销”里单独发条站内信。' : undefined
const whyCruise = ({ words }: Question): string | undefined => /关|停/.test(words) ? '关掉以后就不再发了。客人现在收到的，多半是关掉以前发的，或者是“新人券”：那个要在商户中心的“新人券”里另外关。'
  : /(?:没|冇)(?:给|收到|送|发给)/.test(words) ? '多半是条件没到：生日是提前三天发，客人入会时填了生日才有；最近刚收到过的先不发。再看看“自动巡航”和那条规则是不是都开着。' : undefined
const whyDeadCode = ({ words }: Question): string | undefined => /扫/.test(words) ? '多半是那个员工的账号停用了，或者删掉重新加过：旧海报上的码就没用了。在“员工推广”点“启用”，或者重新打印一张“海报”。' : undefined

/** "评分只有4.4，明明都是好评" */
function whyScore({ store, shop, words }: Question): string | undefined {
  if (!/评分|分数|星/.test(words)) return undefined
  const scores = store.all(reviews, { shopId: shop.id, published: true }).map(({ score }) => score)
  const told = [5, 4, 3, 2, 1].flatMap(star => { const count = scores.filter(score => score === star).length; return count ? `${star}分${count}条` : [] })
  return scores.length ? `评分是所有评价平均出来的：${told.join('，')}，平均${Math.round(scores.reduce((all, score) => all + score, 0) / scores.length * 10) / 10}分。条数少，一条低的就拉下来；多几条5分就上去了。` : undefined
}

/** "小满为什么一个人都没拉到" */
function whyWorker({ store, shop, worker, words }: Question): string | undefined {
  const two = worker ? store.all(staff, { shopId: shop.id, removedAt: null }).filter(({ name }) => words.includes(name)).map(person => ({ ...person, brought: figuresOf(store, person).new_member_count })) : []
  if (two.length === 2) return `${two.map(({ name, scans, brought }) => `${name}的码被扫过${scans}次，入会${brought}位`).join('；')}。${two[0].scans === two[1].scans ? '' : '差在拿出来的次数：'}把“海报”放在手边，结账时说一句“扫一下就是会员”。`
  const person = worker && /[拉带推]/.test(words) ? store.first(staff, { shopId: shop.id, name: worker, removedAt: null }) : undefined
  if (!person) return undefined
  const { new_member_count: brought } = figuresOf(store, person)
  return `${worker}的推广码被扫过${person.scans}次，入会${brought}位。${person.scans ? '扫了没入会，多半是没人帮客人点完那一步' : '多半是码没拿出来'}：把“海报”打印出来放在手边，结账时说一句“扫一下就是会员”。${person.active ? '' : '这个账号已经停用了，码也扫不了。'}`
}

type Reason = (asked: Question) => string | undefined
const whyLate = ({ words }: Question): string | undefined => /多|少|对不上|不一样/.test(words)
  ? '两边的钟点不一样：微信一般晚一天才结算到银行，结算时先扣掉手续费和平台的那一份；客人付的现金和用卡扣的钱不进银行。差得多，照“今日收款”一笔一笔对。' : undefined
const UNREAD = '多半是没打开App：站内信在客人App的消息里，不是手机短信，关了“消息推送”就没有提示。标题先说好处，比如“送您一杯小的”，中午和傍晚发，看的人多。'
const ASLEEP = '“沉睡”就是超过60天没来消费的会员，来买一次就变回来。'

/** By the ability that would tell the bare figures, or the way. */
const reasons: Partial<Record<string, Reason>> = {
  coupons: whyCoupons, couponTrouble: whyCoupons, howCoupon: whyCoupons,
  packets: whyPackets, howPacket: whyPackets,
  asleep: asked => /显示|标着|写着/.test(asked.words) ? ASLEEP : whyAway(asked),
  fading: whyAway, onceOnly: whyAway, visits: whyAway,
  memberCards: asked => /[少不没]来|来得/.test(asked.words) ? whyAway(asked) : whyNoCards(asked),
  attract: asked => /卡/.test(asked.words) ? whyNoCards(asked) : undefined,
  members: asked => whyNoPhone(asked) ?? whyFewMembers(asked), newMembers: whyFewJoin, howMembers: whyNoPhone, howHelp: whyNoPhone,
  views: whyLookOnly, advice: asked => /浏览|收藏|关注|看的/.test(asked.words) ? whyLookOnly(asked) : whySlow(asked),
  goods: whySlow, worstGoods: whySlow,
  howGoods: asked => /取消/.test(asked.words) ? tellFigures(asked).text : whyOld(asked),
  howShop: whyOld, howRest: whyOld, howSeeShop: whyOld, appTrouble: whyOld,
  orders: ({ words }) => /首页|今日预定|显示/.test(words) ? TODAY : undefined,
  judge: asked => /老客|熟客|常客/.test(asked.words) ? whyAway(asked) : whyWeekday(asked),
  paid: asked => whyNothing(asked) ?? whySilent(asked), howBankCard: whyLate,
  reviews: whyScore, letters: () => UNREAD, cruise: whyCruise, howCruise: whyCruise, howStaff: whyDeadCode,
}

/** "珍珠奶茶卖得好，为什么抹茶没人点" asks of the latter. */
function clauseOf(asked: Question): Question {
  const clause = asked.words.split(/[，,]/).find(part => WHY.test(part))
  const alone = clause && asked.instead(clause)
  return alone && alone.goods ? alone : asked
}

const NO_PHONE = /(?:留|没写|没有?)(?:了|下)?(?:电话|手机号|号码)/

/** None where the records that answer know more of it than this. */
export function whyOf(name: string, asked: Question): string | undefined {
  if (!WHY.test(asked.words)) return undefined
  return whyWorker(asked) ?? (NO_PHONE.test(asked.words) ? whyNoPhone(asked) : reasons[name]?.(clauseOf(asked)))
}
