/** Their member cards, and what was put on them and taken off. */
import { shops } from '../../../../catalog/shops/tables'
import { dayAfter, dayOf, startOf } from '../../../../core/town-time'
import { standingOf } from '../../../../loyalty/cards/record'
import { type Card, type CardMove, cardMoves, cards as records } from '../../../../loyalty/cards/tables'
import { money } from '../../../records/measure'
import { namedIn } from '../../../records/named'
import type { Trait } from '../../../records/table'
import { dateText, type Own } from '../shops'
import { namedBySum } from '../sum-named'
import { ofShops, ownTable } from '../table'

/** So many days are soon. */
const SOON = 30

/** So many uses are nearly none. */
const FEW = 2

const kind = (said: RegExp, called: string, own: Card['kind']): Trait<Card> => ({ said, called, kind: 'kind', isName: true, is: card => card.kind === own })

/**
 * Each of the three texts is built and the kind picks one, so a new kind needs an entry here and
 * in whyOver.
 */
const leftOn = ({ kind, balance, usesLeft }: Card): string => ({ 1: `余额${money(balance)}`, 2: `剩${usesLeft}次`, 3: '期限内不限次' })[kind]

/**
 * Wider than isLate: a card can be over before its day, and whyOver then takes the reason from
 * standingOf.
 */
const isOver = (card: Card) => standingOf(card).status !== 1
/**
 * Compares as text, which goes by time only while expiresAt is written as toISOString writes it. A
 * card without a last day is not late.
 */
const isLate = ({ expiresAt }: Card) => Boolean(expiresAt) && expiresAt! < new Date().toISOString()

/** "12月13日过期了，剩的3次用不了" */
function whyOver(card: Card): string {
  if (!isLate(card)) return standingOf(card).text
  // A balance or a count of 0 is falsy, so an expired card with nothing on it gets no word about
  // what is lost. Cards without a count have 0 here for the same reason.
  const left = { 1: card.balance && money(card.balance), 2: card.usesLeft && `${card.usesLeft}次`, 3: 0 }[card.kind]
  return `${dateText(card.expiresAt!)}过期了${left ? `，剩的${left}用不了，可以和店家商量` : ''}`
}

const untilText = (card: Card): string => {
  if (!card.expiresAt) return '没有到期的日子'
  return isLate(card) ? `${dateText(card.expiresAt)}已经过期了` : `到${dateText(card.expiresAt)}`
}

