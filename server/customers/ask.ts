/** Answers a merchant's question from his shop's own records, by plain rules, and says so. What they can't answer is said too. */
import { gt } from 'drizzle-orm'
import type { ShopId } from '../../src/types/numbers'
import { members } from '../accounts/tables'
import { factsOf } from '../advice/facts'
import { findingsIn } from '../advice/findings'
import { useAi } from '../ai-usage'
import { effectsOf } from '../autopilot/letters'
import { kinds } from '../autopilot/rules'
import { cruiseRules } from '../autopilot/tables'
import { type Call, refuse } from '../call'
import { claims, coupons } from '../coupons/tables'
import { shopFigures } from '../figures'
import { healthOf } from '../health'
import { knownAbout } from '../knowledge'
import { shopMembers } from '../members/tables'
import { inYuan } from '../money/amounts'
import { orders } from '../orders/tables'
import { products } from '../products/tables'
import type { Store } from '../store'
import { DAY, dayAfter, dayOf } from '../town-time'
import { inStage } from './standing'

type Answer = (store: Store, shopId: ShopId, period: Period) => string
interface Period { name: string; from: string; to: string }

const SOURCE = '（按本店记录统计）'
const CANT = '这个问题本店的记录回答不了。可以问我营业额、会员、商品销量、优惠券、预订和健康度。'

function periodIn(question: string): Period {
  const today = dayOf()
  if (/昨/.test(question)) return { name: '昨天', from: dayAfter(today, -1), to: dayAfter(today, -1) }
  if (/周|7天|七天/.test(question)) return { name: '近7天', from: dayAfter(today, -6), to: today }
  if (/月|30天/.test(question)) return { name: '近30天', from: dayAfter(today, -29), to: today }
  return { name: '今天', from: today, to: today }
}

const countIn = (store: Store, shopId: ShopId, stage?: string) => store.count(shopMembers, [{ shopId, leftAt: null }, stage ? inStage(stage) : undefined])

/** The first that fits answers. */
const answers: [asked: RegExp, answer: Answer][] = [
  [/规则/, (store, shopId) => {
    const rules = store.all(cruiseRules, { shopId })
    return rules.length
      ? `本店有${rules.length}条巡航规则：${rules.map(({ kind, enabled }) => `${kinds[kind].name}${enabled ? '' : '（已暂停）'}`).join('、')}。在“巡航配置”里可以开关和修改。`
      : '本店还没有巡航规则，打开“巡航配置”就会准备好。'
  }],
  [/今天.{0,6}(做|事)|建议|改善/, (store, shopId) => findingsIn(factsOf(store, shopId)).slice(0, 3).map(({ title, action }, index) => `${index + 1}. ${title}：${action}`).join('\n')],
  [/趋势|环比/, (store, shopId) => {
    const { week, growth } = factsOf(store, shopId)
    return `近7天收款${inYuan(week.takings)}元，和前7天比${growth('takings') < 0 ? '少' : '多'}${Math.abs(growth('takings'))}%；新增会员${week.newMembers}位，用券${week.couponsUsed}张。`
  }],
  [/新.{0,3}(会员|客)/, (store, shopId, { name, from, to }) => {
    const { newMembers, members } = shopFigures(store, shopId, from, to)
    return `${name}新增${newMembers}位会员，全店现在有${members}位。`
  }],
  [/沉睡|唤醒|召回|促活/, (store, shopId) => {
    const asleep = countIn(store, shopId, 'dormant')
    return asleep ? `有${asleep}位会员60天没有消费。到“站内信”选“召回”，给他们发一张有期限的券，最见效。` : '现在没有沉睡会员，保持住。'
  }],
  [/流失/, (store, shopId) => `有${countIn(store, shopId, 'lost')}位会员半年没有来过。`],
  [/VIP|消费最多|大客户|最贵/i, (store, shopId) => {
    const [best] = store.all(shopMembers, { shopId, leftAt: null }, { order: '-spent', limit: 1 })
    return best?.spent ? `是${best.name ?? store.find(members, best.memberId)?.nickname}，来过${best.purchases}次，一共消费${inYuan(best.spent)}元。` : '还没有会员消费过。'
  }],
  [/商品|卖得|销量|热销|畅销/, (store, shopId) => {
    const best = store.all(products, [{ shopId, onSale: true }, gt(products.sales, 0)], { order: '-sales', limit: 3 })
    return best.length ? `卖得最好的是${best.map(({ name, sales }) => `${name}（${sales}份）`).join('、')}。` : '在售的商品还没有卖出过。'
  }],
  [/健康/, (store, shopId) => {
    const { score, summary } = healthOf(store, shopId)
    return score ? `健康度${score}分，${summary}。` : `${summary}。`
  }],
  [/巡航/, (store, shopId) => {
    const { letters, used, revenue } = effectsOf(store, shopId, new Date(Date.now() - 30 * DAY).toISOString())
    return letters ? `近30天自动发出${letters}封站内信，带回${used}次用券，收款${inYuan(revenue)}元。` : '近30天没有自动发出站内信，可以在“巡航配置”里打开自动巡航。'
  }],
  [/转化|优惠券|券/, (store, shopId) => {
    const own = store.all(coupons, { shopId }).map(({ id }) => id)
    const [given, used] = [store.count(claims, { couponId: own }), store.all(claims, { couponId: own }).filter(({ usedAt }) => usedAt).length]
    return given ? `一共领出${given}张券，用掉${used}张，核销率${Math.round(used / given * 100)}%。` : '还没有人领过本店的券。'
  }],
  [/预订|预约|订单/, (store, shopId, { name, from, to }) => `${name}有${shopFigures(store, shopId, from, to).orders}个预订，还有${store.count(orders, { shopId, state: 'booked' })}个等着核销。`],
  [/营业额|营收|收入|收款|赚|流水|生意/, (store, shopId, { name, from, to }) => {
    const { takings, sales } = shopFigures(store, shopId, from, to)
    return `${name}收款${inYuan(takings)}元，共${sales}笔。`
  }],
  [/会员/, (store, shopId) => `全店有${countIn(store, shopId)}位会员，其中${countIn(store, shopId, 'active')}位活跃、${countIn(store, shopId, 'dormant')}位沉睡。`],
  [/你好|在吗|谢谢/, () => '在的，想了解店里的哪一块？'],
]

export function answerFor(store: Store, shopId: ShopId, question: string): string {
  // Whichever is named more closely: an entry on "会员" doesn't answer how many there are.
  const topic = answers.map(([asked]) => asked.exec(question)?.[0]).find(Boolean) ?? ''
  const known = knownAbout(store, shopId, question)
  if (known && known.word.length > topic.length) return `${known.entry.content}（来自本店知识库：${known.entry.title}）`
  // Two questions at once get two answers, each once.
  const found = new Set(question.split(/[?？]/).flatMap(part => answers.find(([asked]) => asked.test(part))?.[1](store, shopId, periodIn(part)) ?? []))
  return found.size ? [...found].join('\n') + SOURCE : CANT
}

export function answerMerchant(call: Call) {
  const question = call.text('question') || refuse('请输入问题')
  const answer = answerFor(call.store, call.ownShop.id, question)
  useAi(call.store, call.ownShop.id, 'query', question.slice(0, 50))
  return { answer }
}
