/** How the shop stands: what people say, how it does beside others, who works for it, what the app does by itself. */
import { sql } from 'drizzle-orm'
import { staff } from '../accounts/tables'
import { quotaOf } from '../ai-usage/quota'
import { byCruise, effectsOf } from '../autopilot/letters'
import { kinds } from '../autopilot/rules'
import { aiLetters, cruiseRules } from '../autopilot/tables'
import { shareOf } from '../customers/standing'
import { aheadOf } from '../figures'
import { dimensions, healthOf } from '../health'
import { numberOf } from '../hearing/numbers'
import { periodsIn } from '../hearing/period'
import { notices } from '../notices/tables'
import { products } from '../products/tables'
import { type Review, reviews } from '../reviews/tables'
import { figuresOf } from '../staff/figures'
import type { Store } from '../store'
import { DAY, dayAfter, dayOf, startOf } from '../town-time'
import { type Abilities, type Asked, money, within } from './ability'
import { nameOf } from './named'
import { isThere } from './wanted'

/**
 * A function, not a constant, so that a server that runs for weeks still counts back from the
 * moment of the question.
 */
const lastMonth = () => new Date(Date.now() - 30 * DAY).toISOString()
/**
 * A score up to this one is poor, anything above it good, so each review is one or the other.
 */
const POOR = 3
const MOST = 3
const MANY = 10

/**
 * The names shown for the dimensions of healthOf. The keys must match those in dimensions, as the
 * health answer looks each one up here.
 */
const sides = { member_activity: '会员活跃', revenue_growth: '营收增长', new_customer: '拉新', repurchase_rate: '复购', reputation: '口碑', ai_usage: 'AI使用' }

/**
 * An anonymous review must not give its writer away, so the member isn't even looked up for it.
 */
const quoteIn = (store: Store) => ({ score, content, anonymous, memberId }: Review) => `${anonymous ? '匿名客人' : nameOf(store, { memberId })}${score}分：“${content}”`

/** What customers write about, in their words. */
const topics: [said: RegExp, written: RegExp][] = [
  [/等|慢|快不快|排队/, /等|慢|排队|久/], [/甜/, /甜|糖/], [/贵|(?<!评)价/, /贵|价|实惠|便宜/], [/服务|态度|店员/, /服务|态度|热情|耐心|店员/], [/味道|好[吃喝]|难[吃喝]|口味/, /味|好[吃喝]|难[吃喝]/], [/卫生|干净|脏|头发/, /干净|卫生|脏|头发/],
  [/环境|吵|隔音/, /环境|吵|隔音|安静/], [/分量|量少|杯子小/, /分量|量[少小大]|小了/],
]

/** The number alone, the good ones, the bad ones, or those that speak of something. */
function tellReviews({ store, shop, question }: Asked): string {
  const [period] = periodsIn(question)
  const all = store.all(reviews, { shopId: shop.id, published: true }, { order: '-createdAt' })
  // Both ends of the period count, by the town's day. all is kept beside it, because the shop's
  // score goes with the number of all reviews, not with those of a period.
  const told = period ? all.filter(({ createdAt }) => dayOf(createdAt) >= period.from && dayOf(createdAt) <= period.to) : all
  const when = period?.name ?? ''
  if (!told.length) return `${when}还没有人评价过。`
  const quote = quoteIn(store)
  const quoted = (some: Review[]) => some.length ? `：${some.slice(0, MOST).map(quote).join('；')}` : ''
  const [poor, good] = [told.filter(({ score }) => score <= POOR), told.filter(({ score }) => score > POOR)]
  const stars = /([1-5一二三四五])[分星](以下)?/.exec(question)
  // Comes before the words for good and bad, so 一星差评有几条 counts the one-star reviews alone and not
  // all the poor ones.
  if (stars) {
    const same = told.filter(({ score }) => stars[2] ? score < numberOf(stars[1]) : score === numberOf(stars[1]))
    return `${when}${numberOf(stars[1])}分${stars[2] ?? ''}的评价有${same.length}条${quoted(same)}。`
  }
  // 18 good ones of 20 give 90%. told isn't empty here, so there is something to divide by.
  if (/好评率/.test(question)) return `${when}好评率${shareOf(good.length, told.length)}%：${told.length}条里${good.length}条是好评。`
  // With 为什么, 怎么 or 哪里 the reasons are wanted rather than the number, so such questions go on to
  // the reviews themselves.
  if (/评分|几分|多少分|几颗?星|打.{0,2}分/.test(question) && !/为什么|怎么|哪里/.test(question)) return `店铺评分${shop.score}分，共${all.length}条评价。`
  // The first topic that fits is taken. A topic has one pattern for the question and another for
  // the reviews, often a wider one: asking about 甜 also finds those who wrote 糖.
  const topic = topics.find(([said]) => said.test(question))
  if (topic && !/好评|差评/.test(question)) {
    const about = told.filter(({ content }) => topic[1].test(content))
    return about.length ? `有${about.length}条说到这个${quoted(about)}。` : `${told.length}条评价里没有人说到这个。`
  }
  if (/差评|骂|坏话|投诉|不满|不好(?!不)|抱怨|吐槽|低分|嫌|意见|扣/.test(question)) return poor.length ? `${isThere(question, 1)}${when}${POOR}分以下的有${poor.length}条${quoted(poor)}。` : `${when}没有差评。`
  if (/好评|夸|表扬/.test(question)) return `${isThere(question, good.length)}${when}好评有${good.length}条${/几|多少/.test(question) ? '' : quoted(good)}。`
  if (/几条|多少条|多少个评/.test(question)) return `${when}有${told.length}条评价。`
  return `店铺评分${shop.score}分，共${all.length}条评价。${when || '最近'}的${quoted(told)}。${poor.length ? `${POOR}分以下的有${poor.length}条。` : '没有差评。'}`
}

