/** Member cards that the shop has sold: what is left on them, whose run out, who filled most. */
import { and, desc, eq, gte, lt, sql } from 'drizzle-orm'
import { standingOf } from '../cards/record'
import { cardMoves, cards } from '../cards/tables'
import { DAY, dayAfter, dayOf, startOf } from '../town-time'
import { type Abilities, type Asked, money, sentences, within } from './ability'
import { nameOf } from './named'

/** Below it a card is soon empty. */
const LITTLE = { fen: 5000, uses: 2, days: 30 }

/** Whose they are, not only how many. */
function tellHolders({ store, shop: { id: shopId }, question }: Asked): string {
  const held = store.all(cards, { shopId, disabled: false }).filter(card => standingOf(card).status === 1)
  const used = new Set(store.all(cardMoves, { shopId, kind: 'use' }).map(({ cardId }) => cardId))
  const isIdle = /没用|从来|没来/.test(question)
  const kind = /次卡|十次|十杯|次数/.test(question) ? 2 : /储值|余额|里.{0,3}钱/.test(question) ? 1 : undefined
  const found = held.filter(card => (!isIdle || !used.has(card.id)) && (!kind || card.kind === kind)).sort((a, b) => b.balance - a.balance || b.usesLeft - a.usesLeft)
  const told = found.slice(0, MANY).map(card => `${nameOf(store, { memberId: card.memberId })}的${card.name}（${card.kind === 2 ? `剩${card.usesLeft}次` : `余额${money(card.balance)}`}）`)
  return found.length ? `${isIdle ? '办了还没用过的' : '能用的'}有${found.length}张，从多到少：${told.join('、')}${found.length > MANY ? '等' : ''}。` : isIdle ? '办了卡的都用过。' : '现在没有这样的卡。'
}
const MANY = 8

