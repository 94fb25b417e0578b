/** What a shop can put on: for a festival, to clear the shelf, to be talked about. */
import type { Product } from '../../../catalog/products/tables'
import { coupons } from '../../../promotion/coupons/tables'
import { type Abilities, money, sentences } from '../ability'
import { says } from '../fixed'
import type { Question } from '../question'
import { festivalIn, guestsIn, inSeason, tellDays } from './festivals'
import { budgetIn } from './measures'
import { judgeOffer } from './offers'
import { couponTerms, onShelf } from './usual'

/** The two that sell best together, for no more than they want to take: "两百块以内的花束套餐". */
function pairIn(asked: Question, most = Infinity): Product[] {
  const all = [...new Map([...asked.goods?.rows ?? [], ...inSeason(asked, asked.words), ...onShelf(asked)].map(product => [product.id, product])).values()]
  const pairs = all.flatMap((one, at) => all.slice(at + 1).map(other => [one, other]))
  return pairs.find(([one, other]) => one.price + other.price <= most * 100) ?? all.slice(0, 1)
}

const nameAndPrice = ({ name, price }: Product) => `${name}（${money(price)}）`

export function tellBasket(asked: Question): string {
  const most = budgetIn(asked.words)
  const pair = pairIn(asked, most)
  const full = pair.reduce((sum, { price }) => sum + price, 0)
  if (pair.length < 2) return '先多上几样商品，才好搭成套餐。'
  return `${pair.map(nameAndPrice).join('加')}搭成一份：分开买${money(full)}，卖${money(Math.round(full * 0.93 / 100) * 100)}，客人才愿意一起拿。在“AI建品”里建。`
}

/** "一个人不超过二十块" */
function tellPresent(asked: Question): string {
  const most = budgetIn(asked.words) ?? Infinity
  const present = onShelf(asked).find(({ price }) => price <= most * 100)
  return `送自己店里的东西最划算，比如${present ? nameAndPrice(present) : '下次来送一小份'}：成本低，客人还得再来拿。要送外面买的，就送天天用得上的，鸡蛋、纸巾都比摆设强。`
}

/** A bundle around what sells best; for guests of one kind, the smallest thing beside it for half. */
function mainOf(asked: Question): string {
  const [best, next] = pairIn(asked)
  const guests = guestsIn(asked.words)
  const [small] = onShelf(asked).toSorted((a, b) => a.price - b.price)
  if (!next) return ''
  return guests && small.id !== best.id ? `${guests}买一份${best.name}，${nameAndPrice(small)}只收一半，写在门口；再` : `${best.name}和${next.name}搭成一份套餐，`
}

/** … and a coupon that ends soon, for no more than they can spend. */
function proposeCampaign(asked: Question): string {
  const { words, said: { hours, days } } = asked
  const name = festivalIn(words)
  const only = hours?.name ?? days.map(({ name }) => /周[末一二三四五六日]$/.exec(name)?.[0]).find(Boolean)
  const budget = budgetIn(words)
  const { least, off } = couponTerms(asked)
  return sentences(
    /要不要|搞不搞|有没?有?必要|参加吗|该不该|好不好|行不行|值/.test(words) && '可以小搞一下，不用花大钱。',
    name && tellDays(words), `${name ?? ''}可以这样搞：${mainOf(asked)}配一张三到七天的限时券，减一成左右`, only && `，写明只在${only}用`, '。',
    budget && `最多让出${budget}元：券做“满${least}减${off}”，“发行总量”填${Math.floor(budget / off)}张，用完也超不了。`, '在商户中心点“优惠券”创建，再发条站内信告诉老客。',
  )
}

/** As many as were taken of the last one. */
function tellHowMany({ store, shop }: Question): string {
  const last = store.all(coupons, { shopId: shop.id }, { order: '-id' }).find(({ claimed }) => claimed)
  const more = '领完了随时能加，在“优惠券”里点“编辑”改数量。'
  return last ? `大约${Math.max(20, Math.ceil(last.claimed / 10) * 10)}张：上一张“${last.title}”领走了${last.claimed}张。${more}` : `先发50张看看。${more}`
}

export const campaigns = {
  campaign: says({
    搞个什么活动好: proposeCampaign,
    活动没人参加怎么办: '多半是三样：不知道、嫌麻烦、便宜得不够。先发条站内信告诉老客，再把门槛去掉，只留一句话说得清的好处，比如“今天第二份半价”，只搞三天。',
    抽奖怎么搞: 'App里没有抽奖，可以在店里用纸箱抽：买够一定数抽一次，张张有奖，最小的也送一份小料。奖品先算好，总共不超过这几天多赚的两成。',
    拼团怎么开: 'App里没有拼团、团购和秒杀。最接近的是限量券：在商户中心点“优惠券”创建，“发行总量”填小一点，只写一两天能用；想让人结伴来，门槛就填两份的价钱。',
    送点什么小礼品好: tellPresent, '送老客什么，一个人不超过二十块': tellPresent,
    搞个什么套餐好: tellBasket,
    要不要给老客打折: '不用天天打折，常来的不打折也会来。一个月谢他们一次：在“精准营销”里勾上他们，附一张{券}，两周内有效。',
    发红包好还是发券好: '想让没来过的人进店，发红包：附近的人都能领。想让来过的人再来，发券：只给会员，客人用了你才少收。',
    要不要打折: '先别急着直接打折，恢复原价就没人来。想让客人多买一样，用满减；想让新客敢进来，用代金券；东西放不久要快点卖掉，才打折。',
    会员日怎么搞: '定在最冷清的那一天最值，问我“一周哪天生意最差”就知道。每月一两次就够：那天会员领一张当天有效的券，前一天发条站内信提醒。',
    店庆搞什么活动: '热闹又不贵的三样：门口挂一句“谢谢街坊”，头三天{招牌}第二份半价，老客来了当面送一小份。再做一张{券}，在站内信里告诉大家。',
    新品怎么推: '头一周只做三件事：菜单和门口放第一位，老客来了送一小口尝，拍张照在“AI自媒体”发出来。定个一周的尝鲜价，写明哪天恢复，再看有没有人点第二次。',
    客人充1000送多少好: judgeOffer,
    券发给谁好: '先发给一两个月没来的老客，问我“谁好久没来了”。在最冷清那天的前一天发，先发五十张；没什么人用，再把减的钱加大一点。',
    打几折合适: '减一成到一成半就够，最低八折：客人觉得有便宜，你也不伤本。照你平时一单的数，{券}正合适。',
    一次做多少张券: tellHowMany,
    买一送一划不划算: judgeOffer,
  }),
} satisfies Abilities
