/** Member cards: each that somebody holds, each kind that the shop sells, and what happened with them. */
import { literally } from '../../../../src/shared/literally'
import { products } from '../../../catalog/products/tables'
import { dayAfter, dayOf } from '../../../core/town-time'
import { standingOf, usesCompared } from '../../../loyalty/cards/record'
import { type Card, type CardMove, cardMoves, cards, type CardTemplate, cardTemplates } from '../../../loyalty/cards/tables'
import { membership } from '../../../loyalty/members/membership'
import { dayText } from '../../records/aims'
import { money } from '../../records/measure'
import { namedBySums, namedIn } from '../../records/named'
import { source } from '../../records/source'
import type { Trait, Value } from '../../records/table'
import { lately, within } from '../../records/when'
import { during, nameIn, NEVER, ofCustomers, sumsBy, WHEN, type Whose } from './whose'

const templatesOf = ({ store, shop }: Whose) => store.all(cardTemplates, { shopId: shop.id })
const kinds: Record<Card['kind'], string> = { 1: '储值卡', 2: '次卡', 3: '期限卡' }
/**
 * The third kind has no entry and gets its pattern from the fallback in kindsIn.
 */
const KIND: Partial<Record<Card['kind'], RegExp>> = { 1: /储值卡?|余额|里面?的?钱/, 2: /次卡|次数/ }

/** Those of one name: 常客储值卡, 十杯卡; else those of one kind. */
const kindsIn = <Row>(whose: Whose, text: string, nameOf: (row: Row) => string, kindOf: (row: Row) => Card['kind']): Trait<Row>[] => {
  const all = templatesOf(whose)
  // Prices are tried before names, and the first of the two that finds anything is used alone.
  const named = [namedBySums(text, all, ({ price }) => [price]), namedIn(text, all, ({ name }) => name)].find(({ length }) => length) ?? []
  // Named cards come first, then the three kinds, and the slice at the end keeps only the named
  // ones if there are any. With none, `0 || undefined` cuts nothing and the kinds remain.
  return [
    ...named.map(({ called, rows }): Trait<Row> => ({
      said: new RegExp(literally(called)),
      called: rows.length > 1 ? called : rows[0].name,
      not: `不是${called}`,
      kind: 'card', isName: true,
      // Compared by name, as rows here are cards or card moves and not the templates themselves.
      // Templates of one name count as one.
      is: row => rows.some(({ name }) => name === nameOf(row)),
    })),
    ...([1, 2, 3] as const).map((kind): Trait<Row> => ({
      said: KIND[kind] ?? /期限卡|[年月季]卡/,
      called: kinds[kind],
      not: `不是${kinds[kind]}`,
      kind: 'card', isName: true,
      is: row => kindOf(row) === kind,
    })),
  ].slice(0, named.length || undefined)
}

/**
 * Status 1 is not enough: kind 1 also needs money on it and kind 2 needs uses left. Kind 3 has
 * nothing to run out of but its status.
 */
const isUsable = (card: Card) => standingOf(card).status === 1 && (card.kind !== 1 || card.balance > 0) && (card.kind !== 2 || card.usesLeft > 0)

/** Who can use it so often again soon needs a new one; so many days before its end it is soon over. */
const [FEW, SOON] = [3, 30]

/** As often as they can still use it, where they go on as before. */
function usesAhead({ store }: Whose, { id, kind, balance, usesLeft }: Card): number {
  // Kind 2 counts its uses and kind 3 has no number of uses, so Infinity keeps it from being
  // called nearly used up.
  if (kind !== 1) return kind === 2 ? usesLeft : Infinity
  const uses = store.all(cardMoves, { cardId: id, kind: 'use' })
  // Divides the balance by the average worth of a use, rounded down. With 5000 left and 4 uses
  // worth 6000 together, that is 5000 * 4 / 6000 = 3, which FEW still takes in. A card never used
  // gives Infinity, as there is no habit to judge by.
  return uses.length ? Math.floor(balance * uses.length / uses.reduce((sum, { worth }) => sum + worth, 0)) : Infinity
}

/**
 * Meant for cards that isUsable refused. The end date is looked at first, so an expired card with
 * money on it is called expired, not empty. ISO times can be compared as strings.
 */
function whyUnusable({ kind, expiresAt }: Card): string {
  if (expiresAt && expiresAt < new Date().toISOString()) return `${dayText(dayOf(expiresAt))}到期了`
  return kind === 1 ? '里没有钱了，要先充值' : '次数用完了'
}

const left: Value<Card> = {
  said: /余额|(?:充值?的?)?(?<!多少|[办卖]卡?的)钱|[元块剩存]|没有?(?:[花用]|消费)(?:掉|完)?|欠(?:客人)?|还有/, called: '还有', unit: '元块', most: '余额最多', least: '余额最少',
  // NaN and not 0 for other kinds, since a card without a balance is not an empty one. For a
  // single such card `tell` gives its uses instead of money.
  of: ({ kind, balance }) => kind === 1 ? balance : NaN, tell: (value, card) => card && card.kind !== 1 ? `${card.usesLeft}次` : money(value),
}