/** Says nothing of what is asked. */
const COMMON = /[有没的我们你您能不可以吗怎么回咋说是用什在这那了呢吧人家客问会要答该几点\s，,。？?]/g
/**
 * Works by single characters, so no words have to be cut out: 能停车吗 leaves 停 and 车.
 */
const signsOf = (text: string) => new Set(text.replace(COMMON, ''))

/** What the shop says of itself answers what its customers ask. */
function tellClients({ store, shop, question }: Asked): string {
  // Opening hours have a field of their own and are answered from it. If it is empty the question
  // goes on to the search through the texts.
  if (/[开关]门|营业|几点/.test(question) && shop.hours) return `可以这样回：“我们${shop.hours.replace('-', '到')}都在，欢迎您来。”`
  // Drops what leads up to the question, through the first 问: 客人问能停车吗 is searched as 能停车吗.
  const wanted = signsOf(question.replace(/.*?问/, ''))
  const onShelf = store.all(products, { shopId: shop.id, onSale: true, deletedAt: null }).map(({ name, description }) => `${name}：${description}`)
  // Everything the shop has written, cut into single sentences so that the answer quotes one of
  // them and not the whole story. Empty pieces are dropped.
  const lines = [...shop.tags, ...shop.profileTags, ...`${shop.intro}。${shop.story}`.split(/[。！；\n]/), ...onShelf].filter(Boolean)
  const shared = (line: string) => { const signs = signsOf(line); return [...wanted].filter(sign => signs.has(sign)).length }
  // The sort is stable, so of two lines that share equally many characters the earlier one wins:
  // tags before the introduction, products last.
  const best = lines.toSorted((a, b) => shared(b) - shared(a))[0]
  // At least half of the characters asked must be in the line: of three, two are needed. An empty
  // wanted has to be turned away itself, since 0 >= 0 would let any line pass.
  return best && wanted.size && shared(best) >= wanted.size / 2 ? `可以照店铺资料回：“${best.replace(/。$/, '')}。”`
    : '店铺资料里没写这个，照实回他就行。常有人问的，写进商户中心的“SEO画像”，小管家以后能替你答。'
}

/** Of what stands on the shop's page, the part that is asked. */
function tellFacts({ shop, question }: Asked): string {
  // The order matters: when the question fits none of these, the first four are told, that is
  // hours, phone, address and the day of opening.
  const facts: [said: RegExp, fact: string][] = [
    [/[开关]门|营业|几点|时间|休息/, shop.hours ? `营业时间写的是${shop.hours}` : '没有写营业时间'], [/电话|号码/, shop.phone ? `电话写的是${shop.phone}` : '没有写电话'],
    [/地址|哪条路|位置/, `地址写的是${shop.address}`], [/开通|多久|几年|什么时候加入|哪天/, `${dayOf(shop.createdAt)}开通`], [/店名|名字|叫什么/, `店名是${shop.name}`], [/介绍/, `介绍写的是“${shop.intro}”`],
  ]
  const wanted = facts.filter(([said]) => said.test(question))
  return `${(wanted.length ? wanted : facts.slice(0, 4)).map(([, fact]) => fact).join('，')}。要改，在商户中心点“店铺设置”。`
}

