/** The shop's members: how many, who they are, who comes and who doesn't any more. */
import { and, desc, eq, gt, gte, isNotNull, lte, sql } from 'drizzle-orm'
import { daysUntil } from '../autopilot/calendar'
import { cards } from '../cards/tables'
import { usualRhythm } from '../customers/record'
import { daysSince, inStage, lastSeen, shareOf, stagesOf } from '../customers/standing'
import { shopFigures } from '../figures'
import { type Period, periodsIn } from '../hearing/period'
import { membersOf } from '../members/membership'
import { shopMembers } from '../members/tables'
import { type Bought, boughtBy } from '../purchases/list'
import { visits } from '../purchases/tables'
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

interface Buyer { name: string; times: number; spent: number }
const MOST = 3

const bestEver = ({ store, shop: { id: shopId } }: Asked, often: boolean): Buyer[] =>
  store.all(shopMembers, [{ shopId, leftAt: null }, gt(shopMembers.spent, 0)], { order: often ? '-purchases' : '-spent', limit: MOST })
    .map(member => ({ name: nameOf(store, member), times: member.purchases, spent: member.spent }))

const bestIn = ({ store, shop }: Asked, { from, to }: Period, often: boolean): Buyer[] => {
  const [times, spent] = [sql<number>`sum(${visits.purchases})`, sql<number>`sum(${visits.spent})`]
  const known = and(eq(visits.shopId, shop.id), isNotNull(visits.memberId), gte(visits.day, from), lte(visits.day, to), gt(visits.purchases, 0))
  return store.db.select({ memberId: visits.memberId, times, spent }).from(visits).where(known).groupBy(visits.memberId).orderBy(desc(often ? times : spent)).limit(MOST).all()
    .map(({ memberId, times, spent }) => ({ name: nameOf(store, { memberId: memberId! }), times, spent }))
}

function tellPerson({ store, shop, question }: Asked): string {
  const member = memberNamed(store, shop, question)?.row
  if (!member) return '本店会员里没有找到这个名字。可以在“会员列表”里按昵称或手机号搜。'
  const held = store.all(cards, { shopId: shop.id, memberId: member.memberId, disabled: false }).map(({ kind, name, balance, usesLeft }) => kind === 1 ? `${name}余额${money(balance)}` : kind === 2 ? `${name}剩${usesLeft}次` : name)
  const [usual] = store.db.all<Pick<Bought, 'title'>>(sql`select title from (${boughtBy(member.memberId, shop.id)}) where type = 'consume' and title <> '到店消费' group by title order by count(*) desc limit 1`)
  return sentences(
    `${nameOf(store, member)}来消费过${member.purchases}次，一共${money(member.spent)}`,
    member.lastPurchaseAt ? `，上次是${dayOf(member.lastPurchaseAt)}（${daysSince(member.lastPurchaseAt)}天前）` : '，入会后还没有消费过', '。',
    usual && `买得最多的是${usual.title}。`,
    held.length && `有会员卡：${held.join('、')}。`,
    /电话|手机|号码|联系/.test(question) && (member.phone ? `电话是${member.phone}。` : '他没有把手机号授权给本店。'),
  )
}

