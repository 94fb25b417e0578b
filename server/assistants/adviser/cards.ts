/** Member cards that the shop has sold: what is left on them, whose run out, who filled most. */
import { and, desc, eq, sql } from 'drizzle-orm'
import { dayAfter, dayOf } from '../../core/town-time'
import { standingOf } from '../../loyalty/cards/record'
import { type Card, cardMoves, cards, cardTemplates } from '../../loyalty/cards/tables'
import { endOfMonth, type Period, periodsIn } from '../../tools/hearing/period'
import { type Abilities, type Asked, during, money, within } from './ability'
import { nameOf } from './named'
import { isThere } from './wanted'

/** Below it a card is soon empty. */
const LITTLE = { fen: 5000, uses: 2, days: 30 }
/**
 * At most this many cards are named in an answer. The count told before them covers all that were
 * found, and 等 marks that some were left out.
 */
const MANY = 8

/**
 * Usable means not disabled, standing 1, and for kind 1 also something left on the balance.
 * tellLow does its own filtering without the balance test, so a change here doesn't reach it.
 */
const usable = ({ store, shop: { id: shopId } }: Asked) => store.all(cards, { shopId, disabled: false }).filter(card => standingOf(card).status === 1 && (card.kind !== 1 || card.balance > 0))
/**
 * Kind 1 is told by its money, kind 2 by its uses, and every other kind only as a card with a
 * term.
 */
const leftOn = ({ kind, balance, usesLeft }: Card) => kind === 1 ? `余额${money(balance)}` : kind === 2 ? `剩${usesLeft}次` : '期限卡'

/** Whose they are, not only how many. */
function tellHolders(asked: Asked): string {
  const { store, shop: { id: shopId }, question } = asked
  // Ids of the cards with at least one move of kind 'use', whenever that was. What isn't in this
  // set has never been used.
  const used = new Set(store.all(cardMoves, { shopId, kind: 'use' }).map(({ cardId }) => cardId))
  const isIdle = /没来?用|不用|从来|没来/.test(question)
  // Words for counted uses are tried before words for money, so a question with both is about kind
  // 2. With undefined, cards of every kind stay in.
  const kind = /次卡|十次|十杯|次数/.test(question) ? 2 : /储值|余额|里.{0,3}钱/.test(question) ? 1 : undefined
  // The balance sorts first; uses left decide only between cards of equal balance.
  const found = usable(asked).filter(card => (!isIdle || !used.has(card.id)) && (!kind || card.kind === kind)).sort((a, b) => b.balance - a.balance || b.usesLeft - a.usesLeft)
  const told = found.slice(0, MANY).map(card => `${nameOf(store, { memberId: card.memberId })}的${card.name}（${leftOn(card)}）`)
  return found.length ? `${isIdle ? '办了还没用过的' : '能用的'}有${found.length}张，从多到少：${told.join('、')}${found.length > MANY ? '等' : ''}。` : isIdle ? '办了卡的都用过。' : '现在没有这样的卡。'
}

/**
 * Tested twice in tellCards: it keeps a question about using a card away from the price list, and
 * further down it picks the answer on uses.
 */
const USE = /用.{0,2}卡|[刷划]了?卡|刷了|用了|核销|扣了/

