/** The shop's members: how many, who they are, who comes and who doesn't any more. */
import { and, desc, eq, gt, gte, isNotNull, lte, sql } from 'drizzle-orm'
import { daysUntil } from '../autopilot/calendar'
import { cards } from '../cards/tables'
import { usualRhythm } from '../customers/record'
import { daysSince, lastSeen, shareOf, stagesOf } from '../customers/standing'
import { shopFigures } from '../figures'
import { type Period, periodsIn } from '../hearing/period'
import { membersOf, SLEEPS_AFTER } from '../members/membership'
import { type ShopMember, shopMembers } from '../members/tables'
import { whenText } from '../orders/in-words'
import { orders } from '../orders/tables'
import { NUMBER, numberOf } from '../product-editing/spoken-number'
import { type Bought, boughtBy } from '../purchases/list'
import { visits } from '../purchases/tables'
import { DAY, dayAfter, dayOf } from '../town-time'
import { type Abilities, type Asked, inFigures, money, sentences, within } from './ability'
import { memberNamed, nameOf } from './named'

const FEW = 5

/** Who has never bought anything is told apart: he can't have stayed away. */
function tellAsleep({ store, shop: { id: shopId }, question }: Asked): string {
  // "半个月没露面" says how long itself.
  const [span] = periodsIn(question).filter(({ name }) => name.startsWith('近'))
  const days = span ? Math.round((Date.parse(span.to) - Date.parse(span.from)) / DAY) + 1 : SLEEPS_AFTER / DAY
  const all = store.all(shopMembers, { shopId, leftAt: null }, { order: '-spent' })
  const [bought, gone] = [all.filter(({ purchases }) => purchases), all.filter(member => daysSince(lastSeen(member)) >= days)]
  const [left, never] = [gone.filter(({ purchases }) => purchases), gone.filter(({ purchases }) => !purchases)]
  const tell = (list: ShopMember[]) => list.slice(0, FEW).map(member => `${nameOf(store, member)}（${daysSince(lastSeen(member))}天没来）`).join('、')
  const told = `有${gone.length}位会员超过${days}天没来${left.length ? `：${tell(left)}${left.length > FEW ? '等' : ''}` : ''}${never.length ? `，${left.length ? `另外${never.length}位` : '都'}入会后一直没消费过` : ''}。`
  const more = !left.length && bought.length ? `来过的客人里，隔得最久的是${tell(bought.toSorted((a, b) => lastSeen(a) < lastSeen(b) ? -1 : 1).slice(0, MOST))}。` : ''
  return told + more + (/怎么|如何|办法|法子|方案|咋|办$/.test(question) ? RECALL : '要不要请他们回来？问我“怎么召回老客”就行。')
}

const RECALL = '请他们回来：打开“生意Marrowind”→“标签”→“精准营销”，选这几位，写一句想念他们的话，附一张一周内有效的券。想省事就打开“自动巡航”，让它按规则替你发。'

interface Buyer { name: string; times: number; spent: number }
const MOST = 3
const LIST = 10

const bestEver = ({ store, shop: { id: shopId } }: Asked, often: boolean): Buyer[] =>
  store.all(shopMembers, [{ shopId, leftAt: null }, gt(shopMembers.spent, 0)], { order: often ? '-purchases' : '-spent', limit: MOST })
    .map(member => ({ name: nameOf(store, member), times: member.purchases, spent: member.spent }))

const bestIn = ({ store, shop }: Asked, { from, to }: Period, often: boolean, most = MOST): Buyer[] => {
  const [times, spent] = [sql<number>`sum(${visits.purchases})`, sql<number>`sum(${visits.spent})`]
  const known = and(eq(visits.shopId, shop.id), isNotNull(visits.memberId), gte(visits.day, from), lte(visits.day, to), gt(visits.purchases, 0))
  return store.db.select({ memberId: visits.memberId, times, spent }).from(visits).where(known).groupBy(visits.memberId).orderBy(desc(often ? times : spent)).limit(most).all()
    .map(({ memberId, times, spent }) => ({ name: nameOf(store, { memberId: memberId! }), times, spent }))
}

