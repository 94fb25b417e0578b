/** Member cards that the shop has sold: what came in by them, what is left on them, whose run out. */
import { dayAfter, dayOf } from '../../../core/town-time'
import { standingOf } from '../../../loyalty/cards/record'
import { type Card, type CardMove, cardMoves, cards, cardTemplates } from '../../../loyalty/cards/tables'
import type { Days } from '../../../tools/hearing/period'
import { during, money, type Records } from '../ability'
import { nameOf } from '../named'
import { type Asked, daysMeant, isAhead, isMeant, notYet, onlyNow, whenText } from '../question'
import { thereIs } from '../yes-no'
import { offers } from './coupons'
import { listed, type Rows, tellRows } from './rows'
import { comers } from './visits'

/** Below it a card is soon empty. */
const LITTLE = { fen: 5000, uses: 2, days: 30 }
const MANY = 8

/** Sold, filled or used, the latest first. */
export const cardMovesOn = (asked: Asked, days: Pick<Days, 'from' | 'to'>): CardMove[] =>
  asked.store.all(cardMoves, [{ shopId: asked.shop.id }, during(cardMoves.at, days)], { order: '-at' }).filter(({ at }) => isMeant(asked, at))

const owner = ({ memberId }: Pick<Card, 'memberId'>, { store }: Asked) => nameOf(store, { memberId })
const USE = /用.{0,4}卡|用掉|[刷划]了?卡|刷了|用了|核销|扣了/

/** "办储值卡的" asks of no other cards. */
const kindCalled = (about: string) => /次卡|十次|十杯|次数/.test(about) ? 2 : /储值|余额|里.{0,3}钱/.test(about) ? 1 : undefined

/** Whoever did something with a card on these days. */
const moves: Rows<CardMove> = {
  unit: '次', what: '办卡充值', did: '办卡充值', usual: '开店以来', at: ({ at }) => at, who: (move, asked) => ({ id: move.memberId, name: owner(move, asked) }), worth: ({ paid, worth }) => paid || worth,
  all(asked, days) {
    const kind = kindCalled(asked.said.about)
    return cardMovesOn(asked, days).filter(({ cardId }) => !kind || asked.store.find(cards, cardId)?.kind === kind)
  },
  kinds: [
    { said: USE, what: '用卡', did: '用过会员卡', is: ({ kind }) => kind === 'use' }, { said: /充/, what: '充值', did: '充过值', is: ({ kind }) => kind === 'recharge' }, { said: /办|买|开|卖/, what: '卖出的会员卡', did: '办了会员卡', is: ({ kind }) => kind === 'sale' },
  ],
}

const usable = ({ store, shop: { id: shopId } }: Asked) => store.all(cards, { shopId, disabled: false }).filter(card => standingOf(card).status === 1 && (card.kind !== 1 || card.balance > 0))
const leftOn = ({ kind, balance, usesLeft }: Card) => kind === 1 ? `余额${money(balance)}` : kind === 2 ? `剩${usesLeft}次` : '期限卡'

/** Whose they are, not only how many. */
function tellHolders(asked: Asked): string {
  const { store, shop: { id: shopId }, said: { about } } = asked
  const used = new Set(store.all(cardMoves, { shopId, kind: 'use' }).map(({ cardId }) => cardId))
  const isIdle = /没来?用|不用|从来|没来/.test(about)
  const kind = kindCalled(about)
  const found = usable(asked).filter(card => (!isIdle || !used.has(card.id)) && (!kind || card.kind === kind)).sort((a, b) => b.balance - a.balance || b.usesLeft - a.usesLeft)
  if (!found.length) return isIdle ? '办了卡的都用过。' : '现在没有这样的卡。'
  return `${isIdle ? '办了还没用过的' : '能用的'}有${found.length}张，从多到少：${listed(found.map(card => `${owner(card, asked)}的${card.name}（${leftOn(card)}）`), MANY)}。`
}

const sumOf = (some: CardMove[], what: 'paid' | 'amount') => some.reduce((all, move) => all + move[what], 0)

/** "谁充得最多" goes by the money. */
function tellLargest(asked: Asked, all: CardMove[], when: string): string {
  const sums = new Map<string, number>()
  for (const move of all) if (move.paid) sums.set(owner(move, asked), (sums.get(owner(move, asked)) ?? 0) + move.paid)
  const best = [...sums].sort((a, b) => b[1] - a[1]).slice(0, 3)
  return best.length ? `${when}办卡充值最多的是${best.map(([name, paid]) => `${name}（${money(paid)}）`).join('、')}。` : `${when}还没有人办卡充值。`
}

