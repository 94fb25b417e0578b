/** What a merchant might do, from plain rules and his shop's own facts. */
import { factsOf } from '../advice/facts'
import { findingsIn } from '../advice/findings'
import { comingDays } from '../autopilot/calendar'
import { averageSale, newThisMonth, shopFigures } from '../figures'
import * as spoken from '../product-editing/spoken-number'
import { products } from '../products/tables'
import { dayAfter, dayOf } from '../town-time'
import { type Abilities, type Asked, money, says } from './ability'
import { copy } from './copy'
import { hours } from './hours'
import { productsNamed } from './named'
import { breakEven, hasOffer, judgeOffer } from './sums'

const MOST = 3

const steps = ({ store, shop }: Asked) => findingsIn(factsOf(store, shop.id)).slice(0, MOST).map(({ title, why }, index) => `${index + 1}. ${title}。${why}`).join('\n')

/** The one that is named, those of a month that is named, or the next for which there is still time. */
const festivalsIn = (question: string) => {
  const days = comingDays()
  const month = /([\d一二三四五六七八九十]+)月/.exec(question)?.[1]
  if (month) return days.filter(({ day }) => Number(day.slice(5, 7)) === spoken.numberOf(month))
  const named = days.find(({ name }) => question.replace('过年', '春节').includes(name.replace(/节$/, '')))
  return named ? [named] : days.filter(({ daysLeft }) => daysLeft > 2).slice(0, 2)
}

/** A coupon from a little above what is spent now makes people add one thing. */
function tellBasket({ store, shop }: Asked): string {
  const month = shopFigures(store, shop.id, dayAfter(dayOf(), -30), dayOf(), { byDay: false })
  const [usual, { hot: [best, next] }] = [averageSale(month), factsOf(store, shop.id)]
  const least = Math.ceil(usual * 1.2 / 500) * 5
  return `现在平均每笔${money(usual)}。做一张“满${least}减${Math.max(2, Math.round(least / 10))}”的券，客人会多拿一样来凑；${best && next ? `再把${best.name}和${next.name}搭成一份卖。` : '再把卖得好的两样搭成一份卖。'}`
}

/** "涨一块行不行" wants a yes or no, with what it rests on. */
function tellPrice(asked: Asked): string {
  const { store, shop, question } = asked
  const product = productsNamed(store, shop, question)?.rows[0]
  if (!product) {
    const prices = store.all(products, { shopId: shop.id, onSale: true, deletedAt: null }, { order: 'price' })
    return `${prices.length ? `店里现在卖${money(prices[0].price)}到${money(prices.at(-1)!.price)}，新东西定在中间最稳妥。` : ''}要涨价就一次只动一两样，先动卖得最稳的，看两周再动下一样。告诉我哪一款、涨多少，我帮你算。`
  }
  if (/成本|本钱/.test(question) && new RegExp(spoken.NUMBER).test(question)) return breakEven(asked)
  const named = spoken.numberOf(new RegExp(spoken.NUMBER).exec(question.replace(/一下|一点|一样/g, ''))?.[0] ?? '一') * 100
  const isDown = /降|便宜|低|贵/.test(question) && !/涨/.test(question)
  // "卖十六" names the new price, "涨一块" the step.
  const target = named > product.price / 2 ? named : product.price + (isDown ? -named : named)
  const change = Math.round((target / product.price - 1) * 100)
  const verdict = Math.abs(change) <= 10 ? '可以试' : '一次动得有点多，分两回更稳'
  return `${verdict}。${product.name}现在${money(product.price)}，改成${money(target)}是${change < 0 ? `便宜${-change}%` : `贵${change}%`}；它一共卖了${product.sales}份。改完看两周，卖得明显变少就改回来。在“商品管理”点“编辑”改“售价”。`
}