/** What of the sold cards is asked: what is left on them, who has them, what came in, or how many of which. */
const tellCards = within('开店以来', (period, asked) => {
  const { store, shop: { id: shopId }, question } = asked
  const { name, from, to } = period
  // Shop and period in one condition, shared by the ranking of members and the sums by kind below.
  const moved = and(eq(cardMoves.shopId, shopId), during(cardMoves.at, { from, to }))
  // The first test that matches gives the answer, so the order counts. "谁充得最多" has to be caught
  // here, or the 谁 in the next test would send it to tellHolders.
  if (/最多|大户|大客户/.test(question) && /谁|哪个|客人|会员|大户/.test(question) && /充|办/.test(question)) {
    // The bare 2 sorts by the second selected column, the sum paid. Members whose sum is zero or
    // null are dropped after the limit, so fewer than three may be left, or none.
    const best = store.db.select({ memberId: cardMoves.memberId, paid: sql<number>`sum(${cardMoves.paid})` }).from(cardMoves).where(moved).groupBy(cardMoves.memberId).orderBy(desc(sql`2`)).limit(3).all().filter(({ paid }) => paid)
    return best.length ? `${name}办卡充值最多的是${best.map(one => `${nameOf(store, one)}（${money(one.paid)}）`).join('、')}。` : `${name}还没有人办卡充值。`
  }
  // The (?!卡) lets "哪些卡" pass on to the price list. The period isn't handed on: holders are told
  // as they stand now.
  if (/谁|哪[个位些](?!卡)|名单|哪些人|从来|一次没|没来用|不用|最多的.{0,5}[人客位]/.test(question)) return tellHolders(asked)
  const held = usable(asked)
  // What is left is a state of today, so no period is named. "余额扣了多少" is kept out by the lookahead
  // and reaches the answer on uses.
  if (/余额(?!.*扣)|卡里.{0,4}多少钱|[还剩存].{0,8}[钱次少]|没[花用消]|预存|储值总|退|赔/.test(question)) return `客人卡里一共还有${money(held.reduce((sum, { balance }) => sum + balance, 0))}，次卡还剩${held.reduce((sum, { usesLeft }) => sum + usesLeft, 0)}次。`
  // A price is meant only where "多少钱" ends the question. Words of selling well or of use rule the
  // list out, and such questions go on to the counts below.
  if (/几种卡|哪些卡|什么卡|卡.{0,2}多少钱(?:一张)?$|什么价|怎么卖|在卖|还卖/.test(question) && !/卖得/.test(question) && !USE.test(question)) {
    const offered = store.all(cardTemplates, { shopId, listed: true })
    return offered.length ? `在卖${offered.length}种会员卡：${offered.map(({ name, price }) => `${name}（${money(price)}）`).join('、')}。` : '现在没有在卖的会员卡。'
  }
  const moves = store.db.select({ kind: cardMoves.kind, count: sql<number>`count(*)`, paid: sql<number>`sum(${cardMoves.paid})`, amount: sql<number>`sum(${cardMoves.amount})` }).from(cardMoves).where(moved).groupBy(cardMoves.kind).all()
  // Rows become an object keyed by kind, as in { sale: { count: 3, paid: 30000 } }. A kind without
  // moves in the period has no row, so the defaults give zeros and the lines below need no checks.
  const { sale = { count: 0, paid: 0 }, recharge = { count: 0, paid: 0 }, use = { count: 0, amount: 0 } } = Object.fromEntries(moves.map(({ kind, ...sums }) => [kind, sums]))
  // The amount is negated because a use takes money off: a sum of -2500 is told as 2500 fen. A sum
  // of zero leaves the clause out.
  if (USE.test(question)) return `${isThere(question, use.count)}${name}会员卡用了${use.count}次${use.amount ? `，从余额里扣了${money(-use.amount)}` : ''}。`
  if (/哪种|哪张|什么卡|储值卡|次卡|[十杯年月]卡/.test(question) && !/[人客位]/.test(question)) {
    // Counted from the cards by the day they were created, with no test for disabled ones, so
    // those count as sold too.
    const sold = store.db.select({ name: cards.name, count: sql<number>`count(*)` }).from(cards).where(and(eq(cards.shopId, shopId), during(cards.createdAt, { from, to }))).groupBy(cards.name).orderBy(desc(sql`2`)).all()
    return sold.length ? `${name}卖出的会员卡：${sold.map(({ name, count }) => `${name}${count}张`).join('，')}。` : `${name}还没有卖出会员卡。`
  }
  // A member with three cards counts once.
  const people = (some: { memberId: number }[]) => new Set(some.map(({ memberId }) => memberId)).size
  // What can still be used is known only for now, so this answers only for the whole time since
  // opening. With another period the question falls through to sales and recharges. The text
  // compared is the one handed to within above.
  if (/多少人|多少客|几个人|几个客|几位|有卡|几个.{0,3}办了?卡|能用/.test(question) && period.name === '开店以来') return `办过会员卡的客人有${people(store.all(cards, { shopId }))}位，其中${people(held)}位的卡还能用，一共${held.length}张。`
  const filled = `充值${recharge.count}次，收款${money(recharge.paid)}`
  const sold = `卖出${sale.count}张会员卡，收款${money(sale.paid)}`
  // Whichever is asked about comes first, and isThere gets the count of that same thing.
  return `${isThere(question, /充/.test(question) ? recharge.count : sale.count)}${name}${/充/.test(question) ? `${filled}；${sold}` : `${sold}；${filled}`}。`
})

/** Until when they run out: "这个月到期" means all of it. */
function untilWhen(question: string): Period {
  const [named] = periodsIn(question)
  // A month runs on to its last day, since cards run out in days still to come. Without any named
  // period the next 30 days are meant.
  return named ? { ...named, to: named.name.endsWith('月') ? endOfMonth(named.from) : named.to } : { name: `${LITTLE.days}天内`, from: dayOf(), to: dayAfter(dayOf(), LITTLE.days) }
}

function tellLow(asked: Asked): string {
  const { store, question } = asked
  const { name, to } = untilWhen(question)
  // Who asks for one reason wants no other.
  const only = /到期|过期|年卡/.test(question) ? 'end' : /次[卡数]|[几一两]次/.test(question) ? 'uses' : /钱|余额|充/.test(question) ? 'balance' : undefined
  // Each reason gives its words, or something falsy where it doesn't hold. Two uses left are
  // already few, while a balance must be below the limit: 4999 fen is low, 5000 isn't. The last
  // day of the period is included, and a card without an expiry never ends.
  const reasons = { end: ({ expiresAt }: Card) => expiresAt && dayOf(expiresAt) <= to && `${dayOf(expiresAt)}到期`, uses: ({ kind, usesLeft }: Card) => kind === 2 && usesLeft <= LITTLE.uses && `剩${usesLeft}次`, balance: ({ kind, balance }: Card) => kind === 1 && balance < LITTLE.fen && `剩${money(balance)}` }
  const low = store.all(cards, { shopId: asked.shop.id, disabled: false }).filter(card => standingOf(card).status === 1).flatMap(card => {
    // Without a single reason asked for, they are tried in the order written above and the first
    // that holds is told. A card with one use left that also ends in time is listed once, by its
    // day.
    const why = (only ? [reasons[only]] : Object.values(reasons)).map(reason => reason(card)).find(Boolean)
    return why ? `${nameOf(store, { memberId: card.memberId })}的${card.name}（${why}）` : []
  })
  const what = { end: `${name}到期`, uses: '次数快用完', balance: '余额快用完' }
  return low.length ? `${only ? what[only] : '快用完或快到期'}的会员卡有${low.length}张：${low.slice(0, MANY).join('、')}${low.length > MANY ? '等' : ''}。` : `没有${only ? what[only] : '快用完或30天内到期'}的会员卡。`
}

export const memberCards = {
  memberCards: {
    answer: tellCards,
  },
  cardsLow: {
    answer: tellLow,
  },
} satisfies Abilities