const WHERE = '在“生意Marrowind”里点“自动巡航”旁边的“设置”，可以开关和修改。'

/** What the app does by itself: its rules, what it wrote to whom, or what came of it. */
const tellCruise = within('近30天', ({ name, from, to }, { store, shop: { id: shopId }, question }) => {
  const rules = store.all(cruiseRules, { shopId })
  const told = rules.length ? `有${rules.length}条规则：${rules.map(({ kind, enabled }) => `${kinds[kind].name}${enabled ? '' : '（已暂停）'}`).join('、')}。` : '还没有规则。'
  const meaning = '自动巡航按规则替你给会员发站内信和券，比如生日、好久没来的时候。'
  // Must come before the test for 什么 further down, which 是什么 would also match. This answer and the
  // next need no letters, so they work for a shop whose cruise has sent nothing.
  if (/是什么|什么意思|干嘛|乱发|打扰/.test(question)) return `${meaning}${told}${WHERE}`
  if (/规则|开着|开了哪|怎么配/.test(question)) return `${told}${WHERE}`
  const sent = store.all(aiLetters, [{ shopId, result: 'sent' }, byCruise, sql`${aiLetters.at} >= ${startOf(from)} and ${aiLetters.at} < ${startOf(dayAfter(to, 1))}`], { order: '-at' })
  if (!sent.length) return `${name}自动巡航没有发过站内信。${told}`
  const names = [...new Set(sent.map(({ memberId }) => nameOf(store, { memberId })))]
  if (/谁/.test(question)) return `${name}自动发给了${names.slice(0, MANY).join('、')}${names.length > MANY ? '等' : ''}${names.length}位。`
  if (/什么|啥|说了/.test(question)) {
    // From each letter to its rule and on to the rule's text, each text once: fifty letters of one
    // rule give one entry. A letter whose rule is no longer among the shop's rules adds none.
    const texts = [...new Set(sent.flatMap(({ ruleId }) => rules.filter(({ id }) => id === ruleId).map(({ kind, action }) => `${kinds[kind].name}${action?.content ? `“${action.content}”` : ''}`)))]
    return `${name}自动发了${sent.length}封站内信：${texts.join('；')}。`
  }
  const { letters, used, revenue } = effectsOf(store, shopId, startOf(from), byCruise)
  // effectsOf is given only a start, so for a period that ended before today the figures run on
  // until now, and the answer says so with 到现在.
  return `${to < dayOf() ? `${name}到现在，` : name}自动巡航发出${letters}封站内信，带回${used}次用券，收款${money(revenue)}。`
})