export function cardsHeld(whose: Whose, question: string) {
  const { store, shop: { id: shopId } } = whose
  return source<Card>('cards', {
    called: '会员卡', each: '客人手里的每张会员卡', meaning: `快用完：照以前的用法，最多还够${FEW}次。`, unit: '张', never: /到[^，]{0,6}卡上?$|多少钱一|卡多少钱|有(?:哪些|什么|啥)卡|怎么卖|什么价|卖多少|能?用多久|多久[过到]期/, said: /(?:会员|储值|次)?卡/, ...ofCustomers(whose),
    // Only disabled cards are left out. Expired and used-up ones stay, because the traits and
    // `off` have to speak of them.
    rows: () => store.all(cards, { shopId, disabled: false }, { order: '-createdAt' }), call: card => `${nameIn(whose, card)}的${card.name}`,
    traits: [
      ...kindsIn<Card>(whose, question, ({ name }) => name, ({ kind }) => kind),
      { said: /(?:卖|办|开(?!张)|买)(?:出|掉|了|过)?(?:去)?/, called: '卖出', on: ({ createdAt }) => createdAt },
      { said: /快(?:用|喝|花)完|快没|不多了/, called: '快用完', shows: left, is: card => isUsable(card) && usesAhead(whose, card) <= FEW },
      { said: /快(?:要)?[过到]期/, called: `${SOON}天内到期`, is: ({ expiresAt }) => Boolean(expiresAt) && within({ name: '', from: dayOf(), to: dayAfter(dayOf(), SOON) })(expiresAt!) },
      { said: /(?<!快)(?:用|喝|花)[完光]/, called: '用完', is: ({ kind, balance, usesLeft }) => kind === 1 ? !balance : kind === 2 && !usesLeft },
      {
        said: /(?<!(?:时候|哪天|几[时号]).{0,2})[过到]期/,
        called: '到期', isAhead: true,
        // With a period, cards whose end falls in it; without one, those whose end has passed. A
        // card with no end date is in neither.
        during: when => ({ expiresAt }) => Boolean(expiresAt) && (when ? within(when)(expiresAt!) : expiresAt! < new Date().toISOString()),
      },
      { said: /能用/, called: '还能用', is: isUsable }, { said: /用过|刷过|来用/, called: '用过', is: ({ id }) => store.has(cardMoves, { cardId: id, kind: 'use' }) },
      { said: /留了?[^，]{0,3}电话/, called: '留了电话', not: '没留电话', is: ({ memberId }) => Boolean(membership(store, shopId, memberId)?.phone) },
    ],
    values: [
      left,
      { said: /剩(?=[^，元块钱]{0,3}[次杯])|[次杯]|没[兑喝]/, called: '还剩', unit: '次杯', most: '剩的次数最多', least: '剩的次数最少', of: ({ kind, usesLeft }) => kind === 2 ? usesLeft : NaN },
      { said: /用(?:了|掉|过)?(?=[几多])/, called: '用了', unit: '次杯', most: '用得最多', least: '用得最少', of: ({ id }) => store.count(cardMoves, { cardId: id, kind: 'use' }) },
      { said: NEVER, called: '用掉', unit: '元', most: '', least: '', of: ({ id }) => store.all(cardMoves, { cardId: id, kind: 'use' }).reduce((sum, { worth }) => sum + worth, 0) },
      {
        said: /[卖收](?:出去?)?了?多少钱?|收了/,
        called: '收款', unit: '元块', most: '收得最多', least: '收得最少',
        // Sales and refills of the period are fetched and summed once, and each card then looks up
        // its own total, which saves a query per card.
        during: when => {
          const filled = store.all(cardMoves, [{ shopId, kind: ['sale', 'recharge'] }, during(cardMoves.at, when)])
          const paidFor = sumsBy(filled, ({ cardId }) => cardId, ({ paid }) => paid)
          return ({ id }) => paidFor(id)
        },
      },
    ],
    facts: [
      { said: /电话|联系/, of: ({ memberId }) => { const { phone } = membership(store, shopId, memberId) ?? {}; return phone ? `电话${phone}` : '没留电话' } },
      { said: /(?:空|没钱)了?(?=[没吗])/, of: card => isUsable(card) ? '' : whyUnusable(card) },
      { said: new RegExp(`(?:${WHEN})[^，]{0,2}(?:办|买|开)的?`), of: ({ createdAt }) => `${dayText(dayOf(createdAt))}办的` },
      { said: new RegExp(`(?:${WHEN})[^，]{0,2}[过到]期`), of: ({ expiresAt }) => expiresAt ? `${dayText(dayOf(expiresAt))}到期` : '一直有效' },
    ],
    // The reason a card can't be used is offered only when the question itself speaks of 卡.
    off: card => !/卡/.test(question) || isUsable(card) ? undefined : whyUnusable(card),
    parts: [{ said: /哪种卡?|哪张卡(?!里|的|余|还|最久)|什么卡/, of: ({ name }) => name }],
  })
}