/** By the calendar: last night is yesterday. */
function agoText(time: string): string {
  const day = dayOf(time)
  const days = Math.round((Date.parse(dayOf()) - Date.parse(day)) / DAY)
  return ['今天', '昨天', '前天'][days] ?? `${Number(day.slice(5, 7))}月${Number(day.slice(8))}日（${days}天前）`
}

function tellPerson({ store, shop, question }: Asked): string {
  const named = memberNamed(store, shop, question)
  if (!named) return '本店会员里没有找到这个名字。可以在“会员列表”里按昵称或手机号搜。'
  const { row: member, called, others } = named
  if (/欠|赊/.test(question)) return `${nameOf(store, member)}欠不欠钱，App里不记；他一共付过${money(member.spent)}。`
  if (/订|单|约|取|拿/.test(question)) {
    const booked = store.all(orders, { shopId: shop.id, state: 'booked' }).filter(({ memberId }) => memberId && nameOf(store, { memberId }).includes(called))
    if (booked.length) return `${booked.map(order => `${nameOf(store, { memberId: order.memberId! })}订了${order.lines.map(({ name }) => name).join('、') || '时间'}，${whenText(order) || '时间待定'}，电话${order.phone ?? '没留'}`).join('；')}。`
    if (/订|约/.test(question)) return `${nameOf(store, member)}现在没有预订。`
  }
  const usualOf = ({ memberId }: ShopMember) => {
    const [usual] = store.db.all<Pick<Bought, 'title'>>(sql`select title from (${boughtBy(memberId, shop.id)}) where type = 'consume' and title <> '到店消费' group by title order by count(*) desc limit 1`)
    return usual && `买得最多的是${usual.title}`
  }
  const cardsOf = ({ memberId }: ShopMember) => store.all(cards, { shopId: shop.id, memberId, disabled: false })
    .map(({ kind, name, balance, usesLeft }) => kind === 1 ? `${name}余额${money(balance)}` : kind === 2 ? `${name}剩${usesLeft}次` : name)
  // Whose money it is must be sure: all of one name are told, each with the end of his phone's number.
  if (others.length) {
    const told = [member, ...others].slice(0, FEW).map(one => [
      `${nameOf(store, one)}${one.phone ? `（尾号${one.phone.slice(-4)}）` : ''}来过${one.purchases}次，花了${money(one.spent)}`, one.lastPurchaseAt && `上次${agoText(one.lastPurchaseAt)}`, /[喝买吃点]|喜欢|口味/.test(question) ? usualOf(one) : cardsOf(one).join('、') || '没有会员卡',
    ].filter(Boolean).join('，'))
    return `叫“${called}”的有${others.length + 1}位：${told.join('；')}。`
  }
  const held = cardsOf(member)
  const usual = usualOf(member)
  return sentences(
    `${nameOf(store, member)}来消费过${member.purchases}次，一共${money(member.spent)}`,
    member.lastPurchaseAt ? `，上次是${agoText(member.lastPurchaseAt)}` : '，入会后还没有消费过', '。',
    usual && `${usual}。`,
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
      最近谁办了会员/谁刚入会/最近入会的都有谁
      最近有没有新面孔办会员/今天谁加进来了/新会员这周几个/上个月拉进来几个人/最近新人多不多/有没有人刚注册的/这几天多了几个会员/新来的都是谁
      这个星期拉到几个会员/昨天办会员的有几个/有没有新客加进来/这个月会员涨了没/新来的客人有谁
      这几天入会的多不多/上周拉了几个新客/有没有人新注册/今天会员加了几个/这个月拉新怎么样
      为什么这几天没有新会员/怎么好久没人入会了/这周一个新会员都没有吗`,
    answer: inFigures('近30天', ({ newMembers, members }, when) => `${when}新增${newMembers}位会员，全店现在有${members}位。`),
  },
  members: {
    asked: `我一共有多少会员/有没有学生会员/会员是年轻人多还是老人多/会员总数/有多少会员/会员情况怎么样/客人总共有几个/现在有几个会员/会员多少人/活跃会员有多少/会员分布/我有多少客人/有多少人办了会员/会员一共几个/我的客人都是什么人/我有哪些客人/会员里活跃的多吗
      顾客都是男的多还是女的多/我手上有多少客户/会员人数/会员现在多少人了/客户都是些什么人/有几个活跃会员/客人里常来的有多少/会员构成/会员总共有多少
      我现在多少个会员/客人一共多少位/会员数量/有几百个会员了/会员有多少是常来的/客人都什么情况/目前的会员数/一共有几个人办了会员
      会员都住哪里/会员多大年纪/会员都是附近的吗
      现在的会员够不够一百个/会员多少了/客户一共有几个/总共几多会员/会员里男的多还是女的多/常来的客人有多少个
      一共几个人入会了/会员有多少了/我有几个会员/会员都有谁/顾客总数
      会员里头有几个是常来的/一共攒了多少会员/总共有几多人入了会/会员到一百没/我手里有多少客户资料/现在会员规模多大/老的新的一共多少人
      会员过百了没有/我这会员都分哪几种/一共有多少人是我会员/会员的总人数报一下/现在会员里多少是睡着的
      我的会员有多少个了/一共多少人关注加入了会员/会员里老的多还是新的多/总会员数`,
    answer: ({ store, shop, question }) => {
      if (/学生|男|女|年纪|多大|年轻|老人|住|职业|上班族/.test(question)) return `会员资料里没有年龄、性别、职业和住址，只记来了几次、花了多少。全店有${stagesOf(store, shop.id).total}位会员。`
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
      怎么提高客人复购/哪些客人办了储值卡没来/哪个会员好久没来了要联系下/给老客发什么能回来/两个月没来的客人/怎么把老顾客叫回店里/很久没来的怎么办/老客越来越少咋整/客人一去不回/怎么让来过的人再来/哪些人可能流失/最近少了哪些熟面孔
      哪些老面孔好久没看见了/原来天天来的那几个人怎么都不来了/谁突然不来了/有几个老主顾断了/两三个月没露脸的有谁/好久不见的客人/熟客怎么少了好多/谁被别家拉跑了/老客人留不住怎么搞/以前常来的现在都不见人/怎么把老街坊喊回来/回头客一天天少有么子办法/客人来了一回就没影了怎么留/怎么叫人回头
      有个把月没来的都有哪些人/客人都不回头急死我了/好些熟面孔不见了/老客人跑光了怎么挽回/哪几位再不喊就丢了/有什么办法让她们常来做/跟老客人好久没联系了怎么开口/哪些客人可能再也不来了/流失的有几个
      怎么让走了的客人再回来喝/胖胖的石头他们那帮人怎么都没影了/哪几个快半个月没露面了/十天没来的常客有谁/上个月还天天来这个月没见着的/给我找找哪些人断了联系/老顾客变心了怎么挽留/叫得回来的老客有哪些/来过的人怎么留得住/一个月没来的客人
      我的会员是不是被别人拉走了/有没有会员退出了
      有没有办法知道客人为什么不来了/老客都去哪了/怎么请回两个月没来的/几个老主顾没影了我心里没底/哪些熟人好久没照面/把一个月没来的列出来/想给不来的人打个招呼是哪些人
      谁好久没来/哪些老客不见了/怎么叫老客回来`,
    answer: tellAsleep,
  },
  best: {
    asked: `谁消费最多/谁是大客户/最好的客人是谁/vip有哪些/谁来得最勤/哪个会员花钱最多/最忠实的顾客/重点客户是谁/高价值会员/谁最常来/消费排行/前三名的客人/花钱最多的是谁/谁是我最大的客户/消费最多的VIP是谁/最铁的客人有哪些/哪几个客人贡献最大
      哪些人天天来/这周谁买得最多/谁来得最多/谁最照顾我生意/谁在我这花钱最多/贡献最大的客户/最大的客户是哪位/有哪些大客户/铁杆粉丝有谁/谁是老主顾/消费前三的会员/最有钱的客人是谁/谁买得最多/哪个客人最好/常来的都有谁
      谁最舍得花钱/谁是老顾客里最好的/来得最多的客人/哪个客人天天来/谁买得最多这个月/大客户名单/该感谢哪些客人/最支持我的是谁/送礼该送给谁/谁值得重点维护/消费前十的客人/哪些客人花钱多
      哪些客人一个月来十次以上/谁来过十次以上/来得最多的十个人
      给我看看前五名的客人/哪个顾客最大方/想送老顾客一点小礼物送谁/谁花得最多/前五名客人/买得最多的客人是哪个/谁是财神爷/谁最有钱/哪个老板买得多/老顾客前十名/哪几位是常客
      常客有哪些人/谁是大主顾/哪个会员最值得维护/买得多的有哪些/谁最捧场/哪位来得最多/老主顾名单/谁消费超过一千
      年底想给最照顾我生意的几位送点东西/谁来得最勤快/谁是我最铁的客人我想送他一杯/哪几个是我的衣食父母/谁花的钱最多排个队/最舍得在我这花钱的是哪个/前十名客人/哪几位老板天天照顾/给我列几个大主顾/谁一个月花最多/我最该谢谢谁/这周谁来得最多
      想请几个老主顾吃饭请谁好/年底答谢会该叫哪些人/谁最捧我的场/花钱前五的给我/最值钱的客人是哪位/今年谁在我这花得最多/想给最好的客人送份礼谁排第一
      积极的客人有谁我想拉个群/来得最多的三位/想办个老客答谢请谁/贡献最大的会员/哪位客人花钱超过一千/熟客排行/送新年礼物给老客送哪几个/最爱来的客人是谁
      消费满一百的客人有几个/花过五百以上的有多少人
      有没有人连着三天都来
      谁最常来买/哪个客人贡献大/花钱最多的前三`,
    answer: asked => {
      const least = new RegExp(`(?:满|超过|过了?|花了?)(${NUMBER})|(${NUMBER})[元块]?以上`).exec(asked.question)
      if (least && /几个|多少|几位|有没有/.test(asked.question)) {
        const sum = numberOf(least[1] ?? least[2])
        const count = asked.store.count(shopMembers, [{ shopId: asked.shop.id, leftAt: null }, gte(shopMembers.spent, sum * 100)])
        return `一共消费满${sum}元的会员有${count}位。`
      }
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
    asked: `客人名最近来过没/今天有没有客人名的单/客人名订的是什么/客人名是谁/客人名约了几点/客人名来过几次/客人名花了多少钱/客人名上次什么时候来的/客人名的情况/查一下客人名/客人名是会员吗/客人名喜欢什么/客人名电话多少/客人名还剩多少余额/客人名/客人名卡里还有多少钱/客人名多久没来了/客人名消费多少
      客人名的卡还剩多少/客人名有没有卡/客人名来过没有/客人名是老客吗/客人名买过什么/客人名怎么联系/客人名多久来一次/客人名今天来了没/客人名预约了吗
      客人名最近怎么没来/客人名一共花了多少/客人名上次来是哪天/客人名的生日/客人名的资料/客人名一般买什么/客人名办卡了吗/客人名还有几次/客人名来得多吗/查查客人名
      客人名喜欢喝什么/他喜欢喝什么/他的电话呢/她上次什么时候来的/他花了多少钱/他多久没来了/她有卡吗
      客人名一个月来几回/客人名的卡还有几次/客人名来了几趟/客人名还有多少钱/客人名最喜欢买什么/客人名是不是好久没来了/客人名一年花多少
      客人名今天来不来/客人名最近咋样/客人名还来吗/客人名消费多少了/客人名是什么时候入会的/客人名有多少积分/客人名在我这花了多少/查客人名的卡
      客人名上次来是几时/客人名这个人还来不来了/客人名花了好多钱在我这/那个叫客人名的一个礼拜来几回/客人名他一般喝么子/客人名平时都买啥/客人名多久没露面了/客人名算不算老客/客人名哪天来的/我记得客人名办过卡还剩几次/客人名今年来了多少趟/客人名最近是不是不来了/客人名电话给我一下/客人名爱吃辣不/客人名上回买的什么
      客人名今天又来了她是不是会员来过几次了/客人名是哪种客人/客人名最后一次买了什么/客人名有没有充过值/客人名欠不欠钱/客人名住哪/客人名是什么时候加的会员/客人名还有几张券
      书台街的那个橘子上回买的啥/那个早起的老徐最近怎么样
      我想给客人名回个电话/客人名这个月花了多少/客人名买东西多不多/客人名是男的女的
      客人名卡里还有钱没她说有三百`,
    answer: tellPerson,
  },
  visits: {
    asked: `一天大概来多少人/我想看这个礼拜谁来过/今天有哪些会员来了/昨天来的都是谁/有没有人一个星期来三次以上/每天来几个客人/今天来了多少客人/今天来了几个人/昨天客流量多少/这周来了多少人/到店人数/客流怎么样/进店多少人/有多少人来过店里/今天人多吗/这个月来了多少客人/昨天来了几个客人/店里人气怎么样
      回头客多不多/复购率多少/老客占多少/回头率怎么样/多少人来过第二次/老顾客多还是新顾客多/有多少熟客/几个人是再来的/老顾客占几成/回头客占比/复购怎么样/老客多吗/客人里多少是老面孔
      新客老客各多少/回头的人多不多/今天进来几个人/每天有多少人进店/这周人流怎么样/回购率高吗/有多少人是第二次来/来的人里老客多吗/一个月来多少人/客人多不多/今天几个客人
      今天有没有人来/到店的人多不多/昨天多少人来过/一个星期来多少客人/今天人流量/客人是多了还是少了/今天进店几个/老客人占几成/回头客有多少/来的多是老客还是新客/平均每天几个人
      现在店里有几个人/今天的客人都是谁/今天谁来过
      客人都是新客还是老客/来的都是熟人吗/店里冷清不冷清/今天有几个客/今天客人多不多/昨天来了几多人/多少回头客
      今天来了多少/有几个人进店/来店里的人多吗/每天大概几个客人/回头客比例/今天到店几个/昨天接待了几个客人/生客熟客哪个多
      这个月有多少老客回来/老客回来了几个
      今天进门的有几个人/买了一次又来买的多不多/回头再来的占几成/生面孔多还是熟面孔多/一天能进来几个人/上周来了几拨客人/老客带来的生意有几成/今天接了几个客/有多少是第二回来的/这几天人流量
      昨天进店的人里头有几个是熟客/今天来了几拨/这周接待多少人/回头的多还是新来的多/大概有几成是回头客/昨天有几个人来剪头
      来的是生客多还是熟客多/新客多还是回头客多/每天能有几个人进来/这个礼拜来了几多客人/老客占的多吗
      一天二十个客人算多吗/每天十几个人正常吗
      今天几个新客几个老客
      这个月来了几个外地人/今天店里来过几拨/昨天有没有熟客来/回头来的占多大比例/一天平均接待几位
      今天有几个客人来过/来的都是老面孔吗/昨天几个人进店买东西
      七天内来过三次的人有谁`,
    answer: within('近30天', (period, asked) => {
      const { name, from, to } = period
      const { store, shop, question } = asked
      if (/谁|哪些人|哪[几个]位|名单/.test(question)) {
        const came = bestIn(asked, period, true, LIST)
        return came.length ? `${name}来过的会员，来得多的在前：${came.map(({ name, times }) => `${name}${times}次`).join('、')}${came.length === LIST ? '等' : ''}。` : `${name}还没有会员来过。`
      }
      const { visits, repeatVisits, days } = shopFigures(store, shop.id, from, to)
      if (!visits) return `${name}还没有人到店消费。`
      return `${name}到店${visits}人次${days.length > 1 ? `，平均每天${Math.round(visits / days.length * 10) / 10}人` : ''}；其中${repeatVisits}人次是来过的老客，占${shareOf(repeatVisits, visits)}%。付现金的客人不在里面。`
    }),
  },
  onceOnly: {
    asked: `有多少人只来过一次/只来过一回的客人有几个/多少人来了一次就没来了/一次性客人多吗/来过一次再没来的有多少/几个人只买过一次/有多少会员从来没买过东西/入会了没消费的有几个/办了会员没来过的有多少
      有哪些会员从没消费过/哪些人只来了一回/办了会员一次没买的/有几个人只买过一回/注册了没来的会员/第二次没来的人多吗
      尝一次就再也不来的多不多/有没有人加了会员又一次没来过的/办了会员光占个名的有几个/来过一回就不见了的有多少/注册完没动静的人
      有多少人就来了一次/有没有白加了会员从不买的/试过一次就不来的比例
      有几个人喝过一次就不来了/会员里有多少从没买过/光注册不消费的有谁`,
    answer: ({ store, shop }) => {
      const all = membersOf(store, shop.id)
      const countOf = (times: number) => all.filter(({ purchases }) => purchases === times).length
      return `${all.length}位会员里，${countOf(1)}位只消费过一次，${countOf(0)}位入会后还没有消费过。`
    },
  },
  fading: {
    asked: `哪个客人最近花钱变少了/谁来得没以前勤了/哪些老客最近买得少了/有没有常客慢慢不来了/哪几位消费下降了/谁是快要走掉的客人/以前买得多现在买得少的是谁/哪些大客户变冷淡了`,
    answer({ store, shop }) {
      const [today, month] = [dayOf(), 30]
      const spent = (from: string, to: string) => sql<number>`coalesce(sum(case when ${visits.day} > ${from} and ${visits.day} <= ${to} then ${visits.spent} end), 0)`
      const [now, before] = [spent(dayAfter(today, -month), today), spent(dayAfter(today, -2 * month), dayAfter(today, -month))]
      const less = store.db.select({ memberId: visits.memberId, now, before }).from(visits).where(and(eq(visits.shopId, shop.id), isNotNull(visits.memberId))).groupBy(visits.memberId)
        .having(sql`${before} > 2 * ${now}`).orderBy(desc(sql`${before} - ${now}`)).limit(FEW).all()
      return less.length ? `近30天花得不到前30天一半的：${less.map(({ memberId, now, before }) => `${nameOf(store, { memberId: memberId! })}（${money(before)}变${money(now)}）`).join('、')}。给他们发张券最合适。` : '没有哪位常客明显买得少了。'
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
      会员里谁快过生日了/谁的生日快到了/这个月有几个寿星/给过生日的会员发券/下个月谁过生日/有没有会员今天过生日
      这几天有没有哪个过生/哪位客人要过寿/下个礼拜有人生日没/过生日的客人我想表示一下/这个月谁生日
      明天是不是有客人过生日/哪些人快过生日了想送蛋糕/生日的客人名单/下个月谁过生日我好准备
      最近谁要过生日我准备个小礼物/今天有寿星来吗/哪几个会员是这个月生的
      我店里有几个会员生日没填/谁填了生日/生日登记了几个人`,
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
