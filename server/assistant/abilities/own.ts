/** What a resident has in the town: his orders, coupons, cards and money, from his own records. */
import { sql } from 'drizzle-orm'
import { couponValueText } from '../../../src/utils/coupon'
import type { Member } from '../../accounts/tables'
import { standingOf } from '../../cards/record'
import { cards } from '../../cards/tables'
import { couponValue, heldCoupon } from '../../coupons/record'
import { claims } from '../../coupons/tables'
import { footprints } from '../../footprints/tables'
import { periodIn } from '../../hearing/period'
import { shopMembers } from '../../members/tables'
import { inYuan } from '../../money/amounts'
import { balanceOf, purseOf } from '../../money/ledger'
import { whenText } from '../../orders/in-words'
import { type Order, orders } from '../../orders/tables'
import { type Bought, boughtBy } from '../../purchases/list'
import { growthOf } from '../../resident-center/growth'
import { shops } from '../../shops/tables'
import type { Store } from '../../store'
import { dayAfter, dayOf, startOf } from '../../town-time'
import type { Answer } from '../answer'
import type { Asker } from '../asker'
import { shopsNamed } from '../names'
import { asks, calls, opens } from '../suggestions'
import type { Ability } from './ability'

const FEW = 3

type Own = Asker & { member: Member }

/** Guests have nothing of their own yet. */
const own = (asked: string, answer: (asker: Own, question: string) => Answer): Ability => ({
  asked,
  answer: (asker, question) => asker.member && !asker.member.guestDevice ? answer(asker as Own, question)
    : { text: '登录以后，你的订单、券、会员卡和余额我都能帮你查。', suggestions: [opens('去登录', '/pages/login/login')] },
})

const myOrders = opens('我的订单', '/pages/my/my-order')
const shopCalled = (store: Store, shopId: number) => store.find(shops, shopId)?.name ?? '一家店'

/** Those to come first, then those whose day has passed. */
function booked({ store, member }: Own): Order[] {
  const waiting = store.all(orders, { memberId: member.id, state: 'booked' }, { order: 'day' })
  const isLate = ({ day }: Order) => Boolean(day && day < dayOf())
  return [...waiting.filter(order => !isLate(order)), ...waiting.filter(isLate).reverse()]
}

const orderWords = (store: Store, order: Order) =>
  `${whenText(order) || '时间待定'}，${shopCalled(store, order.shopId)}${order.lines.length ? `的${order.lines.map(({ name }) => name).join('、')}` : ''}，核销码${order.verifyCode}`

const callShops = (store: Store, list: Order[]) => [...new Set(list.map(({ shopId }) => shopId))].flatMap(id => {
  const shop = store.find(shops, id)
  return shop?.phone ? calls(shop.name, shop.phone) : []
})

function tellOrders(asker: Own, advice = ''): Answer {
  const { store } = asker
  const list = booked(asker)
  if (!list.length) return { text: `你现在没有等着的订单或预约。${advice}`, suggestions: [myOrders] }
  return {
    text: `你有${list.length}个没用的预约：${list.slice(0, FEW).map(order => `\n· ${orderWords(store, order)}`).join('')}\n${advice}`.trim(),
    suggestions: [opens('看订单', list.length > 1 ? '/pages/my/my-order' : `/pages/my/my-order-detail?id=${list[0].id}`), ...callShops(store, list)],
  }
}

function tellCoupons({ store, member }: Own): Answer {
  const now = new Date().toISOString()
  const held = store.all(claims, { memberId: member.id, usedAt: null }, { order: 'validUntil' })
    .flatMap(claim => {
      const coupon = heldCoupon(store, claim)
      return coupon && coupon.kind !== 5 && (!claim.validUntil || claim.validUntil > now) ? [{ claim, coupon }] : []
    })
  if (!held.length) return { text: '你现在没有能用的优惠券，领几张再去更划算。', suggestions: [asks('今天有什么优惠'), opens('我的优惠券', '/pages/my/my-coupon')] }
  const lines = held.slice(0, FEW).map(({ claim, coupon }) => `\n· ${coupon.title}（${couponValueText({ discount_type: coupon.kind, discount_value: couponValue(coupon) })}），${coupon.shopId ? shopCalled(store, coupon.shopId) : '全城通用'}，${claim.validUntil ? `${dayOf(claim.validUntil)}到期` : '一直有效'}`)
  return { text: `你有${held.length}张能用的券，先到期的在前：${lines.join('')}`, suggestions: [opens('我的优惠券', '/pages/my/my-coupon'), asks('券怎么用')] }
}

