/** Plain rules that make advice of a shop's facts. The first that holds is the day's; all that hold are what to do. */
import type { Facts } from './facts'
import type { AdviceKind, AdviceSubject } from './tables'

interface Finding {
  kind: AdviceKind
  about: AdviceSubject
  holds: (facts: Facts) => boolean
  title: (facts: Facts) => string
  why: (facts: Facts) => string
  /** What to do, in a few words; `type` names the page that does it. */
  action: string
  type: 'recall' | 'birthday' | 'optimize'
}

const JOIN = '请到店的顾客扫“员工推广”里的推广码入会（没有员工时先添加自己）'

const findings: Finding[] = [
  {
    kind: 'birthday_care', about: 'member', type: 'birthday', action: '发送生日祝福',
    holds: ({ birthdays }) => birthdays > 0,
    title: ({ birthdays }) => `今天有${birthdays}位会员过生日`,
    why: () => '一句祝福加一张小额券，是最不费力的回访。',
  },
  {
    kind: 'daily_operation', about: 'product', type: 'optimize', action: '把商品放上来',
    holds: ({ onSale }) => !onSale,
    title: () => '店里还没有在售的商品',
    why: () => '顾客在商城里看不到可以买的东西。拍一张照片，几分钟就能上架第一款。',
  },
  {
    kind: 'member_acquisition', about: 'marketing', type: 'optimize', action: '发展首批会员',
    holds: ({ members }) => !members,
    title: () => '先发展第一批会员',
    why: ({ onSale, welcomes }) => `${onSale ? `${onSale}款商品已在售，` : ''}还没有会员。${JOIN}${welcomes ? '，入会就送新人券' : ''}。`,
  },
  {
    kind: 'daily_operation', about: 'marketing', type: 'optimize', action: '把营收拉回来',
    holds: ({ growth }) => growth('takings') <= -10,
    title: ({ growth }) => `近7天营收比前7天少了${-growth('takings')}%`,
    why: ({ hot: [best] }) => best ? `卖得最好的是${best.name}，给它配一张限时券，先把客流带回来。` : '发一张限时券，先把客流带回来。',
  },
  {
    kind: 'member_recall', about: 'member', type: 'recall', action: '召回沉睡会员',
    holds: ({ asleep }) => asleep > 0,
    title: ({ asleep }) => `${asleep}位会员超过60天没来了`,
    why: ({ members }) => `全部会员有${members}位。给没来的人发一条消息，附上一张下次可用的券。`,
  },
  {
    kind: 'member_growth', about: 'marketing', type: 'optimize', action: '请顾客入会',
    holds: ({ members, week }) => members > 0 && week.newMembers === 0,
    title: () => '这一周没有新会员',
    why: ({ welcomes }) => `${JOIN}${welcomes ? '，结账时说一句“入会送券”' : ''}。`,
  },
  {
    kind: 'daily_operation', about: 'product', type: 'optimize', action: '带动滞销商品',
    holds: ({ slow }) => slow.length > 0,
    title: ({ slow: [first] }) => `${first.name}30天没有人预订`,
    why: () => '换一张照片，或者和热销的商品搭成套餐；还是不动，就先下架。',
  },
]

/** What writes to some of the members, not to think about. */
export const toMembers = findings.filter(({ type }) => type !== 'optimize').map(({ action }) => action)

const steady: Finding = {
  kind: 'daily_operation', about: 'operation', type: 'optimize', action: '保持节奏',
  holds: () => true, title: () => '经营平稳，保持节奏', why: () => '会员、商品和营收都在正常范围内。',
}

export const findingsIn = (facts: Facts) => {
  const found = findings.filter(({ holds }) => holds(facts))
  return (found.length ? found : [steady]).map(({ kind, about, type, action, title, why }) => ({ kind, about, type, action, title: title(facts), why: why(facts) }))
}