/** What can be bought of them. */
export function cardsOffered(whose: Whose) {
  // Lists what is on sale, while names are looked up among all templates. A card taken off the
  // list is therefore still recognised, and `off` can say how to put it back.
  return source<CardTemplate>('cardsOffered', {
    called: '在卖的会员卡', unit: '种张',
    said: /(?:会员|储值|次)?卡|在卖|还卖/,
    rows: () => templatesOf(whose).filter(({ listed }) => listed),
    call: ({ name }) => name,
    named: text => namedIn(text, templatesOf(whose), ({ name }) => name),
    values: [{ said: /价|多少钱一|怎么卖|卖多少/, called: '售价', unit: '元块', most: '最贵', least: '最便宜', of: ({ price }) => price, isEach: true }],
    facts: [{ said: /(?:能用|有效|用)?多久|有效期|[过到]期|几天/, of: ({ validDays }) => validDays ? `办了以后${validDays}天内用完` : '一直有效' }],
    // Either part may be empty, and is then dropped with its comma.
    details: card => [usesCompared(card, whose.store.all(products, { shopId: whose.shop.id })), card.description].filter(Boolean).join('，'),
    off: ({ listed }) => listed ? undefined : '下架了，没人买得到。在商户中心点“卡模板管理”，找到它点“上架”',
  })
}

/** Sold, filled or used. */
export function cardUses(whose: Whose, question: string) {
  // A refill sum in digits, after 充 as in “充500” or shortly before it as in “500元的充值”. Whichever
  // group matched is used; it is in yuan, so the trait below multiplies it by 100.
  const paid = /(?:充[了值]*)(\d{2,})|(?<!\d)(\d{2,})(?=[^，\d]{1,5}充)/.exec(question)?.slice(1).find(Boolean)
  const { store, shop: { id: shopId } } = whose
  // Sales, refills and uses share one table. `paid || worth` takes the money paid in, or for a
  // move without any, what the use was worth. The gift is `amount - paid`: 65000 credited for
  // 50000 paid makes 15000. Uses are stored as a negative number, so -2 counts as 2, and a use
  // that took none off counts as 1.
  return source<CardMove>('cardMoves', {
    called: '会员卡', each: '会员卡的每次办卡、充值、用卡', unit: '次笔', never: /占|还[有剩]|没[用花消]|欠|多少钱一|怎么卖|什么价|卖多少/, said: /(?:会员|储值|次)?卡/, at: ({ at }) => at, ...ofCustomers(whose),
    // Without a period it looks back with lately(30), so the whole history isn't read.
    rows: (when = lately(30)) => store.all(cardMoves, [{ shopId }, during(cardMoves.at, when)], { order: '-at' }),
    call: ({ memberId, at }) => `${nameIn(whose, { memberId })}${dayText(dayOf(at))}`,
    // A move knows only its card's id. If that card can't be found, the detail is left empty.
    details: ({ cardId }) => store.find(cards, cardId)?.name ?? '', meaning: '用卡的钱，卖卡那天已经算进收款，不要再加。',
    parts: [{ said: /哪[张种]卡|什么卡/, of: ({ cardId }) => store.find(cards, cardId)?.name ?? '' }],
    traits: [
      ...paid ? [{ said: new RegExp(`${paid}[元块]?钱?的?`), called: `${paid}元的`, is: ({ paid: sum }: CardMove) => sum === Number(paid) * 100 }] : [],
      { said: /用.{0,4}卡|[刷划]了?卡?|扣|用(?:掉|了|去)/, called: '用卡', kind: 'move', isName: true, is: ({ kind }) => kind === 'use' },
      { said: /充[了过]?值?/, called: '充值', kind: 'move', isName: true, is: ({ kind, amount }) => kind !== 'use' && amount > 0 },
      { said: /(?:办|买|开(?!张)|卖)了?/, called: '办卡', kind: 'move', isName: true, is: ({ kind }) => kind === 'sale' },
      ...kindsIn<CardMove>(whose, question, ({ cardId }) => store.find(cards, cardId)?.name ?? '', ({ cardId }) => store.find(cards, cardId)?.kind ?? 1),
    ],
    values: [
      { said: /钱|[元块]|[充付刷划扣用卖办]/, called: '一共', unit: '元块', most: '最多', least: '最少', of: ({ paid, worth }) => paid || worth },
      { said: /送(?:了|出|掉)/, called: '送了', unit: '元块', most: '送得最多', least: '送得最少', of: ({ amount, paid }) => Math.max(0, amount - paid) },
      { said: NEVER, called: '用了', unit: '次', most: '用得最多', least: '用得最少', of: ({ kind, uses }) => kind === 'use' ? -uses || 1 : 0 },
    ],
  })
}