export function cards(asker: Own) {
  const { store, member } = asker
  const all = store.all(records, { memberId: member.id }, { order: '-id' })
  const own = ofShops(asker, all, ({ shopId }) => shopId)
  // Newest first, which usedText needs to name the latest uses.
  const moves = (card: Card, ...kinds: CardMove['kind'][]) => store.all(cardMoves, { cardId: card.id, kind: kinds }, { order: '-id' })
  // Adds up just the kinds asked for. wholeOf asks for 'sale', so what was paid in other moves is
  // not in its "付了".
  const paidFor = (card: Card, ...kinds: CardMove['kind'][]) => moves(card, ...kinds).reduce((sum, { paid }) => sum + paid, 0)

  const phoneOf = ({ shopId }: Card) => { const phone = store.find(shops, shopId)?.phone; return phone ? `店家电话${phone}` : '' }
  const usedText = (card: Card): string => {
    const used = moves(card, 'use')
    // FEW also sets how many dates are told: of five uses the count says 5, and the latest two are
    // named. The amount goes with kind 1 alone.
    const last = used.slice(0, FEW).map(({ at, worth }) => `${dateText(at)}${card.kind === 1 ? `扣${money(worth)}` : ''}`)
    return used.length ? `用了${used.length}次（最近${last.join('、')}）` : '还没用过'
  }
  /** "剩3次，到明年3月6日，用了2次（最近12月19日、12月12日），12月6日办的，付了138元" */
  const wholeOf = (card: Card): string =>
    [isOver(card) ? whyOver(card) : leftOn(card), isLate(card) ? '' : untilText(card), usedText(card), `${dateText(card.createdAt)}办的，付了${money(paidFor(card, 'sale'))}`, phoneOf(card)].filter(Boolean).join('，')

  return ownTable<Card>('cards', {
    ...own, called: '会员卡', unit: '张个', said: /会员卡|卡|[喝买存]/,
    // Both rest on isOver, so a card that doesn't stand has a reason to tell.
    stands: card => !isOver(card), off: card => isOver(card) ? whyOver(card) : undefined,
    // A name finds cards that still stand. Those that are over are left out, so an old card
    // doesn't compete with its successor of the same name.
    named: text => namedIn(text, all.filter(card => !isOver(card)), ({ name }) => name),
    // The reason is cut at its first comma: "12月13日过期了，剩的3次用不了" leaves "12月13日过期了" in the
    // brackets.
    call: card => `${own.nameOf(card)}的${card.name}${isOver(card) ? `（${whyOver(card).split('，')[0]}）` : ''}`,
    traits: [
      kind(/储值卡/, '储值卡', 1), kind(/次卡/, '次卡', 2), kind(/期限卡|月卡|年卡|季卡/, '期限卡', 3),
      { said: /(?:快|要|会|将)[^，过]{0,3}(?:过期|到期)的?/, called: '快过期', is: card => !isLate(card) && (card.expiresAt ?? '9') < startOf(dayAfter(dayOf(), SOON)) },
      { said: /快[^，过到]{0,2}[用没]完?了?/, called: '快用完', is: ({ kind, usesLeft }) => kind === 2 && usesLeft <= FEW },
      { said: /过了?期(?:了)?的|用不了|过期了(?=[吗没])|(?<=有[^，]{0,3})过期了/, called: '过期了', not: '没过期', is: isLate },
      { said: /能用|有效/, called: '能用', not: '不能用了', is: card => !isOver(card) },
    ],
    values: [
      {
        said: /余额|[剩余还里]+[有没]?钱?|没用完?/, called: '', unit: '元块钱次杯回', most: '余额最多', least: '余额最少', isEach: true,
        // Money for kind 1 and uses for the others, so a sum over cards would mean nothing: tell
        // words a single card through leftOn and gives no text without one.
        of: ({ kind, balance, usesLeft }) => kind === 1 ? balance : usesLeft, tell: (_, card) => card ? leftOn(card) : '',
      },
      { said: /(?:一?共|总共)(?!用|刷|喝|做)/, called: '一共', unit: '次杯回', most: '次数最多', least: '次数最少', of: ({ kind, uses }) => kind === 2 ? uses : NaN },
      { said: /(?:一?共|总共)?[用刷喝做][了过掉][^，]{0,3}[次杯回]/, called: '用了', unit: '次杯回', most: '用得最多', least: '用得最少', of: card => moves(card, 'use').length },
      {
        said: /到期|过期/, called: '', unit: '', most: '最晚到期', least: '最先到期', isEach: true,
        // Infinity puts cards without a last day behind the dated ones, so "最先到期" finds a real
        // date if there is one.
        of: ({ expiresAt }) => expiresAt ? Date.parse(expiresAt) : Infinity, tell: (_, card) => card?.expiresAt ? `${dateText(card.expiresAt)}到期` : '不会过期',
      },
    ],
    whole: wholeOf,
  })
}

/** "推拿卡上个月扣了多少", "我充了多少钱" */
export function cardUses(asker: Own) {
  const { store, member } = asker
  const all = store.all(cardMoves, { memberId: member.id }, { order: '-at' })
  // May find nothing, so whoever calls this uses ?. and call falls back to "会员卡".
  const cardOf = ({ cardId }: CardMove) => store.find(records, cardId)
  const way = (said: RegExp, called: string, is: Trait<CardMove>['is']): Trait<CardMove> => ({ said, called, kind: 'kind', isName: true, is })
  // The empty parts come after the spread and so replace the one about shops that ofShops brings.
  // Put before it, they would be overwritten.
  return ownTable<CardMove>('cardUses', {
    ...ofShops(asker, all, ({ shopId }) => shopId), parts: [], called: '用卡', unit: '次笔回', said: /卡(?![^，]*[剩还])/,
    // namedBySum leaves the sign aside, so "三十块" finds a move of -3000 as well as one of 3000.
    at: ({ at }) => at, named: text => namedBySum(text, all, ({ amount }) => amount), call: move => `${dateText(move.at)}${cardOf(move)?.name ?? '会员卡'}`,
    traits: [
      way(/充值?[了过]?|存[了过]?/, '充值', move => move.paid > 0 && cardOf(move)?.kind === 1), way(/[办买][了过]?[^，]{0,4}卡/, '办卡', ({ kind }) => kind === 'sale'),
      way(/[用扣][了过掉]?/, '用卡', ({ kind }) => kind === 'use'),
    ],
    values: [
      { said: /充|存|办|付/, called: '付了', unit: '元块', most: '充得最多', least: '充得最少', of: ({ paid }) => paid },
      { said: /扣|用/, called: '扣了', unit: '元块', most: '扣得最多', least: '扣得最少', of: ({ kind, worth }) => kind === 'use' ? worth : 0 },
    ],
  })
}