export const advice = {
  advice: {
    answer: asked => {
      const { question } = asked
      if (/好评|评分/.test(question)) return '趁客人喝完说“好”的时候开口：“麻烦您在App里给我们写一句，下次来送您一份小料。”真心夸的人多了，分自然上去；排队久、等得慌这些老毛病先改掉。'
      if (/客单价|多[买点花]|多.{0,2}样/.test(question)) return tellBasket(asked)
      const { week, before, growth } = factsOf(asked.store, asked.shop.id)
      return `近7天收款${money(week.takings)}，比前7天${growth('takings') < 0 ? '少' : '多'}${Math.abs(growth('takings'))}%；到店${week.visits}人次，前7天${before.visits}人次。可以这样做：\n${steps(asked)}`
    },
  },
  attract: {
    answer: ({ store, shop, question }) => {
      if (/老客|老顾客|介绍|带新|推荐给/.test(question)) return '老客带新客，App里没有自动的奖励。可以这样做：新客靠“新人券”自动拿一张；老客带人来了，你在“生意Marrowind”→“标签”→“精准营销”给他单独发一张券，说声谢谢。'
      if (/抖音|达人|探店|传单|花钱|收费/.test(question)) return '先花小钱试：在“AI自媒体”发社区动态不要钱，拍条自家的短视频也不要钱。要给别人钱之前算一笔账，花出去的除以每份赚的，就是要多卖几份才回本，比如“成本6块卖15，费用800，要卖几杯”可以问我。'
      return `本月新增${newThisMonth(store, shop.id)}位会员。拉新有这几个办法：\n1. “新人券”：打开后，新会员入会就收到一张券。\n2. “红包管理”：给附近的人发红包，进店才能用。\n3. “SEO画像”：写清楚店里有什么，居民问小管家时更容易找到你。\n4. “AI自媒体”：在社区发动态。`
    },
  },
  campaign: {
    answer: asked => {
      if (/效果|有没有用|怎么看/.test(asked.question)) return '活动过后三样对着看：收款有没有多（问我“这周和上周比”），券用掉几张（问我“券用得怎么样”），新会员来了几个（问我“这周新会员”）。'
      if (hasOffer(asked.question)) return judgeOffer(asked)
      const days = festivalsIn(asked.question)
      const [best, next] = factsOf(asked.store, asked.shop.id).hot
      if (/(?:别|不要|不想|除了).{0,5}券/.test(asked.question)) return `不发券也行：${best ? `下午把${best.name}和一样小点心配成一份卖一个价，` : ''}门口黑板写上“今天先尝后买”；老客带一个新朋友来，两个人都多加一份料。搞两周，再看那个钟点的收款有没有多。`
      return `${days.length ? `${days.map(({ name, daysLeft }) => `${name}还有${daysLeft}天`).join('，')}。` : ''}可以这样搞：${best ? `拿卖得最好的${best.name}做主角，${next ? `和${next.name}搭成一份套餐，` : ''}` : ''}配一张三到七天的限时券，减一成左右。在商户中心点“优惠券”创建，再发条站内信告诉老客。`
    },
  },
  ...copy,
  complaint: says('先道歉，再说怎么改，能补一份或送张券最好。可以这样说：“不好意思让您不满意，这次是我们没做好，下次来我给您重做一份。”',
    [
      [/好评|夸|表扬/, '可以这样回：“谢谢您特意来夸我们！您喜欢的那一款天天都有，下次来跟我说一声，给您多加点料。”'],
      [/头发|虫|异物|拉肚子|不新鲜|馊|变质|[过更]敏?疼/, '马上道歉退钱，别争。把东西留着、拍好照；人不舒服就陪他去医院，单据收好。这类问题客人有权要赔偿，谈不拢可以请 12315 调解。'],
      [/必须退|退钱|不给钱|免单|赔|投诉我|去投诉|曝光/, '看原因：东西做错了、坏了或有异物，该退，还可能要赔；只是不合口味，没有规定必须退，由你定。小钱的话，重做一份或送张券，多半比争赢了划算。谈不拢，双方都可以找 12315 调解。'],
      [/慢|等/, '可以这样说：“让您久等了，实在抱歉。今天单子多，这份我给您多加一点，下次提前在App里订，到店就能拿。”'],
      [/贵/, '可以这样说：“我们用的料实在，所以是这个价。您可以先试小一点的，或者领张券再付，能便宜些。”'],
      [/杯子小|分量|嫌少|短斤/, '可以这样说：“谢谢您提醒，分量的事我记下了。下次来跟我说一声，我给您多加点料。”'],
      [/甜|咸|淡|苦|硬|难[吃喝]|不好[吃喝]|味道|刷锅水/, '别生气，可以这样回：“不好意思没合您的口味，谢谢您直说。下次来告诉我您喜欢的口味，我给您重做一份，不收钱。”'],
      [/骂|吵|凶|火|不讲理|态度/, '先把人请到一边，听他说完，别当着别的客人争。可以说：“您先别急，是我们的问题我马上处理。”他动手或砸东西，就打 110。'],
    ],
  ),
  rivals: {
    answer: ({ store, shop }) => {
      const { week, before, growth, hot: [best] } = factsOf(store, shop.id)
      const change = growth('takings')
      return `先别跟着降价。近7天你收款${money(week.takings)}，前7天${money(before.takings)}，${change < -5 ? `少了${-change}%，是受了点影响` : '还没有受影响'}。他们拼便宜，你守住老客：${best ? `把${best.name}这样别人没有的做成招牌，` : ''}给常来的会员发一张这两周能用的券，客人自然会比。`
    },
  },
  quietHours: {
    answer: asked => `${hours.busyTimes.answer({ ...asked, question: '几点最忙' })}闲的那段可以发一张写明“这个时段用”的小额券，把人引过来；店员就趁这时候备料、拍新照片、给没来的老客发消息。`,
  },
  price: {
    answer: tellPrice,
  },
} satisfies Abilities