export const standing = {
  askedByClients: {
    answer: tellClients,
  },
  reviews: {
    answer: tellReviews,
  },
  health: {
    answer: ({ store, shop, question }) => {
      const { score, summary, dimensions: scores } = healthOf(store, shop.id)
      // Weakest first. toSorted leaves the shared list of dimensions as it is; sort would reorder
      // it for everyone who imports it.
      const [worst, ...others] = dimensions.toSorted((a, b) => scores[a] - scores[b])
      // With a score of 0 only the summary is told, and no side is named as the weakest.
      if (!score) return `${summary}。`
      const low = `最弱的是${sides[worst]}（${scores[worst]}分）`
      return /[低差弱]|短板|拖后腿|毛病|问题|不好|提|为什么|怎么上/.test(question) ? `${low}，其次是${sides[others[0]]}（${scores[others[0]]}分）。健康度一共${score}分。`
        : `健康度${score}分，${summary}。${low}，其余${others.map(name => `${sides[name]}${scores[name]}`).join('、')}。`
    },
  },
  rank: {
    answer: ({ store, shop }) => `别家卖多少我看不到，只知道名次：近30天你的收款超过了本地${aheadOf(store, shop.id, 'takings', lastMonth())}%的店，新增会员超过${aheadOf(store, shop.id, 'newMembers', lastMonth())}%。`,
  },
  shopFacts: {
    answer: tellFacts,
  },
  views: {
    isNow: true,
    // These are running totals on the shop's row, so a question about a day or about who it was
    // gets the total and is told that there is no more.
    answer: ({ shop, question }) => {
      const told = /关注|粉丝/.test(question) ? `有${shop.followCount}人关注本店。` : /收藏|赞/.test(question) ? `有${shop.likeCount}人给本店点赞。` : `店铺页面一共被看过${shop.viewCount}次。`
      return `${told}这里只有总数，没有每天的${/谁/.test(question) ? '，也没有名单' : ''}。`
    },
  },
  letters: {
    answer: within('近30天', ({ name, from, to }, { store, shop, question }) => {
      // Read and unread letters are fetched together and split below, so the two counts add up to
      // the number sent.
      const sent = store.all(notices, [{ shopId: shop.id }, sql`${notices.at} >= ${startOf(from)} and ${notices.at} < ${startOf(dayAfter(to, 1))}`])
      if (!sent.length) return `${name}没有给会员发过站内信。`
      const [seen, unseen] = [sent.filter(({ read }) => read), sent.filter(({ read }) => !read)]
      const names = (some: typeof sent) => [...new Set(some.map(({ memberId }) => nameOf(store, { memberId })))].slice(0, MANY).join('、')
      // 没 turns the question to those who haven't read theirs. If there are none, that is said in
      // place of an empty list.
      if (/谁|哪些人/.test(question)) return /没/.test(question) ? `${name}发的站内信，${unseen.length ? `没看的有${names(unseen)}` : '都有人看了'}。` : `${name}的站内信发给了${names(sent)}。`
      return `${name}给会员发出${sent.length}封站内信，${seen.length}封看了，${unseen.length}封还没看。${/短信/.test(question) ? 'App发的是站内信，不发手机短信。' : ''}`
    }),
  },
  cruise: {
    answer: tellCruise,
  },
  quota: {
    answer: ({ store, shop }) => {
      const { remaining, total } = quotaOf(store, shop.id, 'ai_chat')
      return `这个月还能问我${remaining}次（共${total}次），答不上来的不算。其他AI功能的次数在“AI消费明细”里，用完了可以在那里买加量包。`
    },
  },
  staff: {
    answer({ store, shop, question }) {
      // The count is worked out once for each person and kept beside the name. The most successful
      // come first, and the answers below rely on that order.
      const team = store.all(staff, { shopId: shop.id, removedAt: null }).map(person => ({ ...person, brought: figuresOf(store, person).new_member_count })).sort((a, b) => b.brought - a.brought)
      // Everyone whose name stands in the question. Two or more are compared, one is told alone,
      // and with none the question is about the whole team.
      const [one, ...others] = team.filter(({ name }) => question.includes(name))
      if (others.length) return `${[one, ...others].map(({ name, brought }) => `${name}带来${brought}位新会员`).join('，')}。`
      const unknown = '卖了多少、上了几天班，App里不记。'
      if (one) return /电话|号码|手机|联系/.test(question) ? `${one.name}的电话是${one.phone}。` : `${one.name}带来${one.brought}位新会员。${/带来|推广|拉/.test(question) ? '' : unknown}`
      // Who brought how many is not a question for the register: 店员里谁带来多少新会员 has 带 and goes on to
      // the ranking.
      if (team.length && /几个|多少|有谁|都叫|有哪些/.test(question) && /店员|员工/.test(question) && !/带|拉|推/.test(question)) return `登记了${team.length}位员工：${team.map(({ name }) => name).join('、')}。`
      // team isn't empty here, so team[0] exists. The slice adds up to two more, which makes at
      // most MOST in all.
      if (team.length && /谁|哪个|哪位/.test(question)) return `带来新会员最多的是${team[0].name}（${team[0].brought}位）${team.length > 1 ? `，后面是${team.slice(1, MOST).map(({ name, brought }) => `${name}（${brought}位）`).join('、')}` : ''}。${/带|拉|推/.test(question) ? '' : unknown}`
      return team.length ? `登记了${team.length}位员工：${team.map(({ name, brought }) => `${name}（带来${brought}位新会员）`).join('、')}。排班和各人卖了多少没有记录。` : '还没有登记员工。排班和各人卖了多少也没有记录。'
    },
  },
} satisfies Abilities
