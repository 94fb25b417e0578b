/** What a shop can put on: for a festival, to clear the shelf, to be talked about. */
import { products } from '../../../catalog/products/tables'
import { coupons } from '../../../promotion/coupons/tables'
import { factsOf } from '../../advice/facts'
import { type Abilities, money, sentences } from '../ability'
import { says } from '../fixed'
import type { Question } from '../question'
import { festivalIn, guestsIn, tellDays } from './festivals'
import { couponFor, couponTerms, inSeason, tellBasket } from './figures'
import { budgetIn } from './measures'
import { hasOffer, judgeOffer } from './offers'

/** A bundle around what sells best, and a coupon that ends soon; for guests of one kind, the smallest thing beside it for half. */
function proposeCampaign(asked: Question): string {
  const { store, shop } = asked
  const [best, next] = [...inSeason(asked, asked.words).slice(0, 2), ...factsOf(store, shop.id).hot]
  const guests = guestsIn(asked.words)
  const small = store.first(products, { shopId: shop.id, onSale: true, deletedAt: null }, 'price')
  const main = !best ? '' : guests && small && small.name !== best.name ? `${guests}买一份${best.name}，${small.name}（${money(small.price)}）只收一半，写在门口；再` : `拿${best.name}做主角，${next ? `和${next.name}搭成一份套餐，` : ''}`
  const name = festivalIn(asked.words)
  const only = asked.said.hours?.name ?? asked.said.days.map(({ name }) => /周[末一二三四五六日]$/.exec(name)?.[0]).find(Boolean)
  const budget = budgetIn(asked.words)
  const { least, off } = couponTerms(asked)
  const verdict = /要不要|搞不搞|有没?有?必要|参加吗|该不该|好不好|行不行|值/.test(asked.words) ? '可以小搞一下，不用花大钱。' : ''
  return sentences(
    verdict, (name ?? (!guests && !/节|天|雨|周末/.test(asked.words))) && tellDays(asked.words),
    `${name ?? ''}可以这样搞：${main}配一张三到七天的限时券，减一成左右`, only && `，写明只在${only}用`, '。',
    /亏/.test(asked.words) && '只减一成，材料成本不到售价的九成就不会亏。', budget && `最多让出${budget}元：券做“满${least}减${off}”，“发行总量”填${Math.floor(budget / off)}张，用完也超不了。`, '在商户中心点“优惠券”创建，再发条站内信告诉老客。',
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
    送点什么小礼品好: '送自己店里的东西最划算：成本低，客人还得再来拿，比如下次来送一份。要送外面买的，就送天天用得上的，鸡蛋、纸巾都比摆设强，成本别超过他花的一成。',
    搞个什么套餐好: tellBasket,
    要不要给老客打折: asked => `不用天天打折，常来的不打折也会来。一个月谢他们一次：在“精准营销”里勾上他们，附一张${couponFor(asked)}，两周内有效。`,
    发红包好还是发券好: '想让没来过的人进店，发红包：附近的人都能领。想让来过的人再来，发券：只给会员，客人用了你才少收。',
    要不要打折: '先别急着直接打折，恢复原价就没人来。想让客人多买一样，用满减；想让新客敢进来，用代金券；东西放不久要快点卖掉，才打折。',
    会员日怎么搞: '定在最冷清的那一天最值，问我“一周哪天生意最差”就知道。每月一两次就够：那天会员领一张当天有效的券，前一天发条站内信提醒。',
    店庆搞什么活动: asked => `热闹又不贵的三样：门口挂一句“谢谢街坊”，头三天第二份半价，老客来了当面送一小份。${proposeCampaign(asked).replace(/^.*?可以这样搞：/, '主推这样定：')}`,
    新品怎么推: '头一周只做三件事：菜单和门口放第一位，老客来了送一小口尝，拍张照在“AI自媒体”发出来。定个一周的尝鲜价，写明哪天恢复，再看有没有人点第二次。',
    客人充1000送多少好: judgeOffer,
    券发给谁好: '先发给一两个月没来的老客，问我“谁好久没来了”。在最冷清那天的前一天发，先发五十张；没什么人用，再把减的钱加大一点。',
    打几折合适: asked => `减一成到一成半就够，最低八折：客人觉得有便宜，你也不伤本。照你平时一单的数，${couponFor(asked)}正合适。`,
    一次做多少张券: tellHowMany,
    买一送一划不划算: asked => hasOffer(asked.words) ? judgeOffer(asked) : undefined,
  }),
} satisfies Abilities
