/** Whether to begin with something: a yes or no first, what the shop's figures say for it, and how to begin small. */
import { dayOf } from '../../../core/town-time'
import { shopFigures } from '../../../sales/figures'
import { factsOf } from '../../advice/facts'
import { type Abilities, money } from '../ability'
import { tellFigures } from '../figures'
import { says } from '../fixed'
import type { Question } from '../question'
import { couponFor, lastWeeks, regularsOf, tellNovelty } from './figures'
import { opening } from './opening'
import { plans } from './weighing'

/** A wage is carried by three times as much. */
const WAGES = 3

function judgeCoupons(asked: Question): string {
  const { store, shop } = asked
  const { couponsClaimed, couponsUsed } = shopFigures(store, shop.id, dayOf(shop.createdAt), dayOf(), { byDay: false })
  const before = couponsClaimed ? `以前领出${couponsClaimed}张，用掉${couponsUsed}张${couponsUsed * 5 < couponsClaimed ? '，用的人少，这次只发给老客' : '，是有人用的'}。` : ''
  return `可以发一点。${before}做一张${couponFor(asked)}，比平时一单高一点，客人会多拿一样。在商户中心点“优惠券”创建。`
}

function judgeCards(asked: Question): string {
  const regulars = regularsOf(asked).length
  return `${regulars ? `值得办：有${regulars}位会员买过5次以上，愿意先存钱的就是他们` : '先不急：还没有会员买过5次以上，愿意先存钱的是常客'}。送一成就够，比如充100送10；办的人少再加。在商户中心点“卡模板管理”创建。`
}

function judgeHelp(asked: Question): string {
  const { takings, sales } = lastWeeks(asked)
  const [month, wage] = [takings, takings / WAGES].map(sum => money(Math.round(sum / 28 * 30 / 10000) * 10000))
  return `看养不养得起：现在平均每天${Math.round(sales / 28)}笔，一个月大约收${month}，工钱在${wage}以内才划得来。超过了，就只在最忙的那几个钟点请人，问我“几点最忙”。`
}

/** More room, another shop: only what the last weeks carry. */
function judgeGrowing({ store, shop }: Question): string {
  const change = factsOf(store, shop.id).growth('takings')
  return `${change < 0 ? '先别急' : '可以考虑，别一步到位'}：近7天收款比前7天${change < 0 ? '少' : '多'}${Math.abs(change)}%。先看三样：忙的时候是不是天天有人等不到；新添的钱几个月能赚回来；你不在，店里转不转得动。三样都过了再动手。`
}

/** One voice is no reason to change what all others like. */
export const judgeTaste = (asked: Question) => `先别改：一两个人说，单独给他调；好几个人都这么说再改。看看评价：${tellFigures(asked.instead('差评有哪些')).text}`

/** What is bought for the shop has to come back. */
const judgeBuying = ({ store, shop }: Question) =>
  `先算多久赚回来：你现在平均一天收${money(Math.round(factsOf(store, shop.id).week.takings / 7))}，还要减掉料钱和房租。三个月赚得回来，或者没有它客人就走，才值得；拿不准，先借一个或买二手的试。`

/** All else shows in two weeks, beside what came in before. */
const weigh = ({ store, shop }: Question) => `先小试两周，别一次定死。现在一周收${money(factsOf(store, shop.id).week.takings)}，到时候比一比：收得多了、你也不累，就留下；没变化就停，不可惜。`

/** Whether something sells shows in a week, for no more than a day brings in. */
function tryOut({ store, shop }: Question): string {
  const { week } = factsOf(store, shop.id)
  return `可以小试，别一次压钱：先做一周，花的不超过一天的收款${week.takings ? `（你现在平均一天${money(Math.round(week.takings / 7))}）` : ''}。每天卖得掉八成，就留下；一半都卖不掉，就停。试之前问五个常来的客人，三个说要，再动手。`
}

export const worth = {
  worth: says({
    这样做划不划得来: weigh,
    ...opening, ...plans,
    办储值好还是发券好: asked => `常客多就办储值：先收到钱，他们也会常来，你有${regularsOf(asked).length}位买过5次以上的。想让没来的人来，就发券：一张${couponFor(asked)}，用了才少收。`,
    '有几个人说甜，我该不该减糖': judgeTaste,
    要不要给熟客抹零: '几毛钱可以抹，客人记得住。一块以上别抹，天天抹，一个月也不少；要便宜就发券，算得清。',
    要不要自己送货: '近的可以：只送走路十分钟以内的，够一份大单才送，忙的时候不接。先试两周，看多卖的够不够你跑的工夫。App里没有配送费，写在“店铺设置”的简介里。',
    要不要做外卖: '可以先试一个月：外卖平台要抽成，还有包装和优惠，每份赚得比店里少。挑两三样不怕颠、不怕凉的上，店里闲的时段才开；算下来一份赚不到钱的就撤。上外卖平台要去那个平台自己的App申请。',
    要不要请个人: judgeHelp,
    要不要办会员卡: judgeCards,
    要不要发优惠券: judgeCoupons,
    要不要给会员发消息: '可以发，不收钱，一周一条就够：只说一件他用得上的事，比如上新、券快到期。打开“生意Marrowind”→“标签”→“精准营销”。',
    要不要上新品: tellNovelty,
    要不要重新装修: judgeGrowing,
    加个关东煮卖行不行: tryOut,
    要不要买台新机器: judgeBuying,
  }),
} satisfies Abilities
