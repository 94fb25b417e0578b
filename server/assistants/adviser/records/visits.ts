/** Who comes and buys: how many there were, and the best of them. */
import { gt } from 'drizzle-orm'
import type { MemberId } from '../../../../src/types/numbers'
import { shareOf } from '../../../loyalty/customers/standing'
import { shopMembers } from '../../../loyalty/members/tables'
import { limitText } from '../../../tools/hearing/said'
import { money, type Records } from '../ability'
import { nameOf } from '../named'
import { type Asked, daysMeant, isAhead, notYet, whenText } from '../question'
import { compare } from '../takings/compare'
import { daily } from '../takings/daily'
import { countDays, momentText } from '../takings/days'
import { thereIs } from '../yes-no'
import { type Coming, comingsOn } from './comings'
import { bill } from './payments'
import { isLeftOut, listed, type Rows, rowsMeant, tellRows } from './rows'

const customers = ({ store }: Asked, { memberId }: { memberId: MemberId }) => nameOf(store, { memberId })

const CASH = '付现金的客人不在里面。'

const comings: Rows<Coming> = {
  unit: '次', what: '到店的客人', did: '来过', usual: '近30天', all: comingsOn, at: ({ gotAt }) => gotAt, who: (coming, asked) => ({ id: coming.memberId, name: customers(asked, coming) }), worth: ({ spent }) => spent,
  kinds: [{ said: /老|回头|复购|回购|熟|再来|第二次/, what: '再来的客人', did: '再来', is: ({ again }) => again > 0 }, { said: /第一次|头一?[回次]|新/, what: '第一次来的客人', did: '第一次来', is: ({ again }) => !again }],
  one: (coming, asked) => `${customers(asked, coming)}，${momentText(coming.gotAt)}`,
}

function tellVisits(asked: Asked): string {
  const { said: { about, wants } } = asked
  const isChange = /多了还是少了|变[多少]/.test(about) || wants.comparison
  if (isChange) return compare(asked.but({ counts: 'people' }))
  if (wants.day || wants.best && /那天|一天/.test(about)) return daily.daily.answer(asked.but({ counts: 'people' }))
  if (wants.names || wants.first || wants.last || asked.said.limit) return tellRows(comings, asked)
  if (STRANGERS.test(about)) return tellRows({ ...comings, kinds: [{ said: /^/, what: '没入会的客人', did: '来过、没入会', is: (coming, asked) => !isMember(coming, asked) }] }, asked) + CASH
  if (/会员/.test(about) && (wants.share || about.includes('是会员')) && !comings.kinds!.some(({ said }) => said.test(about))) return tellRows({ ...comings, kinds: [{ said: /^/, what: '会员来的', did: '来过', is: isMember }] }, asked) + CASH
  const days = daysMeant(asked, comings.usual)
  if (isAhead(days)) return notYet(days)
  const all = comingsOn(asked, days)
  const when = whenText(asked, days)
  if (!all.length) return `${when}还没有人到店消费。`
  if (comings.kinds!.some(({ said }) => said.test(about))) {
    const again = all.filter(({ again }) => again).length
    return `${when}到店的${all.length}人次里，老客${again}人次，占${shareOf(again, all.length)}%；第一次来的${all.length - again}人次。${CASH}`
  }
  // Whoever came twice is one customer.
  const people = new Set(all.map(({ memberId }) => memberId)).size
  const many = days.from === days.to ? '' : `，一共${all.length}人次，平均每天${Math.round(all.length / countDays(asked, days) * 10) / 10}人`
  return `${thereIs(asked, people)}${when}来了${people}位客人${many}。${CASH}`
}

interface Buyer { name: string; times: number; spent: number }
const MOST = 3

/** "没入会的客人来了几个" */
export const STRANGERS = /没(?:有)?(?:入会|加入|注册)的|(?:不是|非)会员/

/** Who came in the evening may be a member, or not. */
const isMember = ({ memberId }: Coming, { store, shop }: Asked) => store.has(shopMembers, { shopId: shop.id, memberId, leftAt: null })

/** On the days that they name, of all who are known; else of the members, as long as they have come. */
export function buyersOf(asked: Asked): { when: string; buyers: Buyer[] } {
  const { store, shop, said: { days: [named], hours, weekdays, without } } = asked
  if (!named && !hours && !weekdays) {
    const members = store.all(shopMembers, [{ shopId: shop.id, leftAt: null }, gt(shopMembers.spent, 0)])
    return { when: '', buyers: members.map(member => ({ name: nameOf(store, member), times: member.purchases, spent: member.spent })).filter(({ name }) => !isLeftOut(without, name)) }
  }
  const days = daysMeant(asked, '近30天')
  const sums = new Map<MemberId, Buyer>()
  for (const { memberId, purchases, spent } of rowsMeant(comings, asked.but({ limit: undefined, about: '' }), days)) {
    const known = sums.get(memberId) ?? { name: nameOf(store, { memberId }), times: 0, spent: 0 }
    sums.set(memberId, { ...known, times: known.times + purchases, spent: known.spent + spent })
  }
  return { when: whenText(asked, days), buyers: [...sums.values()].filter(({ times }) => times) }
}

function tellBest(asked: Asked): string {
  const { said: { about, days: [named], limit, most = MOST, wants } } = asked
  if (named && isAhead(named)) return notYet(named)
  // "一百块以上的订单" are single bills.
  if (limit && !limit.isTimes && /单|笔/.test(about)) return bill.biggest.answer(asked)
  if (limit?.unit && /[杯份件]/.test(limit.unit)) return `谁一次买了几${limit.unit}，在柜台直接付的没有记录。`
  const { when, buyers } = buyersOf(asked)
  const isOften = limit?.isTimes || /勤|常|次数|[来跑到]|光顾|活跃|铁/.test(about) && !/花|消费|钱|买/.test(about)
  const best = buyers.sort((a, b) => isOften ? b.times - a.times : b.spent - a.spent)
  // "消费超过一千的有几个人", "谁一个月来十次以上".
  if (limit) {
    const isEnough = ({ times, spent }: Buyer) => (limit.isTimes ? times >= limit.number : spent >= limit.number * 100) !== limit.isBelow && spent <= (limit.upTo ?? Infinity) * 100
    const found = best.filter(isEnough)
    const sum = limit.upTo ? limitText(limit) : `${limit.isBelow ? '不到' : '满'}${limit.number}元`
    const what = limit.isTimes ? `买过${limit.number}次${limit.isBelow ? '以下' : '以上'}` : `一共消费${sum}`
    return `${when}${what}的会员有${found.length}位${found.length && wants.names ? `：${listed(found.map(({ name }) => name))}` : ''}。`
  }
  const tell = ({ name, times, spent }: Buyer) => `${name}（${times}次，${money(spent)}）`
  const [first, ...others] = wants.best === 'least' ? best.toReversed().slice(0, most) : best.slice(0, most)
  if (!first) return `${when}还没有会员消费过。`
  return `${when}${isOften ? '来得' : '消费'}最${wants.best === 'least' ? '少' : '多'}的是${tell(first)}${others.length ? `，后面是${others.map(tell).join('、')}` : ''}。`
}

export const comers = {
  visits: { answer: tellVisits },
  best: { answer: tellBest },
} satisfies Records
