/** What a merchant might do, from plain rules and their shop's own facts. */
import type { Abilities } from '../ability'
import { tellFigures } from '../figures'
import { says } from '../fixed'
import type { Question } from '../question'
import { copy } from '../writing'
import { attracting } from './attract'
import { campaigns, tellBasket } from './campaign'
import { complaints } from './complaint'
import { ofCoupons } from './coupon-reasons'
import { adviseAll, adviseFirst, tellNovelty } from './figures'
import { ofGoods } from './goods'
import { measured } from './measures'
import { ofOffers } from './offers'
import { pricing } from './pricing'
import { reasons } from './reasons'
import { rivalry } from './rivals'
import { worth } from './worth'

/** "下午两点到五点没什么人" may be no quieter than the rest: the records come first. */
function fillQuietHours(asked: Question): string {
  const { words, said: { hours } } = asked
  const quiet = hours?.name ?? /下午|上午|早上|中午|晚上|周[一二三四五]|工作日|白天|平时/.exec(words)?.[0]
  const found = tellFigures(asked.instead(quiet ? `近30天${quiet}收款占几成` : '几点收得最少')).text
  const regulars = /老客|熟客|会员/.test(words) ? '标价别动，券老客也能领，就不伤他们。' : ''
  return `${found}可以做一份只在${quiet ?? '这时候'}卖的小套餐，或者发一张写明“${quiet ?? '这个时段'}用”的小额券，把人引过来。${regulars}`
}

export const advice = {
  advice: says({
    怎么把生意做起来: adviseAll,
    我该从哪里改起: adviseFirst,
    给好评送东西可以吗: '不行，拿钱或东西换好评算虚假宣传，查到要罚。可以送，但不能要求写好评：先送一小份，再说“觉得怎么样，在App里给我们写一句”。',
    评分怎么提高: '趁客人说“好”的时候开口：“麻烦您在App里给我们写一句。”真心夸的人多了，分自然上去；排队久、等得慌这些老毛病先改掉。',
    '怎么让评分上到4.5': '{平均评分多少}多几条5分就上去了，不用花钱：常来又满意的客人走的时候说一句“麻烦您在App里给我们写一句”。',
    怎么让客人多买点: tellBasket,
    秋天适合卖什么: tellNovelty,
    我这个店还有救吗: '先算一笔账再定：一个月收的，减掉材料、房租、人工和水电，连着三个月都倒贴，又找不到能改的地方，就早点转，少亏就是赚。把每份成本、卖价和一个月开销告诉我，我帮你算一天要卖多少份才够。',
    怎么让客人多来几次: '让他走的时候就想着下一次：记住他喜欢什么，结账时说一句“下次给您留着”，再给一张两周内能用的小券。{沉睡会员有几位}先给他们发条消息，在“精准营销”里勾上。',
    菜单怎么排好: '卖得最好的放在最前面，名字和价钱写大：{招牌两样}。卖得最少的放到最后，还不动就下架；样数少一点，客人选得快。',
    '进来看看就走，不买怎么办': '进来不买，多半是不知道买什么，或者看不到价钱。门口和柜台写清楚最好卖的三样和价钱；进门只说一句“随便看，第一次来先试这个”，给他尝一口。',
    排队太长客人走了怎么办: '人多的那一两个小时，先收单、再做：排队的时候就点好，坐着的客人笑着问一句“要不要再来一份，后面有人等位”。空的时候坐多久都欢迎，有人坐着，过路的才肯进来。',
    过节的东西提前几天卖: '大节的东西提前半个月摆出来，头一周先收预订，照预订的数进货；当天才吃的，前三天开始卖。剩的最怕压，宁可少进一次、多补一次。',
    有什么省钱的办法: '先看三样最容易漏的：料放多了、东西进多了、闲的时候人请多了。每样称着放，照卖的数进，只在最忙的那两小时请钟点工，一个月能省出一笔。',
    '附近学校放假了，没人来怎么办': '学生走了，就做留下来的人：带孩子的、买菜的、附近上班的。口味清淡一点，做个小份便宜的，进货照平时减三成。人少的这段正好拍照片、修东西、给老客发券，开学前一周再热闹起来。',
    下雨客人少怎么办: '雨天人不出门，就请他先订：早上在社区发一句“今天下雨，订好了来拿，不用等”，附近几步路的自己送。门口放把伞、铺块垫子，躲雨的也会坐下来。备货减三成，别浪费。',
    天热没人来怎么办: '热天卖凉快和省事：把冷的、清爽的放在最前面，做一样进门就能拿走的；空调打足，门口写上“里面凉快”。最热的下午少备货，把力气放在傍晚以后。',
    天气冷生意差怎么办: '冷天卖一口热乎：把热的放在最前面，门口看得见冒热气；给坐下来的人先倒杯热水。天黑得早，晚上的灯打亮，早点开始卖。',
    路口修路没人来怎么办: '路通不了，就让老客知道怎么走：发条站内信，写清楚从哪边进、车停哪里；几步路的自己送。修多久去问一声社区，再照这个减进货，房租也可以找房东商量。',
    ...reasons, ...ofGoods, ...ofCoupons, ...ofOffers, ...measured,
    忙不过来了怎么办: '先看最忙的是哪一两个小时，问我“几点最忙”。只在那时候请个钟点工，比多请一个整天的省；能提前做好的，闲的时候先做。',
  }),
  ...attracting, ...campaigns, ...copy, ...complaints, ...pricing, ...rivalry, ...worth,
  clearance: says({
    快过期的东西怎么处理: '趁早便宜卖，别等：今天先打七折，和卖得最好的搭着卖；过两天还剩就五折。变味、过期的一件不能卖。想马上有人来，在“AI自媒体”发一条到社区，写清楚多少钱、卖到几点；下次照平时的量减两成进。',
  }),
  quietHours: says({ 下午没人怎么办: fillQuietHours }),
} satisfies Abilities
