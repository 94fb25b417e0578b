/** How the shop stands: what people say, how it does beside others, who works for it, what the app does by itself. */
import { sql } from 'drizzle-orm'
import { staff } from '../accounts/tables'
import { quotaOf } from '../ai-usage/quota'
import { byCruise, effectsOf } from '../autopilot/letters'
import { kinds } from '../autopilot/rules'
import { cruiseRules } from '../autopilot/tables'
import { aheadOf } from '../figures'
import { dimensions, healthOf } from '../health'
import { numberOf } from '../hearing/numbers'
import { notices } from '../notices/tables'
import { products } from '../products/tables'
import { type Review, reviews } from '../reviews/tables'
import { figuresOf } from '../staff/figures'
import type { Store } from '../store'
import { DAY, dayAfter, dayOf, startOf } from '../town-time'
import { type Abilities, type Asked, money, sentences, within } from './ability'
import { nameOf } from './named'

const lastMonth = () => new Date(Date.now() - 30 * DAY).toISOString()
const POOR = 3
const MOST = 3

const sides = { member_activity: '会员活跃', revenue_growth: '营收增长', new_customer: '拉新', repurchase_rate: '复购', reputation: '口碑', ai_usage: 'AI使用' }

const quoteIn = (store: Store) => ({ score, content, anonymous, memberId }: Review) => `${anonymous ? '匿名客人' : nameOf(store, { memberId })}${score}分：“${content}”`

/** The good ones, the bad ones, or those that speak of something. */
function tellReviews({ store, shop, question }: Asked): string {
  const told = store.all(reviews, { shopId: shop.id, published: true }, { order: '-createdAt' })
  if (!told.length) return '还没有人评价过。'
  const quote = quoteIn(store)
  const all = `店铺评分${shop.score}分，共${told.length}条评价。`
  const stars = /([1-5一二三四五])[分星]/.exec(question)?.[1]
  if (stars) {
    const same = told.filter(({ score }) => score === numberOf(stars))
    return `${numberOf(stars)}分的评价有${same.length}条${same.length ? `：${same.slice(0, MOST).map(quote).join('；')}` : ''}。`
  }
  const poor = told.filter(({ score }) => score <= POOR)
  const tellPoor = poor.length ? `${POOR}分以下的有${poor.length}条：${poor.slice(0, MOST).map(quote).join('；')}。` : '没有差评。'
  if (/差评|骂|坏话|投诉|不满|不好|抱怨|吐槽|低分|嫌|意见/.test(question)) return `${tellPoor}${all}`
  const good = told.filter(({ score }) => score > POOR)
  if (/好评|夸|表扬|满意/.test(question)) return `${good.length}条是好评${good.length ? `，比如${good.slice(0, MOST).map(quote).join('；')}` : ''}。${all}`
  return `${all}最近的：${told.slice(0, MOST).map(quote).join('；')}。${poor.length ? tellPoor : '没有差评。'}`
}

/** Says nothing of what is asked. */
const COMMON = /[有没的我们你您能不可以吗怎么回咋说是用什在这那了呢吧人家客问会要答该几点\s，,。？?]/g
const signsOf = (text: string) => new Set(text.replace(COMMON, ''))

/** What the shop says of itself answers what its customers ask. */
function tellClients({ store, shop, question }: Asked): string {
  if (/[开关]门|营业|几点/.test(question) && shop.hours) return `可以这样回：“我们${shop.hours.replace('-', '到')}都在，欢迎您来。”`
  const wanted = signsOf(question.replace(/.*?问/, ''))
  const onShelf = store.all(products, { shopId: shop.id, onSale: true, deletedAt: null }).map(({ name, description }) => `${name}：${description}`)
  const lines = [...shop.tags, ...shop.profileTags, ...`${shop.intro}。${shop.story}`.split(/[。！；\n]/), ...onShelf].filter(Boolean)
  const shared = (line: string) => { const signs = signsOf(line); return [...wanted].filter(sign => signs.has(sign)).length }
  const best = lines.toSorted((a, b) => shared(b) - shared(a))[0]
  return best && wanted.size && shared(best) >= wanted.size / 2 ? `可以照店铺资料回：“${best.replace(/。$/, '')}。”`
    : '店铺资料里没写这个，照实回他就行。常有人问的，写进商户中心的“SEO画像”，小管家以后能替你答。'
}