export const memberCards = {
  memberCards: {
    asked: `会员卡里还存着多少钱/谁办了十杯卡/卡里余额最多的是谁/哪个会员办了卡从来没用/今天用卡的有几个/昨天刷了几次卡/办了次卡的有哪些人/谁手上有储值卡/储值余额一共多少/客人卡里还有多少钱/充值卡还剩多少没用/客人卡里总共还有多少钱/预存款还有多少/会员没花完的钱有多少/储值卡余额合计/办了多少张卡/会员卡一共几张/会员卡卖了多少张/这个月卖了几张卡/今天有人办卡吗/办卡收了多少钱/会员充了多少钱/这个月充值多少
      充值收入多少/次卡卖得怎么样/今天有人充值吗/最近有几个人办卡/卖卡收入/谁充得最多/哪个客人充值最多/充钱最多的会员是谁/充值大户有谁/谁卡里钱最多/办卡花钱最多的客人/储值情况怎么样
      办卡的客人多不多/想知道卡里存了多少/谁办的卡/会员卡卖得好吗/一共收了多少卡钱/有几个人充了钱/储值客户有多少/卡里余额总共多少/充值的人多吗/次卡还剩多少次没用/今年卖卡收了多少/多少客人有卡/会员卡的情况/哪种卡卖得好
      一共有多少人办了卡/上个月办了几张卡/卡里还存着多少钱没用/一共卖了多少张卡/谁办了储值卡/今天卖卡了吗/这个月有人充钱吗/会员充的钱还剩多少/没消费完的储值/办卡的有几个/次卡卖了几张/哪张卡卖得最多
      储值的钱还剩多少没消费/会员卡收了多少钱/今年卖了几张卡/有多少人储值/卖了几张十次卡/客人预存的钱还有多少
      常客储值卡还有多少钱在里面/储值总共多少/谁充值了/最近卖了几张卡/十次卡有几个人买/卡上的钱一共多少/今天有没有人办卡/充值的钱有多少
      客人存的钱还剩几多/客人放在我这的钱有多少/存了多少钱在卡里
      客人存我这儿的钱还剩多少没花/一共卖出去几张卡/这个月办卡进了多少钱/别人充的钱还欠多少没消费/哪个充得最多/卡里压着多少钱/十次卡卖掉几张了/充值进来多少/办过卡的有几个人
      我一共欠着客人多少卡钱/卡里存的钱总共多少/储值的客人有几位/今年办卡收入/最近有人来办卡没/客人预存还没用的
      储值进来的钱一共有多少/这个月卖了几张会员卡/客人充的钱里还没用掉的/有人买十次卡没`,
    answer: within('开店以来', ({ name, from, to }, asked) => {
      const { store, shop: { id: shopId }, question } = asked
      if (/谁|哪[个位些]|名单|从来|一次没/.test(question) && !/充.{0,3}最多|办.{0,3}最多|哪种/.test(question)) return tellHolders(asked)
      const held = store.all(cards, { shopId, disabled: false }).filter(card => standingOf(card).status === 1)
      const moved = and(eq(cardMoves.shopId, shopId), gte(cardMoves.at, startOf(from)), lt(cardMoves.at, startOf(dayAfter(to, 1))))
      const moves = store.db.select({ kind: cardMoves.kind, count: sql<number>`count(*)`, paid: sql<number>`sum(${cardMoves.paid})` }).from(cardMoves).where(moved).groupBy(cardMoves.kind).all()
      const { sale = { count: 0, paid: 0 }, recharge = { count: 0, paid: 0 }, use = { count: 0 } } = Object.fromEntries(moves.map(({ kind, ...sums }) => [kind, sums]))
      if (/用卡|刷卡|用了|核销|扣了/.test(question)) return `${name}会员卡用了${use.count}次。`
      if (!held.length && !sale.count) return `${name}还没有卖出会员卡。`
      const [best] = store.db.select({ memberId: cardMoves.memberId, paid: sql<number>`sum(${cardMoves.paid})` }).from(cardMoves).where(moved).groupBy(cardMoves.memberId).orderBy(desc(sql`2`)).limit(1).all()
      return sentences(
        `${name}卖出${sale.count}张会员卡，收款${money(sale.paid)}；充值${recharge.count}次，收款${money(recharge.paid)}。`,
        best?.paid && `办卡充值最多的是${nameOf(store, best)}（${money(best.paid)}）。`,
        `现在能用的有${held.length}张，卡里还有${money(held.reduce((sum, { balance }) => sum + balance, 0))}，次卡还剩${held.reduce((sum, { usesLeft }) => sum + usesLeft, 0)}次。`,
      )
    }),
  },
  cardsLow: {
    asked: `谁的卡快用完了/哪些会员卡快到期了/次卡快用完的有谁/谁余额不多了/哪些人该续卡了/卡要过期的客人/谁该充值了/谁的次卡快用完/哪些卡快过期/哪些客人卡里没什么钱了/有没有卡快到期的/提醒谁续费
      谁的次数快用完了/有谁的卡要到期/卡里余额少的客人/谁需要续卡/哪些会员卡余额不足/提醒谁充值/快过期的会员卡
      谁的卡快没钱了/提醒他们充值/谁的卡要到期了/哪些会员该充值了/快没次数的客人/有没有卡里没钱的/谁快用完了该续/卡快到期的会员有谁
      谁的次卡用完了/谁的卡没钱了/谁该续次卡了/哪些人的卡快空了/有谁要续费
      快到期的卡/哪些人卡里没钱了/谁的卡要充了/次卡剩一次的有谁/哪张卡快过期
      哪个客人的卡见底了/谁的卡里没钱了/哪个的卡用光了
      谁的卡快刷完了我好提醒一声/哪些卡马上到期/谁该续了/卡里只剩几块钱的有谁/快没次数的帮我列一下/有没有人的年卡要过期
      快要续费的客人拉个名单/谁的次数用得差不多了/哪些人卡里钱不够下次了/谁的卡这个月到期/卡快没了的是谁
      哪些人的卡要充值了/谁只剩一两次了/快到期的储值卡/该提醒谁来续卡`,
    answer: ({ store, shop: { id: shopId } }) => {
      const soon = new Date(Date.now() + LITTLE.days * DAY).toISOString()
      const low = store.all(cards, { shopId, disabled: false }).filter(card => standingOf(card).status === 1).flatMap(card => {
        const why = card.kind === 1 && card.balance < LITTLE.fen ? `剩${money(card.balance)}` : card.kind === 2 && card.usesLeft <= LITTLE.uses ? `剩${card.usesLeft}次`
          : card.expiresAt && card.expiresAt < soon ? `${dayOf(card.expiresAt)}到期` : ''
        return why ? `${nameOf(store, { memberId: card.memberId })}的${card.name}（${why}）` : []
      })
      return low.length ? `快用完或快到期的会员卡有${low.length}张：${low.slice(0, 6).join('、')}${low.length > 6 ? '等' : ''}。` : '没有快用完或30天内到期的会员卡。'
    },
  },
} satisfies Abilities
