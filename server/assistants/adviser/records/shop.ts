/** How the shop stands now: its facts, its health, how it does beside others. */
import { DAY, dayOf } from '../../../core/town-time'
import { aheadOf } from '../../../sales/figures'
import { dimensions, healthOf } from '../../../sales/health'
import type { Records } from '../ability'
import type { Asked } from '../question'
import { tellQuota } from '../states/bought'

/**
 * Answers how the shop stands, from the facts and totals on its own record, its health score and
 * its rank among others. The start of the last thirty days is worked out at each call, so a server
 * that runs for weeks doesn't keep an old one. The rank answer passes it to aheadOf twice, once
 * for takings and once for new members, while tellHealth gets its scores from healthOf.
 */
const lastMonth = () => new Date(Date.now() - 30 * DAY).toISOString()

/**
 * The keys must match the names in dimensions, since tellHealth looks the words up by them.
 */
const sides = { member_activity: '会员活跃', revenue_growth: '营收增长', new_customer: '拉新', repurchase_rate: '复购', reputation: '口碑', ai_usage: 'AI使用' }

/** Of what stands on the shop's page, the part that is asked. */
function tellFacts({ shop, said: { about } }: Asked): string {
  const facts: [said: RegExp, fact: string][] = [
    [/[开关]门|营业|几点|时间|休息/, shop.hours ? `营业时间写的是${shop.hours}` : '没有写营业时间'], [/电话|号码/, shop.phone ? `电话写的是${shop.phone}` : '没有写电话'],
    [/地址|哪条路|位置/, `地址写的是${shop.address}`], [/开通|多久|几年|什么时候加入|哪天/, `${dayOf(shop.createdAt)}开通`], [/店名|名字|叫什么/, `店名是${shop.name}`], [/介绍/, shop.intro ? `介绍写的是“${shop.intro}”` : '没有写介绍'],
  ]
  const wanted = facts.filter(([said]) => said.test(about))
  // Every fact that fits is told, so one question can ask for several. If none fits, the first
  // four are: hours, phone, address and opening day. Reordering the list changes that default.
  return `${(wanted.length ? wanted : facts.slice(0, 4)).map(([, fact]) => fact).join('，')}。要改，在商户中心点“店铺设置”。`
}

function tellHealth({ store, shop, said: { about } }: Asked): string {
  const { score, summary, dimensions: scores } = healthOf(store, shop.id)
  // Weakest first, in a copy, so the imported list keeps its order.
  const [worst, ...others] = dimensions.toSorted((a, b) => scores[a] - scores[b])
  // With a score of zero the summary stands alone, and no side is called the weakest.
  if (!score) return `${summary}。`
  const low = `最弱的是${sides[worst]}（${scores[worst]}分）`
  return /[低差弱]|短板|拖后腿|毛病|问题|不好|提|为什么|怎么上/.test(about) ? `${low}，其次是${sides[others[0]]}（${scores[others[0]]}分）。健康度一共${score}分。`
    : `健康度${score}分，${summary}。${low}，其余${others.map(name => `${sides[name]}${scores[name]}`).join('、')}。`
}

function tellViews({ shop, said: { about } }: Asked): string {
  // Followers are tested before likes, and whatever fits neither gets the page views.
  const told = /关注|粉丝/.test(about) ? `有${shop.followCount}人关注本店。` : /收藏|赞/.test(about) ? `有${shop.likeCount}人给本店点赞。` : `店铺页面一共被看过${shop.viewCount}次。`
  return `${told}这里只有总数，没有每天的${/谁/.test(about) ? '，也没有名单' : ''}。`
}

export const standing = {
  health: { answer: tellHealth, never: 'time' },
  rank: {
    answer: ({ store, shop }) => `别家卖多少我看不到，只知道名次：近30天你的收款超过了本地${aheadOf(store, shop.id, 'takings', lastMonth())}%的店，新增会员超过${aheadOf(store, shop.id, 'newMembers', lastMonth())}%。`,
  },
  shopFacts: { answer: tellFacts },
  views: { answer: tellViews, never: 'time' },
  quota: { answer: tellQuota },
} satisfies Records
