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
  // A card's standing is worked out by standingOf from the whole record, so this filter runs in
  // code after the query and keeps the cards with status 1.
  const held = store.all(cards, { shopId, disabled: false }).filter(card => standingOf(card).status === 1)
  // Holds the id of each card with at least one "use" move, whenever that was; no period limits
  // it.
  const used = new Set(store.all(cardMoves, { shopId, kind: 'use' }).map(({ cardId }) => cardId))
  const isIdle = /没用|从来|没来/.test(question)
  // Kind 2 is counted in uses, kind 1 in money. The words for uses are tested first, so a question
  // with both sorts of words is about kind 2; with neither, kind stays undefined and both kinds
  // are told.
  const kind = /次卡|十次|十杯|次数/.test(question) ? 2 : /储值|余额|里.{0,3}钱/.test(question) ? 1 : undefined
  // Balance decides first and the uses left break ties: of two cards with balance 0, the one with
  // 8 uses comes before the one with 3.
  const found = held.filter(card => (!isIdle || !used.has(card.id)) && (!kind || card.kind === kind)).sort((a, b) => b.balance - a.balance || b.usesLeft - a.usesLeft)
  const told = found.slice(0, MANY).map(card => `${nameOf(store, { memberId: card.memberId })}的${card.name}（${card.kind === 2 ? `剩${card.usesLeft}次` : `余额${money(card.balance)}`}）`)
  return found.length ? `${isIdle ? '办了还没用过的' : '能用的'}有${found.length}张，从多到少：${told.join('、')}${found.length > MANY ? '等' : ''}。` : isIdle ? '办了卡的都用过。' : '现在没有这样的卡。'
}
/**
 * Limits the names in one answer. The number told before them still counts all that were found,
 * and "等" shows that the list was cut.
 */
const MANY = 8

export const memberCards = {
  memberCards: {
    answer: within('开店以来', ({ name, from, to }, asked) => {
      const { store, shop: { id: shopId }, question } = asked
      // Questions for names go to the list of holders, except who filled most or which kind, which
      // the figures below answer.
      if (/谁|哪[个位些]|名单|从来|一次没/.test(question) && !/充.{0,3}最多|办.{0,3}最多|哪种/.test(question)) return tellHolders(asked)
      const held = store.all(cards, { shopId, disabled: false }).filter(card => standingOf(card).status === 1)
      // The end is the start of the day after "to" and is itself excluded, so the last day counts
      // in full: 1 to 3 May reads up to the first moment of 4 May.
      const moved = and(eq(cardMoves.shopId, shopId), gte(cardMoves.at, startOf(from)), lt(cardMoves.at, startOf(dayAfter(to, 1))))
      // Gives one row for each kind of move that happened in the period; a kind without moves has
      // no row.
      const moves = store.db.select({ kind: cardMoves.kind, count: sql<number>`count(*)`, paid: sql<number>`sum(${cardMoves.paid})` }).from(cardMoves).where(moved).groupBy(cardMoves.kind).all()
      // The defaults stand in for kinds without a row, so the sentences below can read count and
      // paid without a check.
      const { sale = { count: 0, paid: 0 }, recharge = { count: 0, paid: 0 }, use = { count: 0 } } = Object.fromEntries(moves.map(({ kind, ...sums }) => [kind, sums]))
      if (/用卡|刷卡|用了|核销|扣了/.test(question)) return `${name}会员卡用了${use.count}次。`
      if (!held.length && !sale.count) return `${name}还没有卖出会员卡。`
      // The 2 is the position of the second selected column, the sum. Without moves in the period
      // there is no row, best is undefined and the sentence about him is left out.
      const [best] = store.db.select({ memberId: cardMoves.memberId, paid: sql<number>`sum(${cardMoves.paid})` }).from(cardMoves).where(moved).groupBy(cardMoves.memberId).orderBy(desc(sql`2`)).limit(1).all()
      return sentences(
        `${name}卖出${sale.count}张会员卡，收款${money(sale.paid)}；充值${recharge.count}次，收款${money(recharge.paid)}。`,
        best?.paid && `办卡充值最多的是${nameOf(store, best)}（${money(best.paid)}）。`,
        `现在能用的有${held.length}张，卡里还有${money(held.reduce((sum, { balance }) => sum + balance, 0))}，次卡还剩${held.reduce((sum, { usesLeft }) => sum + usesLeft, 0)}次。`,
      )
    }),
  },
  cardsLow: {
    answer: ({ store, shop: { id: shopId } }) => {
      // Kept as ISO text because it is compared with expiresAt as text, which follows time as long
      // as both have the same format.
      const soon = new Date(Date.now() + LITTLE.days * DAY).toISOString()
      const low = store.all(cards, { shopId, disabled: false }).filter(card => standingOf(card).status === 1).flatMap(card => {
        // The first reason that fits is the one told, so a card that is nearly empty and also
        // expires soon shows what is left. 4999 fen is little and 5000 is not, while exactly 2
        // uses still count as little.
        const why = card.kind === 1 && card.balance < LITTLE.fen ? `剩${money(card.balance)}` : card.kind === 2 && card.usesLeft <= LITTLE.uses ? `剩${card.usesLeft}次`
          : card.expiresAt && card.expiresAt < soon ? `${dayOf(card.expiresAt)}到期` : ''
        return why ? `${nameOf(store, { memberId: card.memberId })}的${card.name}（${why}）` : []
      })
      return low.length ? `快用完或快到期的会员卡有${low.length}张：${low.slice(0, 6).join('、')}${low.length > 6 ? '等' : ''}。` : '没有快用完或30天内到期的会员卡。'
    },
  },
} satisfies Abilities