export const standing = {
  askedByClients: {
    answer: tellClients,
  },
  reviews: {
    answer: tellReviews,
  },
  health: {
    answer: ({ store, shop }) => {
      const { score, summary, dimensions: scores } = healthOf(store, shop.id)
      return score ? `健康度${score}分，${summary}。六项里${dimensions.toSorted((a, b) => scores[a] - scores[b]).map(name => `${sides[name]}${scores[name]}`).join('、')}。` : `${summary}。`
    },
  },
  rank: {
    answer: ({ store, shop }) => `别家卖多少我看不到，只知道名次：近30天你的收款超过了本地${aheadOf(store, shop.id, 'takings', lastMonth())}%的店，新增会员超过${aheadOf(store, shop.id, 'newMembers', lastMonth())}%。`,
  },
  shopFacts: {
    answer: ({ shop }) => `${shop.name}：${[shop.hours && `营业时间${shop.hours}`, shop.phone && `电话${shop.phone}`, shop.address && `地址${shop.address}`, `${dayOf(shop.createdAt)}开通`].filter(Boolean).join('，')}。要改，在商户中心点“店铺设置”。`,
  },
  views: {
    isNow: true,
    answer: ({ shop }) => `店铺页面一共被看过${shop.viewCount}次，有${shop.followCount}人关注、${shop.likeCount}人点赞。这里只有总数，没有每天的。`,
  },
  letters: {
    answer: within('近30天', ({ name, from, to }, { store, shop }) => {
      const sent = store.all(notices, [{ shopId: shop.id }, sql`${notices.at} >= ${startOf(from)} and ${notices.at} < ${startOf(dayAfter(to, 1))}`])
      return sent.length ? `${name}给会员发出${sent.length}封站内信，${sent.filter(({ read }) => read).length}封有人看了。` : `${name}没有给会员发过站内信。`
    }),
  },
  cruise: {
    answer: ({ store, shop: { id: shopId } }) => {
      const { letters, used, revenue } = effectsOf(store, shopId, lastMonth(), byCruise)
      const rules = store.all(cruiseRules, { shopId })
      return sentences(
        letters ? `自动巡航近30天发出${letters}封站内信，带回${used}次用券，收款${money(revenue)}。` : '自动巡航会按规则替你给会员发站内信和券，近30天还没有发过。',
        rules.length && `本店有${rules.length}条规则：${rules.map(({ kind, enabled }) => `${kinds[kind].name}${enabled ? '' : '（已暂停）'}`).join('、')}。`,
        '在“生意Marrowind”里点“自动巡航”旁边的“设置”，可以开关和修改。',
      )
    },
  },
  quota: {
    answer: ({ store, shop }) => {
      const { remaining, total } = quotaOf(store, shop.id, 'ai_chat')
      return `这个月还能问我${remaining}次（共${total}次），答不上来的不算。其他AI功能的次数在“AI消费明细”里，用完了可以在那里买加量包。`
    },
  },
  staff: {
    answer({ store, shop, question }) {
      const team = store.all(staff, { shopId: shop.id, removedAt: null }).map(person => ({ ...person, brought: figuresOf(store, person).new_member_count })).sort((a, b) => b.brought - a.brought)
      const [one, ...others] = team.filter(({ name }) => question.includes(name))
      if (others.length) return `${[one, ...others].map(({ name, brought }) => `${name}带来${brought}位新会员`).join('，')}。`
      if (one) return `${one.name}的电话是${one.phone}，带来${one.brought}位新会员。卖了多少、上了几天班，App里不记。`
      return team.length ? `登记了${team.length}位员工：${team.map(({ name, brought }) => `${name}（带来${brought}位新会员）`).join('、')}。排班和各人卖了多少没有记录。` : '还没有登记员工。排班和各人卖了多少也没有记录。'
    },
  },
} satisfies Abilities
