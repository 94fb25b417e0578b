/** The shop's members: how many, who they are, who comes and who doesn't any more. */
import { sql } from 'drizzle-orm'
import { daysUntil } from '../autopilot/calendar'
import { cards } from '../cards/tables'
import { usualRhythm } from '../customers/record'
import { daysSince, inStage, lastSeen, shareOf, stagesOf } from '../customers/standing'
import { shopFigures } from '../figures'
import { membersOf } from '../members/membership'
import { shopMembers } from '../members/tables'
import { dayAfter, dayOf } from '../town-time'
import { type Abilities, type Asked, inFigures, money, sentences, within } from './ability'
import { memberNamed, nameOf } from './named'

const FEW = 5

function tellAsleep({ store, shop: { id: shopId } }: Asked): string {
  const { asleep, lost } = stagesOf(store, shopId)
  if (!asleep) return '没有超过60天没来的会员，保持住。'
  const gone = store.all(shopMembers, [{ shopId, leftAt: null }, sql`(${inStage('dormant')} or ${inStage('lost')})`], { order: '-spent', limit: FEW })
  const names = gone.map(member => `${nameOf(store, member)}（${daysSince(lastSeen(member))}天没来）`).join('、')
  return `有${asleep}位会员超过60天没来消费${lost ? `，其中${lost}位半年没来` : ''}：${names}${asleep > FEW ? '等' : ''}。`
}

function tellPerson({ store, shop, question }: Asked): string {
  const member = memberNamed(store, shop, question)?.row
  if (!member) return '本店会员里没有找到这个名字。可以在“会员列表”里按昵称或手机号搜。'
  const held = store.all(cards, { shopId: shop.id, memberId: member.memberId, disabled: false }).map(({ kind, name, balance, usesLeft }) => kind === 1 ? `${name}余额${money(balance)}` : kind === 2 ? `${name}剩${usesLeft}次` : name)
  return sentences(
    `${nameOf(store, member)}来消费过${member.purchases}次，一共${money(member.spent)}`,
    member.lastPurchaseAt ? `，上次是${dayOf(member.lastPurchaseAt)}（${daysSince(member.lastPurchaseAt)}天前）` : '，入会后还没有消费过', '。',
    held.length && `有会员卡：${held.join('、')}。`,
    /电话|手机|号码|联系/.test(question) && (member.phone ? `电话是${member.phone}。` : '他没有把手机号授权给本店。'),
  )
}

