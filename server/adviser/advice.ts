/** What a merchant might do, from plain rules and his shop's own facts. */
import { factsOf } from '../advice/facts'
import { findingsIn } from '../advice/findings'
import { comingDays } from '../autopilot/calendar'
import { writeForShop } from '../community/shop-writer'
import { newThisMonth } from '../figures'
import { type Abilities, type Asked, money, says } from './ability'
import { goods } from './goods'

const MOST = 3

const steps = ({ store, shop }: Asked) => findingsIn(factsOf(store, shop.id)).slice(0, MOST).map(({ title, why }, index) => `${index + 1}. ${title}。${why}`).join('\n')

const festivalIn = (question: string) => {
  const days = comingDays()
  return days.find(({ name }) => question.includes(name.replace(/节$/, ''))) ?? days.find(({ daysLeft }) => daysLeft > 0)
}

export const advice = {
  advice: {
    asked: `今天该做什么/有什么建议/给点建议/怎么提高营业额/怎么让生意变好/怎么多赚点钱/怎么改善经营/有什么问题要注意/接下来做什么/店里哪里需要改进/今天最该做的三件事/怎么提升业绩/有什么要我处理的/今天该干点啥/给我出出主意/我该做点啥/怎么多卖点/今天应该做什么来改善经营/今天最重要的3件事是什么/我想多卖点怎么搞
      生意不好怎么办/最近没生意怎么办/冷清怎么办/淡季怎么办/为什么没人来/为什么生意差/最近没什么客人/下午没人怎么办/这几天怎么没人来/生意越来越差了怎么回事/客人越来越少了怎么办/隔壁开了新店怎么办/竞争对手降价了怎么办/为什么昨天那么少/下雨客人少怎么办/下午没客人怎么办/隔壁又开了一家店怎么办/营业额一直上不去`,
    answer: asked => {
      const { week, before, growth } = factsOf(asked.store, asked.shop.id)
      return `近7天收款${money(week.takings)}，比前7天${growth('takings') < 0 ? '少' : '多'}${Math.abs(growth('takings'))}%；到店${week.visits}人次，前7天${before.visits}人次。可以这样做：\n${steps(asked)}`
    },
  },
  attract: {
    asked: `怎么拉新客人/怎么吸引新顾客/怎么让更多人知道我的店/怎么推广/没有新客怎么办/怎么宣传/怎么做广告/怎么增加会员/怎么让客人办会员/怎么引流/附近的人怎么看到我/怎么让更多人知道我们店/怎么才能火起来/怎么打广告/客人不愿意办卡怎么说/怎么提高知名度`,
    answer: ({ store, shop }) => `本月新增${newThisMonth(store, shop.id)}位会员。拉新有这几个办法：\n1. “新人券”：打开后，新会员入会就收到一张券。\n2. “红包管理”：给附近的人发红包，进店才能用。\n3. “SEO画像”：写清楚店里有什么，居民问小管家时更容易找到你。\n4. “AI自媒体”：在社区发动态。`,
  },
  campaign: {
    asked: `元旦搞个什么活动好/帮我想个活动/要不要搞个活动/做什么活动好/搞什么促销/过节做什么活动/要不要打折/发什么券好/元旦搞点什么/周末做个活动/打几折合适/怎么做促销/双十二怎么搞/会员日怎么搞/店庆搞什么活动/怎么搞满减/要不要参加活动`,
    answer: asked => {
      const day = festivalIn(asked.question)
      return `${day ? `${day.name}还有${day.daysLeft}天（${day.desc}）。` : ''}建议做一张三到七天的限时券：门槛比平时客单价高一点，减一成左右。${goods.bestGoods.answer({ ...asked, question: '' })}拿它做主打，在商户中心点“优惠券”创建，再到“经营建议”里发给老客。`
    },
  },
  copy: {
    asked: `帮我写个文案/给我写个朋友圈文案/写条广告/写段宣传语/写个海报标题/帮我想个广告词/发朋友圈写什么/写一条短信给老客/写个活动通知/帮我写个介绍/写句欢迎词/帮我写个元旦活动的文案/写个新品宣传/编个段子发抖音/写个小红书`,
    answer: ({ store, shop, question }) => {
      const keyword = /新品|上新/.test(question) ? '新品上市' : /节|元旦|春节|过年/.test(question) ? '节日热点' : /会员|老客/.test(question) ? '会员福利' : /活动|优惠|券|打折/.test(question) ? '优惠活动' : '特色推荐'
      const { title, content } = writeForShop(store, shop, [keyword], '')
      return `可以这样写：\n【${title}】\n${content}\n想要别的写法，打开“AI自媒体”选关键词生成。`
    },
  },
  complaint: says(
    `客人说太甜了怎么办/客人嫌慢怎么办/怎么回复评价/差评怎么处理/差评怎么删/客人投诉怎么办/遇到差评怎么办/客人嫌贵怎么办/差评能删掉吗/客人吵架怎么办/怎么回复差评/客人不高兴怎么哄`,
    '先道歉，再说清楚怎么改，能补一份或送张券最好；嫌贵的，推荐一款实惠的或一张券。评价不能删，App里也还没有回复评价的地方；客人的留言可以在“客户消息”里回。',
  ),
  price: {
    asked: `奶茶涨价一块行不行/要不要涨价/定价多少合适/商品名要不要涨价/能不能降价/价格定得高不高/商品名卖多少钱合适/成本涨了要涨价吗`,
    answer: ({ store, shop }) => {
      const { hot: [best], slow: [slow] } = factsOf(store, shop.id)
      return `成本和别家的价钱我不知道，涨不涨得你来定。稳妥的做法是一次只动一两样，先动卖得最稳的${best ? `${best.name}` : '那一款'}，看两周销量${slow ? `；${slow.name}近30天没人预订，不宜再涨` : ''}。`
    },
  },
} satisfies Abilities
