/** Whether to begin with something: a yes or no first, what the shop's figures say for it, and how to begin small. What stands in braces is asked of the records. */
import { NUMBER, numberOf } from '../../../tools/hearing/numbers'
import { type Abilities, money } from '../ability'
import { says } from '../fixed'
import type { Question } from '../question'
import { breakEven } from '../sums'
import { tellNovelty } from './figures'
import { ofTimes } from './times'
import { onShelf } from './usual'

const EACH = new RegExp(`[杯份个件].{0,6}赚(${NUMBER})`)
const MORE = new RegExp(`[一每]天多卖(${NUMBER})[杯份个碗件]`)
const DAILY = new RegExp(`一?天(${NUMBER})`)

/** "一杯赚九块，请个人一天一百，要多卖几杯才够" */
export function weighMore(asked: Question): string | undefined {
  const [more, each, daily] = [MORE, EACH, DAILY].map(said => numberOf(said.exec(asked.words)?.[1] ?? '零'))
  const sold = asked.goods?.rows[0] ?? onShelf(asked)[0]
  if (more && sold) return `一个月多收大约${money(more * 30 * sold.price)}：一天${more}份，照${sold.name}卖${money(sold.price)}算。材料成本还要减掉，告诉我一份多少，就能算赚的。`
  return each && daily ? `每天多卖${Math.ceil(daily / each)}份才够：一天多花${daily}元，每份赚${each}元。` : undefined
}

export const TASTE = '先别改：一两个人说，单独给他调；好几个人都这么说再改。看看评价：{差评有哪些}'

export const worth = {
  worth: says({
    这样做划不划得来: '先小试两周，别一次定死。{近7天收款多少}到时候比一比：收得多了、你也不累，就留下；没变化就停，不可惜。',
    ...ofTimes, 多卖几杯才够请个人: weighMore, '成本涨了，还值不值得卖': breakEven,
    办储值好还是发券好: '常客多就办储值：先收到钱，他们也会常来。{来过5次以上的会员有几位}想让没来的人来，就发一张{券}，用了才少收。',
    '有几个人说甜，我该不该减糖': TASTE,
    要不要给熟客抹零: '几毛钱可以抹，客人记得住。一块以上别抹，天天抹，一个月也不少；要便宜就发券，算得清。',
    要不要自己送货: '近的可以：只送走路十分钟以内的，够一份大单才送，忙的时候不接。先试两周，看多卖的够不够你跑的工夫。App里没有配送费，写在“店铺设置”的简介里。',
    要不要做外卖: '可以先试一个月：外卖平台要抽成，还有包装和优惠，每份赚得比店里少。挑两三样不怕颠、不怕凉的上，店里闲的时段才开；算下来一份赚不到钱的就撤。上外卖平台要去那个平台自己的App申请。',
    要不要请个人: '看养不养得起：{近30天收款一共多少}工钱不超过它的三分之一才划得来。超过了，就只在最忙的那几个钟点请人，问我“几点最忙”。',
    要不要办会员卡: '有常客就值得办，愿意先存钱的就是他们：{来过5次以上的会员有几位}送一成就够，比如充100送10；办的人少再加。在商户中心点“卡模板管理”创建。',
    要不要发优惠券: '可以发一点。{券用掉几张}做一张{券}，比平时一单高一点，客人会多拿一样。在商户中心点“优惠券”创建。',
    要不要给会员发消息: '可以发，不收钱，一周一条就够：只说一件他用得上的事，比如上新、券快到期。打开“生意Marrowind”→“标签”→“精准营销”。',
    要不要上新品: tellNovelty,
    要不要重新装修: '别一步到位，先看三样：忙的时候是不是天天有人等不到；新添的钱几个月能赚回来；你不在，店里转不转得动。{近30天平均每天收多少}三样都过了再动手。',
    加个关东煮卖行不行: '可以小试，别一次压钱：先做一周，花的不超过一天的收款。{近7天平均每天收多少}每天卖得掉八成，就留下；一半都卖不掉，就停。试之前问五个常来的客人，三个说要，再动手。',
    要不要买台新机器: '先算多久赚回来：{近30天平均每天收多少}还要减掉料钱和房租。三个月赚得回来，或者没有它客人就走，才值得；拿不准，先借一个或买二手的试。',
  }),
} satisfies Abilities
