/** Member cards: each kind that the shop sells, and each that somebody holds. */
import { dayOf } from '../../../../core/town-time'
import { standingOf } from '../../../../loyalty/cards/record'
import { type Card, cardMoves, cards, type CardTemplate, cardTemplates } from '../../../../loyalty/cards/tables'
import type { Days } from '../../../../tools/hearing/period'
import { during, money } from '../../ability'
import { nameOf } from '../../named'
import type { Asked } from '../../question'
import type { Subject } from './subject'

/**
 * Describes prepaid cards in two ways for index.ts, which hands these records to tellSeveral: by
 * kind on sale, and as single cards held by members. Card questions mostly try the kinds first and
 * fall back to single cards. Sums for a kind start from the cards made from its template, found
 * here, disabled ones included. Given days pick cards by when they were created.
 */
const soldOf = ({ id }: CardTemplate, { store }: Asked, days?: Days) => store.all(cards, [{ templateId: id }, ...days ? [during(cards.createdAt, days)] : []])
/**
 * Adds up every move of each card, whenever it happened, since days have already chosen the cards.
 * Two cards with paid moves of 100 and 50, and of 30, give 180; no cards give 0.
 */
const paidFor = (some: Card[], { store }: Asked) => some.reduce((sum, { id }) => sum + store.all(cardMoves, { cardId: id }).reduce((all, { paid }) => all + paid, 0), 0)

/** 常客储值卡 is one of them, 储值卡 are all of that kind. */
function kindsNamed({ store, shop, said: { about } }: Asked): CardTemplate[] {
  const all = store.all(cardTemplates, { shopId: shop.id })
  // Keeps the templates whose part stands in the question, in the order they are mentioned there.
  const called = (part: (name: string) => string) => all.filter(({ name }) => about.includes(part(name))).sort((a, b) => about.indexOf(part(a.name)) - about.indexOf(part(b.name)))
  const own = called(name => name.slice(0, 2))
  // The last three characters count only when no name's first two were found, so 常客储值卡 yields that
  // one card and not every 储值卡.
  return own.length ? own : called(name => name.slice(-3))
}

/**
 * What is left adds usesLeft for kind 2 and balance for the others, and pays no heed to days; the
 * other two figures do.
 */
export const ofCardKinds: Subject<CardTemplate> = {
  unit: '种', called: '会员卡', traits: [], name: ({ name }) => name, all: ({ store, shop }) => store.all(cardTemplates, { shopId: shop.id }), named: kindsNamed, alone: ['named'],
  figures: [
    { said: /[剩余]|没用完|还有|里的?钱/, asked: /(?:[剩余]|没用完?|还有|里的?钱)[^，,]{0,4}(?:多少|几)|(?:多少|几)[^，,]{0,3}没用完/, called: '', unit: '元', most: '剩得最多', least: '剩得最少', of: (template, asked) => soldOf(template, asked).reduce((sum, { balance, usesLeft }) => sum + (template.kind === 2 ? usesLeft : balance), 0), tell: (value, { kind }) => `还剩${kind === 2 ? `${value}次` : money(value)}` },
    { said: /收|多少钱/, asked: /(?:收|卖)了?[^，,]{0,2}多少钱|收了?多少/, called: '卖了', unit: '元', most: '收得最多', least: '收得最少', of: (template, asked, days) => paidFor(soldOf(template, asked, days), asked), tell: money, isSum: true },
    { said: /卖|办|买/, asked: /(?:卖|办)[^，,]{0,3}(?:几|多少)张/, called: '卖出', unit: '张', most: '卖得最多', least: '卖得最少', of: (template, asked, days) => soldOf(template, asked, days).length, tell: value => `${value}张`, isSum: true },
  ],
}

/**
 * Both ends count: from the 1st to the 7th takes in a time late on the 7th, because dayOf cuts it
 * to its day first.
 */
const isOn = (time: string, { from, to }: Days) => dayOf(time) >= from && dayOf(time) <= to

/**
 * The traits 过期 and 用完 find their cards only because all() stops dropping them once the question
 * has those words. Without days, 过期 compares expiresAt as text with the present moment, which
 * needs both in the same ISO form.
 */
export const ofCards: Subject<Card> = {
  unit: '张', called: '会员卡', alone: ['trait', 'rank'], name: (card, { store }) => `${nameOf(store, { memberId: card.memberId })}的${card.name}`,
  all({ store, shop, said: { about, limit } }) {
    // Words for stored money win over words for counted uses when both are there; undefined lets
    // both kinds through the next filter.
    const kind = /储值|余额|里.{0,3}钱/.test(about) ? 1 : /次卡|十[杯次]/.test(about) ? 2 : undefined
    const all = store.all(cards, { shopId: shop.id, disabled: false }).filter(card => !kind || card.kind === kind)
    // Empty ones and those that have run out count only for who asks for them.
    return /过期|(?<!快)用完|喝完|办|卖/.test(about) ? all : all.filter(card => standingOf(card).status === 1 && (card.kind !== 1 || card.balance > 0 || limit?.isBelow))
  },
  traits: [
    { said: /过期/, isUsual: true, what: () => '过期', whose: (_, days) => ({ expiresAt }) => Boolean(expiresAt) && (days ? isOn(expiresAt!, days) : expiresAt! < new Date().toISOString()) },
    { said: /能用/, isNow: true, what: () => '还能用', whose: () => card => standingOf(card).status === 1 && (card.kind !== 1 || card.balance > 0) },
    { said: /(?<!快)(?:用|喝|花)完/, isNow: true, what: () => '用完', whose: () => ({ kind, balance, usesLeft }) => kind === 1 ? !balance : !usesLeft },
    { said: /用过/, what: () => '用过', whose: ({ store }) => ({ id }) => store.has(cardMoves, { cardId: id, kind: 'use' }) },
  ],
  figures: [
    { said: /[次杯]/, asked: /(?:几|多少)[次杯]/, called: '剩', unit: '次杯', most: '剩的次数最多', least: '剩的次数最少', of: ({ usesLeft }) => usesLeft, tell: (value, { kind }) => kind === 2 ? `剩${value}次` : '', isSum: true },
    { said: /余额|钱|[元块剩]/, asked: /多少/, called: '余额', unit: '元', most: '余额最多', least: '余额最少', of: ({ balance }) => balance, tell: (value, { kind }) => kind === 1 ? `余额${money(value)}` : '', isSum: true },
  ],
}