/** "松竹推拿的卡" asks for the cards of one shop. */
const shopIn = ({ town }: Own, question: string) => shopsNamed(town, question).at(0)?.shop

function tellCards(asker: Own, question: string): Answer {
  const { store, member } = asker
  const all = store.all(cards, { memberId: member.id }, { order: '-id' }).map(card => ({ card, ...standingOf(card) }))
  const there = all.filter(({ card }) => card.shopId === shopIn(asker, question)?.id)
  const held = there.length ? there : all
  const joined = store.all(shopMembers, { memberId: member.id, leftAt: null }).map(({ shopId }) => shopCalled(store, shopId))
  const clubs = joined.length ? `你是${joined.slice(0, 5).join('、')}${joined.length > 5 ? `等${joined.length}家店` : ''}的会员。` : '你还没有加入店铺的会员。'
  if (!held.length) return { text: `${clubs}还没有办会员卡。`, suggestions: [opens('已入会商家', '/pages/my/my-memberships'), opens('我的会员卡', '/pages/my/my-cards')] }
  const lines = held.slice(0, 4).map(({ card, status, text }) =>
    `\n· ${shopCalled(store, card.shopId)}的${card.name}：${status === 1 ? [card.kind === 1 ? `余额${inYuan(card.balance)}元` : card.kind === 2 ? `剩${card.usesLeft}次` : '期限内不限次', card.expiresAt && `${dayOf(card.expiresAt)}到期`].filter(Boolean).join('，') : text}`)
  return { text: `你有${held.length}张会员卡：${lines.join('')}\n${clubs}`, suggestions: [opens('我的会员卡', '/pages/my/my-cards'), opens('已入会商家', '/pages/my/my-memberships')] }
}

function tellSpending(asker: Own, question: string): Answer {
  const { store, member } = asker
  const shop = shopIn(asker, question)
  const all = boughtBy(member.id, shop?.id)
  const { name, from, to } = periodIn(question, { usual: '近30天', opened: dayOf(member.createdAt) })
  const bought = store.db.all<Bought>(sql`select * from (${all}) where at >= ${startOf(from)} and at < ${startOf(dayAfter(to, 1))} order by at desc`)
  const [last] = bought.length ? bought : store.db.all<Bought>(sql`select * from (${all}) order by at desc limit 1`)
  const lastWords = last ? `最近一次是${dayOf(last.at)}在${shopCalled(store, last.shopId)}，${inYuan(last.amount)}元。` : ''
  return {
    text: `${name}你${shop ? `在${shop.name}` : ''}消费了${bought.length}次，一共${inYuan(bought.reduce((sum, { amount }) => sum + amount, 0))}元。${lastWords}`,
    suggestions: [opens('交易记录', '/pages/payment/records'), opens('消费足迹', '/pages/my/footprint-merchants')],
  }
}