/** What of the sold cards is asked: what is left on them, who has them, what came in, or how many of which. */
function tellCards(asked: Asked): string {
  const { store, shop: { id: shopId }, said: { about, days: named, hours, wants, limit } } = asked
  if (limit?.isTimes && !/卡|充/.test(about)) return comers.best.answer(asked)
  const days = daysMeant(asked, '开店以来')
  if (isAhead(days)) return notYet(days)
  const when = whenText(asked, days)
  const all = moves.all(asked, days)
  if (/最多|大户|大客户/.test(about) && /谁|哪个|客人|会员|大户/.test(about) && /充|办/.test(about)) return tellLargest(asked, all, when)
  const isWhen = named.length > 0 || hours !== undefined
  if (isWhen && (wants.names || wants.people)) return tellRows(moves, asked)
  if (/谁|哪[个位些](?!卡)|名单|哪些人|从来|一次没|没来用|没用过|不用|最多的.{0,5}[人客位]/.test(about)) return tellHolders(asked)
  const held = usable(asked)
  if (/余额(?!.*扣)|卡里.{0,4}多少钱|[还剩存].{0,8}(?:[钱次少]|好多)|欠|没[花用消]|预存|储值总|退|赔/.test(about)) return `${onlyNow(asked)}客人卡里一共还有${money(held.reduce((sum, { balance }) => sum + balance, 0))}，次卡还剩${held.reduce((sum, { usesLeft }) => sum + usesLeft, 0)}次。`
  if (/几种卡|哪些卡|什么卡|卡(?!卖了).{0,2}多少钱(?:一张)?$|什么价|怎么卖|在卖|还卖/.test(about) && !/卖得/.test(about) && !USE.test(about)) {
    const offered = store.all(cardTemplates, { shopId, listed: true })
    return offered.length ? `在卖${offered.length}种会员卡：${offered.map(({ name, price }) => `${name}（${money(price)}）`).join('、')}。` : '现在没有在卖的会员卡。'
  }
  const [sale, recharge, use] = (['sale', 'recharge', 'use'] as const).map(kind => all.filter(move => move.kind === kind))
  if (USE.test(about)) {
    const taken = -sumOf(use, 'amount')
    return `${thereIs(asked, use.length)}${when}会员卡用了${use.length}次${taken ? `，从余额里扣了${money(taken)}` : ''}。`
  }
  if (/哪种|哪张|什么卡|储值卡|次卡|[十杯年月]卡/.test(about) && !/[人客位]/.test(about)) return tellKinds(asked, sale, when)
  const people = (some: { memberId: number }[]) => new Set(some.map(({ memberId }) => memberId)).size
  if (wants.people || /有卡|几个.{0,3}办了?卡|能用/.test(about)) return `办过会员卡的客人有${people(store.all(cards, { shopId }))}位，其中${people(held)}位的卡还能用，一共${held.length}张。`
  const isFilling = about.includes('充')
  const told = [`卖出${sale.length}张会员卡，收款${money(sumOf(sale, 'paid'))}`, `充值${recharge.length}次，收款${money(sumOf(recharge, 'paid'))}`]
  return `${thereIs(asked, (isFilling ? recharge : sale).length)}${when}${(isFilling ? told.toReversed() : told).join('；')}。`
}

function tellKinds({ store, said: { about } }: Asked, sold: CardMove[], when: string): string {
  const counts = new Map<string, number>()
  for (const { cardId } of sold) {
    const name = store.find(cards, cardId)!.name
    counts.set(name, (counts.get(name) ?? 0) + 1)
  }
  return counts.size ? `${when}卖出的会员卡：${[...counts].sort((a, b) => b[1] - a[1]).map(([name, count]) => `${name}${count}张`).join('，')}，一共${money(sumOf(sold, 'paid'))}。` : `${when}还没有卖出${[, '储值卡', '次卡'][kindCalled(about) ?? 0] ?? '会员卡'}。`
}

/** Soon empty, or until when they run out: "这个月到期" means all of it. */
function tellLow(asked: Asked): string {
  const { store, said: { about, days: [named] } } = asked
  if (about.includes('券') && !about.includes('卡')) return offers.coupons.answer(asked)
  const { name, to } = named?.ahead ?? { name: `${LITTLE.days}天内`, to: dayAfter(dayOf(), LITTLE.days) }
  // Who asks for one reason wants no other.
  const only = /到期|过期|年卡/.test(about) ? 'end' : /次[卡数]|[几一两]次/.test(about) ? 'uses' : /钱|余额|充/.test(about) ? 'balance' : undefined
  const reasons = {
    end: ({ expiresAt }: Card) => expiresAt && dayOf(expiresAt) <= to && `${dayOf(expiresAt)}到期`,
    uses: ({ kind, usesLeft }: Card) => kind === 2 && usesLeft <= LITTLE.uses && `剩${usesLeft}次`,
    balance: ({ kind, balance }: Card) => kind === 1 && balance < LITTLE.fen && `剩${money(balance)}`,
  }
  const low = store.all(cards, { shopId: asked.shop.id, disabled: false }).filter(card => standingOf(card).status === 1).flatMap(card => {
    const why = (only ? [reasons[only]] : Object.values(reasons)).map(reason => reason(card)).find(Boolean)
    return why ? `${owner(card, asked)}的${card.name}（${why}）` : []
  })
  const what = { end: `${name}到期`, uses: '次数快用完', balance: '余额快用完' }
  return low.length ? `${only ? what[only] : '快用完或快到期'}的会员卡有${low.length}张：${listed(low, MANY)}。` : `没有${only ? what[only] : `快用完或${name}到期`}的会员卡。`
}

export const memberCards = {
  memberCards: { answer: tellCards },
  cardsLow: { answer: tellLow },
} satisfies Records
