/** Answers a merchant's question from his shop's own records, by plain rules, and says so. What they can't answer is said too. */
import { gt } from 'drizzle-orm'
import { members } from '../accounts/tables'
import { factsOf } from '../advice/facts'
import { findingsIn } from '../advice/findings'
import { useAi, whySpent } from '../ai-usage/quota'
import { byCruise, effectsOf } from '../autopilot/letters'
import { kinds } from '../autopilot/rules'
import { cruiseRules } from '../autopilot/tables'
import { type Call, refuse } from '../call'
import { shopFigures } from '../figures'
import { healthOf } from '../health'
import { knownAbout } from '../knowledge'
import { shopMembers } from '../members/tables'
import { inYuan } from '../money/amounts'
import { orders } from '../orders/tables'
import { products } from '../products/tables'
import type { Shop } from '../shops/tables'
import type { Store } from '../store'
import { DAY, dayOf } from '../town-time'
import { periodIn } from './period'
import { shareOf, stagesOf } from './standing'

type Answer = (store: Store, shop: Shop, question: string) => string | undefined

const SOURCE = '（按本店记录统计）'
const CANT = '这个问题本店的记录回答不了。可以问我营业额、会员、商品销量、优惠券、预订和健康度。'
const WHICH_TIME = '这段时间的数字我回答不了。可以问今天、昨天、本周、上周、本月、上个月、今年或去年。'

/** What the shop's figures tell of the days that are asked about. */
const inFigures = (say: (figures: ReturnType<typeof shopFigures>, when: string) => string, usual: '今天' | '开店以来' = '今天'): Answer =>
  (store, { id, createdAt }, question) => {
    const period = periodIn(question, { opened: dayOf(createdAt), usual })
    return period && say(shopFigures(store, id, period.from, period.to, { withVisits: false }), period.name)
  }

/** The first that fits answers. */
const answers: [asked: RegExp, answer: Answer][] = [
  [/规则/, (store, { id: shopId }) => {
    const rules = store.all(cruiseRules, { shopId })
    return rules.length
      ? `本店有${rules.length}条巡航规则：${rules.map(({ kind, enabled }) => `${kinds[kind].name}${enabled ? '' : '（已暂停）'}`).join('、')}。在“巡航配置”里可以开关和修改。`
      : '本店还没有巡航规则，打开“巡航配置”就会准备好。'
  }],
  [/今天.{0,6}(做|事)|建议|改善/, (store, { id }) => findingsIn(factsOf(store, id)).slice(0, 3).map(({ title, action }, index) => `${index + 1}. ${title}：${action}`).join('\n')],
  [/趋势|环比/, (store, { id }) => {
    const { week, growth } = factsOf(store, id)
    return `近7天收款${inYuan(week.takings)}元，和前7天比${growth('takings') < 0 ? '少' : '多'}${Math.abs(growth('takings'))}%；新增会员${week.newMembers}位，用券${week.couponsUsed}张。`
  }],
  [/新.{0,5}(会员|客)/, inFigures(({ newMembers, members }, when) => `${when}新增${newMembers}位会员，全店现在有${members}位。`)],
  [/沉睡|唤醒|召回|促活|流失/, (store, { id }) => {
    const { asleep, lost } = stagesOf(store, id)
    const gone = lost ? `，其中${lost}位半年没来，算流失` : ''
    return asleep ? `有${asleep}位会员超过60天没有消费${gone}。到“站内信”选“召回”，给他们发一张有期限的券，最见效。` : '现在没有沉睡会员，保持住。'
  }],
  [/VIP|消费最多|大客户|最贵/i, (store, { id: shopId }) => {
    const [best] = store.all(shopMembers, { shopId, leftAt: null }, { order: '-spent', limit: 1 })
    return best?.spent ? `是${best.name ?? store.find(members, best.memberId)?.nickname}，来过${best.purchases}次，一共消费${inYuan(best.spent)}元。` : '还没有会员消费过。'
  }],
  [/商品|卖得|销量|热销|畅销/, (store, { id: shopId }) => {
    const best = store.all(products, [{ shopId, onSale: true }, gt(products.sales, 0)], { order: '-sales', limit: 3 })
    return best.length ? `卖得最好的是${best.map(({ name, sales }) => `${name}（${sales}份）`).join('、')}。` : '在售的商品还没有卖出过。'
  }],
  [/健康/, (store, { id }) => {
    const { score, summary } = healthOf(store, id)
    return score ? `健康度${score}分，${summary}。` : `${summary}。`
  }],
  [/巡航/, (store, { id }) => {
    const { letters, used, revenue } = effectsOf(store, id, new Date(Date.now() - 30 * DAY).toISOString(), byCruise)
    return letters ? `近30天自动发出${letters}封站内信，带回${used}次用券，收款${inYuan(revenue)}元。` : '近30天没有自动发出站内信，可以在“巡航配置”里打开自动巡航。'
  }],
  [/转化|优惠券|券/, inFigures(
    ({ couponsClaimed, couponsUsed }, when) => `${when}领出${couponsClaimed}张券，用掉${couponsUsed}张，核销率${Math.min(100, shareOf(couponsUsed, couponsClaimed))}%。`, '开店以来',
  )],
  [/预订|预约|订单/, (store, shop, question) => {
    const placed = inFigures(({ orders }, when) => `${when}有${orders}个预订`)(store, shop, question)
    return placed && `${placed}，还有${store.count(orders, { shopId: shop.id, state: 'booked' })}个等着核销。`
  }],
  [/营业额|营收|收入|收款|赚|流水|生意|进账|[收卖]了?多少钱/, inFigures(({ takings, sales }, when) => `${when}收款${inYuan(takings)}元，共${sales}笔。`)],
  [/会员/, (store, { id }) => {
    const { total, active, dormant, lost } = stagesOf(store, id)
    return `全店有${total}位会员，其中${active}位活跃、${dormant}位沉睡、${lost}位流失。`
  }],
  [/你好|在吗|谢谢/, () => '在的，想了解店里的哪一块？'],
]

function answerFor(store: Store, shop: Shop, question: string): string {
  // Whichever is named more closely: an entry on "会员" doesn't answer how many there are.
  const topic = answers.map(([asked]) => asked.exec(question)?.[0]).find(Boolean) ?? ''
  const known = knownAbout(store, shop.id, question)
  if (known && known.word.length > topic.length) return `${known.entry.content}（来自本店知识库：${known.entry.title}）`
  // Two questions at once get two answers, each once.
  const told = new Set(question.split(/[?？]/).flatMap(part => {
    const [, answer] = answers.find(([asked]) => asked.test(part)) ?? []
    return answer ? answer(store, shop, part) ?? WHICH_TIME : []
  }))
  const isUnclear = told.delete(WHICH_TIME)
  return [told.size && [...told].join('\n') + SOURCE, isUnclear && WHICH_TIME].filter(Boolean).join('\n') || CANT
}

/** The talk so far comes along; by plain rules each question is answered by itself. */
export interface Question { question: string; history?: object[]; messages?: object[] }

/** For every page with an adviser. That the month's questions are used up is his answer too: of a refusal these pages show nothing. */
export function answerMerchant(call: Call<Question>, scene: 'query' | 'chat' = 'query') {
  const { store, ownShop } = call
  const question = call.text('question') || refuse('请输入问题')
  const spent = whySpent(store, ownShop.id, scene)
  if (spent) return { answer: spent }
  const answer = answerFor(store, ownShop, question)
  useAi(store, ownShop.id, scene, question.slice(0, 50))
  return { answer }
}