export const ownThings = {
  orders: own(
    `查一下我的订单/我的订单到哪了/我的订单在哪/我有什么预约/我昨天买的东西怎么还没送来/我订的几点/我的预约是什么时候/我订的蛋糕好了吗/东西还没到/我下的单怎么没反应/什么时候送到/我约的师傅什么时候来/我买的东西在哪看/师傅怎么还没来/我订的火锅是几点/我约的是几点来着/查一下我的预约/我订的东西怎么还没到
      外卖到哪了/明天我约了什么/我的核销码是多少/取货码在哪/预约成功了吗/我有没有订座位/我的单子怎么还没发货/今天我有预约吗
      预约码找不到了/昨天付了款没拿到东西/我下的单商家怎么不理我/付了钱没给我东西/核销码在哪看/预约码在哪/下了单没人理/我买的东西没收到/我订的东西什么时候好
      我约了明天的保洁几点来着/我订了蛋糕几点能拿/我约的理发是几点/订单怎么还没动静/我约了谁/我约的时间是几点
      我买的蛋糕做好没/我的单子到哪一步了/昨天下的单还没送/查订单/订单状态/我预约的保洁是哪天/我的预约还在不在/店家接单了吗/预约有没有成功/我约了几点的推拿/订的花送到了没/外卖怎么还不来/师傅到哪了/我昨天预约的师傅没来/说好十点来的师傅呢/约的阿姨没来人/核销码发我一下/我有几个订单/没用的订单有哪些/买了东西没发货/我订了几点的位子
      我今天约了谁/帮我看看订单好了没/我下的单在哪里看/我的订单不见了/预约记录在哪/我约的搬家是哪天/催一下我的单/店家怎么还没联系我
      我的预约二维码在哪
      上次那个师傅电话多少`,
    asker => tellOrders(asker, booked(asker).length ? '没送来、没人来的，打电话问店家最快。' : ''),
  ),
  cancel: own(
    `怎么取消订单/取消预约/怎么退订/我不去了怎么取消/订单不想要了/把预约取消掉/帮我取消预订/订错了怎么取消/预约能取消吗/不想去了怎么取消/临时有事去不了了
      预约填错人数了/预约人数写错了/预约时间能改吗/怎么改预约时间/我想把预约改到明天/订单怎么修改/改一下预约/换个时间预约/预约改期/预约能改时间不/我想晚点去能改吗/订座人数改一下
      订单取消不了/我要取消/怎么取消预约/帮我把明天的预约取消/把昨天的单取消/预约了不想去/改个时间行不行/预约能推迟吗/提前一天能取消吗/取消要扣钱吗/给我取消昨天的预约/下错单了/重复下单了怎么取消/定错时间了/订单能改吗/我要改期/约的时间来不及了/能晚半小时去吗/人数从四个改成六个
      订错日子了/约错时间了
      明天约的保洁能推迟吗/约好的搬家能改期吗/我约的理发想改天
      订的蛋糕能改成晚上拿吗/订的花能改时间送吗`,
    asker => tellOrders(asker, 'App里还不能自己取消或改时间，打电话和店家说一声就行。'),
  ),
  refund: own(
    `我要退款/怎么退款/退的钱什么时候到/东西坏了能退吗/怎么退货/钱退了没有/不满意能退吗/买错了可以退吗/退款多久到账/我要退钱/订单取消了钱退哪里/付错钱了怎么办/钱扣了没到账/扣了两次钱/充进去的钱能退吗/会员卡能退吗/东西买错了能退吗/水果是坏的能赔吗/衣服不合适能换吗
      衣服买大了能换吗/买小了能换吗/买的鞋不合脚能换吗/尺码不对能换吗
      微信付了两遍钱/多付了钱/付重复了/扣了我两次/付了钱商家说没收到/充的钱想退/搬家东西弄坏了赔不赔/衣服洗坏了谁赔/头发剪坏了能退钱吗/卡不想要了能退吗/退款要几天/钱什么时候退回来/申请退款/商家不给退钱怎么办/没去成钱退不退/商家少给我东西了/东西送错了/少送了一样/买的水果是烂的/东西不新鲜能退吗/东西有问题找谁/办的卡想退掉
      店关门了卡里的钱怎么办/能不能退一半/券买了不想用能退吗/想换个大一号的
      修完又坏了找谁/买的苹果烂了/花谢了能赔吗/刚修好又坏了/刚买的就坏了
      昨天修的空调又坏了/刚装的灯又不亮了
      卖我的牛奶好像坏了/昨天那家奶茶店给我少放了东西/买回来就是坏的/东西是坏的/给我少放了/办的卡老板跑了
      收到的蛋糕压坏了/扣了钱但订单没成功/钱扣了单没下成/收到就是坏的/衣服洗缩水了
      订单怎么退/单子怎么退掉`,
    asker => {
      const list = booked(asker)
      return { text: '退款、换货要和店家说：打开那张订单点“联系商家”，或者直接打电话。钱会原路退回，扣错的先看交易记录里有没有两笔。', suggestions: [myOrders, opens('交易记录', '/pages/payment/records'), ...callShops(asker.store, list)] }
    },
  ),
  coupons: own(
    `我的优惠券在哪里看/我的券快过期了没/我有几张券/我领的券在哪/我有哪些优惠券/领到的券去哪了/我的卡包在哪/我的券还能用吗/券什么时候到期/我领的优惠券找不到了/快过期的券有吗/我领的券能用到几号/我的券快到期了吧/我还有几张券没用/我手里有什么券/看看我的优惠券
      领了在哪看/领完在哪里/领的券放哪了/哪张券快到期了
      我的券/看看我有什么券/我领过哪些券/有没有券快过期了/我的优惠券还有几天/券包在哪/昨天领的券呢/领的券怎么不见了/我的团购券在哪/卡券在哪里/我还有没有没用的券/券放哪里了/帮我看看有没有券能用
      我领的红包用了没/我领的券用了没`,
    tellCoupons,
  ),
  cards: own(
    `我有哪些会员卡/我办过哪些卡/我卡里还有多少钱/会员卡余额多少/会员卡在哪看/我的次卡还剩几次/我的卡什么时候过期/我办的卡在哪/卡里的钱还剩多少/我是哪家店的会员/我的会员还有几天到期/推拿卡还能用几次/在理发店充的钱还剩多少/我是哪些店的会员/我在哪些店办了卡/我卡里还剩多少钱/健身卡还有多久到期
      推拿卡快过期没/我在松竹的卡还有多少钱/洗头卡还有几次/我卡快到期了吗
      我是不是会员/我是这家店的会员吗/我卡里有多少钱/查一下会员卡/洗头的卡还有几次/我办的那张卡还能用吗/储值卡还有钱吗/次卡剩几次/我的卡包/会员卡找不到了/我的会员卡丢了怎么办/会员卡号是多少/我有没有办过卡/看看我的会员卡/我的卡是不是过期了/上次充的钱用完没
      我还剩多少钱/我在那里还剩多少钱/我的卡能给别人用吗`,
    tellCards,
  ),
  balance: own(
    `我余额多少/余额怎么用/余额怎么提现/我的零钱在哪/钱包里有多少钱/账户里还有多少钱/余额在哪看/零钱怎么取出来/余额有多少能提现吗/红包怎么提现/红包能取出来吗/红包的钱在哪看/我的红包去哪了/我的红包还没到账/领了红包没收到钱/抢到的红包怎么用/红包怎么用/领的红包在哪
      红包的钱怎么花/余额怎么花
      我有多少钱/我账上还有钱吗/零钱还剩多少/看下余额/钱包在哪里/余额能干嘛/红包到哪去了/红包里的钱能提出来吗/怎么把钱提到微信/余额能不能转给别人/零钱能用来付款吗/领的红包多少钱/余额为什么少了/钱怎么提出来`,
    ({ store, member }) => ({
      text: `你的零钱余额是${inYuan(balanceOf(store, purseOf('member', member.id)))}元。领到的红包都在里面，在店里付款时可以直接抵扣，不能提现。`,
      suggestions: [opens('余额明细', '/pages/my/balance-detail'), asks('今天有红包吗')],
    }),
  ),
  points: own(
    `我有多少积分/我的积分能干嘛/积分有什么用/积分怎么用/积分怎么来的/怎么签到/积分换什么/我的等级是多少/怎么升级会员等级/积分可以换东西不/积分能抵钱吗
      我积分多少/积分在哪看/怎么攒积分/等级怎么升/我是什么等级/积分会过期吗/成长值是什么/签到有什么用/积分兑换在哪/怎么赚积分`,
    ({ store, member }) => {
      const { points, current, next, target } = growthOf(store, member.id).level
      return { text: `你有${points}积分，等级是${current.name}${next ? `，到${target}分升为${next.name}` : ''}。消费1元得1分，发帖、评论和评价也有；积分只算等级，暂时不能换东西。`, suggestions: [opens('会员档案', '/pages/my/member-profile')] }
    },
  ),
  spending: own(
    `我这个月花了多少钱/消费记录在哪/账单在哪看/我上次去的是哪家店/去过的店在哪看/付款记录怎么查/我买过什么/上次吃饭花了多少/我花了多少钱/我这个月花了多少/今年我一共消费多少/我最近去过哪些店/我常去哪家店/昨天付了多少钱/我的交易记录
      我一共去过多少家店/我去过几家店
      我这周花了多少钱/查一下我的账/我今年花了多少/上次在藕香人家花了多少/我最近一次消费是什么时候/我想看我以前去过的店/上次去的那家店叫什么/我在哪消费过/看看我的账单/我花钱最多的是哪家/昨天买东西花了多少/流水在哪看/付款记录/我前几天吃的那家店是哪家/我的足迹在哪
      这个月我去了几次/我去过几次
      上回吃的那家火锅叫啥/上次去的店叫什么来着/我上次在哪吃的`,
    tellSpending,
  ),
  reviewing: own(
    `怎么写评价/在哪评价/怎么给店家打分/我想给个差评/怎么评论/我想给好评/吃完怎么评价/评价在哪里写
      怎么给店家差评/怎么写差评/想给个好评在哪写/我要吐槽这家店
      怎么评价/给这家店打五星/写评论在哪/评价店家/我要评价/想夸夸这家店/怎么发评价/评价可以改吗/怎么删评价/吃得不满意想评价/在哪里给评分`,
    ({ store, member }) => {
      const visited = store.all(footprints, { memberId: member.id }, { order: '-lastAt', limit: FEW }).flatMap(({ shopId }) => store.find(shops, shopId) ?? [])
      return {
        text: visited.length ? '点一下要评价的店，就能打分、写几句。' : '去过店里、付过款以后，就能在这里写评价。',
        suggestions: visited.map(({ id, name }) => opens(`评价${name}`, `/pages/mall/review-create?business_id=${id}&business_name=${encodeURIComponent(name)}`)),
      }
    },
  ),
}
