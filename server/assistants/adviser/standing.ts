/** How the shop stands: its facts, its health, how it does beside others, who works for it. */
import { figuresOf } from '../../back-office/staff/figures'
import { quotaOf } from '../../billing/ai-usage/quota'
import { DAY, dayOf } from '../../core/town-time'
import { staff } from '../../identity/accounts/tables'
import { aheadOf } from '../../sales/figures'
import { dimensions, healthOf } from '../../sales/health'
import { type Abilities, type Asked } from './ability'
import { letters } from './letters'
import { opinions } from './opinions'

const lastMonth = () => new Date(Date.now() - 30 * DAY).toISOString()
const MOST = 3

const sides = { member_activity: '会员活跃', revenue_growth: '营收增长', new_customer: '拉新', repurchase_rate: '复购', reputation: '口碑', ai_usage: 'AI使用' }

/** Of what stands on the shop's page, the part that is asked. */
function tellFacts({ shop, question }: Asked): string {
  const facts: [said: RegExp, fact: string][] = [
    [/[开关]门|营业|几点|时间|休息/, shop.hours ? `营业时间写的是${shop.hours}` : '没有写营业时间'], [/电话|号码/, shop.phone ? `电话写的是${shop.phone}` : '没有写电话'],
    [/地址|哪条路|位置/, `地址写的是${shop.address}`], [/开通|多久|几年|什么时候加入|哪天/, `${dayOf(shop.createdAt)}开通`], [/店名|名字|叫什么/, `店名是${shop.name}`], [/介绍/, shop.intro ? `介绍写的是“${shop.intro}”` : '没有写介绍'],
  ]
  const wanted = facts.filter(([said]) => said.test(question))
  return `${(wanted.length ? wanted : facts.slice(0, 4)).map(([, fact]) => fact).join('，')}。要改，在商户中心点“店铺设置”。`
}

export const standing = {
  ...opinions,
  ...letters,
  health: {
    answer: ({ store, shop, question }) => {
      const { score, summary, dimensions: scores } = healthOf(store, shop.id)
      const [worst, ...others] = dimensions.toSorted((a, b) => scores[a] - scores[b])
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
    answer: ({ shop, question }) => {
      const told = /关注|粉丝/.test(question) ? `有${shop.followCount}人关注本店。` : /收藏|赞/.test(question) ? `有${shop.likeCount}人给本店点赞。` : `店铺页面一共被看过${shop.viewCount}次。`
      return `${told}这里只有总数，没有每天的${/谁/.test(question) ? '，也没有名单' : ''}。`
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
      const one = team.find(({ name }) => question.includes(name))
      const unknown = '卖了多少、上了几天班，App里不记。'
      if (one) return /电话|号码|手机|联系/.test(question) ? `${one.name}的电话是${one.phone}。` : `${one.name}带来${one.brought}位新会员。${/带来|推广|拉/.test(question) ? '' : unknown}`
      if (team.length && /几个|多少|有谁|都叫|有哪些/.test(question) && /店员|员工/.test(question) && !/带|拉|推/.test(question)) return `登记了${team.length}位员工：${team.map(({ name }) => name).join('、')}。`
      if (team.length && /谁|哪个|哪位/.test(question)) return !team[0].brought ? `还没有员工带来新会员。${unknown}` : `带来新会员最多的是${team[0].name}（${team[0].brought}位）${team.length > 1 ? `，后面是${team.slice(1, MOST).map(({ name, brought }) => `${name}（${brought}位）`).join('、')}` : ''}。${/带|拉|推/.test(question) ? '' : unknown}`
      return team.length ? `登记了${team.length}位员工：${team.map(({ name, brought }) => `${name}（带来${brought}位新会员）`).join('、')}。排班和各人卖了多少没有记录。` : '还没有登记员工。排班和各人卖了多少也没有记录。'
    },
  },
} satisfies Abilities