export const members = {
  newMembers: {
    asked: `今天来了几个新会员/这个月新增多少会员/新客有多少/昨天新增几个客人/新顾客多吗/这周有几个人入会/最近有没有新会员/新来的客人有几个/多少人新加入/本月拉新多少/今天有新人入会吗/最近有没有新会员进来/上个月新增几个会员/新会员有几个`,
    answer: inFigures('近30天', ({ newMembers, members }, when) => `${when}新增${newMembers}位会员，全店现在有${members}位。`),
  },
  members: {
    asked: `我一共有多少会员/会员总数/有多少会员/会员情况怎么样/客人总共有几个/现在有几个会员/会员多少人/活跃会员有多少/会员分布/我有多少客人/有多少人办了会员/会员一共几个/我的客人都是什么人/我有哪些客人/会员里活跃的多吗`,
    answer: ({ store, shop }) => {
      const { total, active, new: fresh, dormant, lost } = stagesOf(store, shop.id)
      return `全店有${total}位会员：${active}位常来，${fresh}位是近30天新入会的，${dormant}位超过60天没来，${lost}位半年没来。`
    },
  },
  asleep: {
    asked: `沉睡会员有多少/哪些客人快跑了/哪些老客不来了/好久没来的客人有哪些/流失了多少客人/谁很久没来了/多少人不来了/哪些会员没来消费/有没有流失的顾客/老顾客走了多少/最近谁没来/两个月没来的有谁/沉睡的客人名单/哪些客人快流失了/好久没来的都有谁/哪些人没再来过/有几个会员很久没消费
      怎么让老客人回来/沉睡会员怎么唤醒/怎么召回老顾客/老客不来怎么办/客人不来了怎么办/怎么留住客人/怎么把流失的客人找回来/怎样提高复购/怎么让客人多来几次/如何召回/怎么把他们拉回来/回头客太少怎么办/怎么让客人常来/沉睡会员有多少如何召回/怎么激活老会员/给个促活方案/怎么提高回头率/客人来一次就不来了/老顾客留不住`,
    answer: asked => `${tellAsleep(asked)}想请老客回来，打开“经营建议”点“一键召回”，附一张有期限的券；也可以在“生意Marrowind”里打开自动巡航，让它替你发。`,
  },
  best: {
    asked: `谁消费最多/谁是大客户/最好的客人是谁/vip有哪些/谁来得最勤/哪个会员花钱最多/最忠实的顾客/重点客户是谁/高价值会员/谁最常来/消费排行/前三名的客人/花钱最多的是谁/谁是我最大的客户/消费最多的VIP是谁/最铁的客人有哪些/哪几个客人贡献最大`,
    answer: ({ store, shop: { id: shopId }, question }) => {
      const often = /勤|常来|次数/.test(question)
      const [first, ...others] = store.all(shopMembers, { shopId, leftAt: null }, { order: often ? '-purchases' : '-spent', limit: 3 })
      if (!first?.spent) return '还没有会员消费过。'
      const tell = (member: typeof first) => `${nameOf(store, member)}（${member.purchases}次，${money(member.spent)}）`
      return `${often ? '来得最多' : '消费最多'}的是${tell(first)}${others.length ? `，后面是${others.map(tell).join('、')}` : ''}。`
    },
  },
  person: {
    asked: `客人名最近来过没/客人名来过几次/客人名花了多少钱/客人名上次什么时候来的/客人名的情况/查一下客人名/客人名是会员吗/客人名喜欢什么/客人名电话多少/客人名还剩多少余额/客人名/客人名卡里还有多少钱/客人名多久没来了/客人名消费多少`,
    answer: tellPerson,
  },
  visits: {
    asked: `一天大概来多少人/每天来几个客人/今天来了多少客人/今天来了几个人/昨天客流量多少/这周来了多少人/到店人数/客流怎么样/进店多少人/有多少人来过店里/今天人多吗/这个月来了多少客人/昨天来了几个客人/店里人气怎么样
      回头客多不多/复购率多少/老客占多少/回头率怎么样/多少人来过第二次/老顾客多还是新顾客多/有多少熟客/几个人是再来的/老顾客占几成/回头客占比/复购怎么样/老客多吗/客人里多少是老面孔`,
    answer: within('近30天', ({ name, from, to }, { store, shop }) => {
      const { visits, repeatVisits, days } = shopFigures(store, shop.id, from, to)
      if (!visits) return `${name}还没有人到店消费。`
      return `${name}到店${visits}人次${days.length > 1 ? `，平均每天${Math.round(visits / days.length * 10) / 10}人` : ''}；其中${repeatVisits}人次是来过的老客，占${shareOf(repeatVisits, visits)}%。付现金的客人不在里面。`
    }),
  },
  rhythm: {
    asked: `老客人多久来一次/客人隔多久来一回/会员一般几天来一次/复购周期多长/客人多长时间来一次/熟客多久光顾一次`,
    answer: ({ store, shop }) => {
      const regulars = membersOf(store, shop.id).filter(({ purchases }) => purchases > 1)
      const days = usualRhythm(regulars)
      return days ? `来过两次以上的会员有${regulars.length}位，平均${days}天来一次。` : '还没有会员在不同的日子来过，看不出规律。'
    },
  },
  birthdays: {
    asked: `快过生日的会员有谁/今天谁过生日/这个月过生日的客人/哪个会员要生日了/下周谁生日/有没有人今天生日/生日会员有几个/最近有会员过生日吗/谁要过生日了`,
    answer: ({ store, shop }) => {
      const known = membersOf(store, shop.id).filter(({ birthday }) => birthday)
      const soon = known.map(member => ({ member, days: daysUntil(member.birthday) })).filter(({ days }) => days <= 30).sort((a, b) => a.days - b.days)
      const today = soon.filter(({ days }) => !days).length
      return `${today ? `今天有${today}位会员过生日。` : '今天没有会员过生日。'}${soon.length
        ? `30天内有${soon.map(({ member, days }) => `${nameOf(store, member)}（${dayAfter(dayOf(), days).slice(5).replace('-', '月')}日）`).join('、')}。在“经营建议”里可以发生日祝福。`
        : `30天内也没有；登记了生日的会员有${known.length}位。`}`
    },
  },
} satisfies Abilities