export const members = {
  newMembers: {
    asked: `今天来了几个新会员/这个月新增多少会员/新客有多少/昨天新增几个客人/新顾客多吗/这周有几个人入会/最近有没有新会员/新来的客人有几个/多少人新加入/本月拉新多少/今天有新人入会吗/最近有没有新会员进来/上个月新增几个会员/新会员有几个
      今天有几个人加入/上周新来了多少人/新会员多不多/最近入会的有谁/这个月涨了多少会员/今天多了几个会员/最近拉到新客了吗/新来的人多吗
      最近加了几个人/这个礼拜有新客吗/今天有没有人加入会员/新客多不多/最近新增的会员有谁/哪天新会员最多/这个月有几个人成为会员/新会员涨得快吗
      这礼拜来了几个新面孔/新来的有几个/有没有生人来/最近办会员的多吗/昨天加了几个会员
      这个月新会员买了多少钱/新客人多吗/这几天有人办会员吗/最近加入的客人/新会员名单/今天新加了谁/这个月会员多了几个
      最近谁办了会员/谁刚入会/最近入会的都有谁`,
    answer: inFigures('近30天', ({ newMembers, members }, when) => `${when}新增${newMembers}位会员，全店现在有${members}位。`),
  },
  members: {
    asked: `我一共有多少会员/会员总数/有多少会员/会员情况怎么样/客人总共有几个/现在有几个会员/会员多少人/活跃会员有多少/会员分布/我有多少客人/有多少人办了会员/会员一共几个/我的客人都是什么人/我有哪些客人/会员里活跃的多吗
      顾客都是男的多还是女的多/我手上有多少客户/会员人数/会员现在多少人了/客户都是些什么人/有几个活跃会员/客人里常来的有多少/会员构成/会员总共有多少
      我现在多少个会员/客人一共多少位/会员数量/有几百个会员了/会员有多少是常来的/客人都什么情况/目前的会员数/一共有几个人办了会员
      会员都住哪里/会员多大年纪/会员都是附近的吗
      现在的会员够不够一百个/会员多少了/客户一共有几个/总共几多会员/会员里男的多还是女的多/常来的客人有多少个
      一共几个人入会了/会员有多少了/我有几个会员/会员都有谁/顾客总数`,
    answer: ({ store, shop }) => {
      const { total, active, new: fresh, dormant, lost } = stagesOf(store, shop.id)
      return `全店有${total}位会员：${active}位常来，${fresh}位是近30天新入会的，${dormant}位超过60天没来，${lost}位半年没来。`
    },
  },
  asleep: {
    asked: `沉睡会员有多少/哪些客人快跑了/哪些老客不来了/好久没来的客人有哪些/流失了多少客人/谁很久没来了/多少人不来了/哪些会员没来消费/有没有流失的顾客/老顾客走了多少/最近谁没来/两个月没来的有谁/沉睡的客人名单/哪些客人快流失了/好久没来的都有谁/哪些人没再来过/有几个会员很久没消费
      怎么让老客人回来/沉睡会员怎么唤醒/怎么召回老顾客/老客不来怎么办/客人不来了怎么办/怎么留住客人/怎么把流失的客人找回来/怎样提高复购/怎么让客人多来几次/如何召回/怎么把他们拉回来/回头客太少怎么办/怎么让客人常来/沉睡会员有多少如何召回/怎么激活老会员/给个促活方案/怎么提高回头率/客人来一次就不来了/老顾客留不住
      老客人最近来得少了/新客人来了一次就没再来怎么办/谁好久没来了/怎么联系他们/老顾客都不来了/哪些人不来光顾了/有多少人流失了/有没有三个月没来的客人/怎么喊老客回来/怎么把老客户叫回来/客人留不住怎么办/回头客越来越少/客人都跑别家去了/怎么让客人下次还来/怎么让新客变成老客/会员不活跃怎么办/哪些会员该联系一下了/最近没来的老客人
      怎么增加客户粘性
      多少客人再也没来过/怎么叫他们回来/给他们发点什么好/怎么让他们再来/怎么把他们请回来/谁可能不来了/最近丢了几个老客/有谁一个月没来了/怎么让客人记得我们店/老王好久没来了怎么办/怎么维护老客户/老客人怎么留/客人流失严重/熟客变少了/怎么让客人回头/有哪些人要跑了/给好久没来的人发券/想把老客叫回来
      想送老顾客一点小礼物送啥好/好多老顾客不来了/是不是有客人跑了/怎么把跑掉的客人弄回来/哪些熟人好久没见了/谁一直没来/谁好长时间没来/怎么稳住老客/老客不回头/怎么让他们回来买/送点什么老客会回来
      怎么提高客人复购/哪些客人办了储值卡没来/哪个会员好久没来了要联系下/给老客发什么能回来/两个月没来的客人/怎么把老顾客叫回店里/很久没来的怎么办/老客越来越少咋整/客人一去不回/怎么让来过的人再来/哪些人可能流失/最近少了哪些熟面孔`,
    answer: asked => `${tellAsleep(asked)}想请老客回来，打开“经营建议”点“一键召回”，附一张有期限的券；也可以在“生意Marrowind”里打开自动巡航，让它替你发。`,
  },
  best: {
    asked: `谁消费最多/谁是大客户/最好的客人是谁/vip有哪些/谁来得最勤/哪个会员花钱最多/最忠实的顾客/重点客户是谁/高价值会员/谁最常来/消费排行/前三名的客人/花钱最多的是谁/谁是我最大的客户/消费最多的VIP是谁/最铁的客人有哪些/哪几个客人贡献最大
      哪些人天天来/这周谁买得最多/谁来得最多/谁最照顾我生意/谁在我这花钱最多/贡献最大的客户/最大的客户是哪位/有哪些大客户/铁杆粉丝有谁/谁是老主顾/消费前三的会员/最有钱的客人是谁/谁买得最多/哪个客人最好/常来的都有谁
      谁最舍得花钱/谁是老顾客里最好的/来得最多的客人/哪个客人天天来/谁买得最多这个月/大客户名单/该感谢哪些客人/最支持我的是谁/送礼该送给谁/谁值得重点维护/消费前十的客人/哪些客人花钱多
      哪些客人一个月来十次以上/谁来过十次以上/来得最多的十个人
      给我看看前五名的客人/哪个顾客最大方/想送老顾客一点小礼物送谁/谁花得最多/前五名客人/买得最多的客人是哪个/谁是财神爷/谁最有钱/哪个老板买得多/老顾客前十名/哪几位是常客
      常客有哪些人/谁是大主顾/哪个会员最值得维护/买得多的有哪些/谁最捧场/哪位来得最多/老主顾名单/谁消费超过一千`,
    answer: asked => {
      const often = /勤|常来|次数|天天来|来得/.test(asked.question)
      const [period] = periodsIn(asked.question)
      const best = period ? bestIn(asked, period, often) : bestEver(asked, often)
      const tell = ({ name, times, spent }: Buyer) => `${name}（${times}次，${money(spent)}）`
      if (!best.length) return `${period?.name ?? ''}还没有会员消费过。`
      const [first, ...others] = best
      return `${period?.name ?? ''}${often ? '来得最多' : '消费最多'}的是${tell(first)}${others.length ? `，后面是${others.map(tell).join('、')}` : ''}。`
    },
  },
  person: {
    asked: `客人名最近来过没/客人名来过几次/客人名花了多少钱/客人名上次什么时候来的/客人名的情况/查一下客人名/客人名是会员吗/客人名喜欢什么/客人名电话多少/客人名还剩多少余额/客人名/客人名卡里还有多少钱/客人名多久没来了/客人名消费多少
      客人名的卡还剩多少/客人名是谁/客人名有没有卡/客人名来过没有/客人名是老客吗/客人名买过什么/客人名怎么联系/客人名多久来一次/客人名今天来了没/客人名预约了吗
      客人名最近怎么没来/客人名一共花了多少/客人名上次来是哪天/客人名的生日/客人名的资料/客人名一般买什么/客人名办卡了吗/客人名还有几次/客人名来得多吗/查查客人名
      客人名喜欢喝什么/他喜欢喝什么/他的电话呢/她上次什么时候来的/他花了多少钱/他多久没来了/她有卡吗
      客人名一个月来几回/客人名的卡还有几次/客人名来了几趟/客人名还有多少钱/客人名最喜欢买什么/客人名是不是好久没来了/客人名一年花多少
      客人名今天来不来/客人名最近咋样/客人名还来吗/客人名消费多少了/客人名是什么时候入会的/客人名有多少积分/客人名在我这花了多少/查客人名的卡`,
    answer: tellPerson,
  },
  visits: {
    asked: `一天大概来多少人/每天来几个客人/今天来了多少客人/今天来了几个人/昨天客流量多少/这周来了多少人/到店人数/客流怎么样/进店多少人/有多少人来过店里/今天人多吗/这个月来了多少客人/昨天来了几个客人/店里人气怎么样
      回头客多不多/复购率多少/老客占多少/回头率怎么样/多少人来过第二次/老顾客多还是新顾客多/有多少熟客/几个人是再来的/老顾客占几成/回头客占比/复购怎么样/老客多吗/客人里多少是老面孔
      新客老客各多少/回头的人多不多/今天进来几个人/每天有多少人进店/这周人流怎么样/回购率高吗/有多少人是第二次来/来的人里老客多吗/一个月来多少人/客人多不多/今天几个客人
      今天有没有人来/到店的人多不多/昨天多少人来过/一个星期来多少客人/今天人流量/客人是多了还是少了/今天进店几个/老客人占几成/回头客有多少/来的多是老客还是新客/平均每天几个人
      现在店里有几个人/今天的客人都是谁/今天谁来过
      客人都是新客还是老客/来的都是熟人吗/店里冷清不冷清/今天有几个客/今天客人多不多/昨天来了几多人/多少回头客
      今天来了多少/有几个人进店/来店里的人多吗/每天大概几个客人/回头客比例/今天到店几个/昨天接待了几个客人/生客熟客哪个多
      这个月有多少老客回来/老客回来了几个`,
    answer: within('近30天', ({ name, from, to }, { store, shop }) => {
      const { visits, repeatVisits, days } = shopFigures(store, shop.id, from, to)
      if (!visits) return `${name}还没有人到店消费。`
      return `${name}到店${visits}人次${days.length > 1 ? `，平均每天${Math.round(visits / days.length * 10) / 10}人` : ''}；其中${repeatVisits}人次是来过的老客，占${shareOf(repeatVisits, visits)}%。付现金的客人不在里面。`
    }),
  },
  onceOnly: {
    asked: `有多少人只来过一次/只来过一回的客人有几个/多少人来了一次就没来了/一次性客人多吗/来过一次再没来的有多少/几个人只买过一次/有多少会员从来没买过东西/入会了没消费的有几个/办了会员没来过的有多少
      有哪些会员从没消费过/哪些人只来了一回/办了会员一次没买的/有几个人只买过一回/注册了没来的会员/第二次没来的人多吗`,
    answer: ({ store, shop }) => {
      const all = membersOf(store, shop.id)
      const countOf = (times: number) => all.filter(({ purchases }) => purchases === times).length
      return `${all.length}位会员里，${countOf(1)}位只消费过一次，${countOf(0)}位入会后还没有消费过。`
    },
  },
  rhythm: {
    asked: `老客人多久来一次/客人隔多久来一回/会员一般几天来一次/复购周期多长/客人多长时间来一次/熟客多久光顾一次
      客人平均多久来一回/会员多久来一次/多少天回来一次/老顾客几天光顾一回/一般隔多久复购
      客人一般多久来一次/老客几天来一次/隔几天来一回/大家多久来买一次/复购间隔`,
    answer: ({ store, shop }) => {
      const regulars = membersOf(store, shop.id).filter(({ purchases }) => purchases > 1)
      const days = usualRhythm(regulars)
      return days ? `来过两次以上的会员有${regulars.length}位，平均${days}天来一次。` : '还没有会员在不同的日子来过，看不出规律。'
    },
  },
  birthdays: {
    asked: `快过生日的会员有谁/今天谁过生日/这个月过生日的客人/哪个会员要生日了/下周谁生日/有没有人今天生日/生日会员有几个/最近有会员过生日吗/谁要过生日了
      有没有客人要过生日/谁生日快到了/最近谁生日/明天有人过生日吗/生日的客人有哪些/想给过生日的客人送点东西/这周的寿星
      会员里谁快过生日了/谁的生日快到了/这个月有几个寿星/给过生日的会员发券/下个月谁过生日/有没有会员今天过生日`,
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
