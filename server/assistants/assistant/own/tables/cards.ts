/** Their member cards, what was put on them and taken off, and the shops whose members they are. */
import { type Shop, shops } from '../../../../catalog/shops/tables'
import { dayAfter, dayOf, startOf } from '../../../../core/town-time'
import { standingOf } from '../../../../loyalty/cards/record'
import { type Card, type CardMove, cardMoves, cards as records } from '../../../../loyalty/cards/tables'
import { shopMembers } from '../../../../loyalty/members/tables'
import { source } from '../../../records/answer'
import { money } from '../../../records/measure'
import { namedIn } from '../../../records/named'
import type { Trait } from '../../../records/table'
import { shopsNamed } from '../../hear/names'
import { byShop, dateText, ever, onDay, type Own, shopName, shopsIn } from '../shops'

/** So many days are soon. */
const SOON = 30

const kind = (said: RegExp, called: string, own: Card['kind']): Trait<Card> => ({ said, called, kind: 'kind', isName: true, is: card => card.kind === own })
const leftOn = (card: Card) => card.kind === 1 ? `余额${money(card.balance)}` : card.kind === 2 ? `剩${card.usesLeft}次` : '期限内不限次'

export function cards(asker: Own, question: string) {
  const { store, member } = asker
  const all = store.all(records, { memberId: member.id }, { order: '-id' })
  const moves = (card: Card, ...kinds: CardMove['kind'][]) => store.all(cardMoves, { cardId: card.id, kind: kinds }, { order: '-id' })
  const isOver = (card: Card) => standingOf(card).status !== 1
  return source<Card>('cards', {
    called: '会员卡', unit: '张个', said: /会员卡|卡|上一?[次回]|[喝买存]/, rows: () => /(?<![快要会].{0,3})过期|用完|不能用|用不了|用卡|所有|以前/.test(question) ? all : all.filter(card => !isOver(card)), named: text => namedIn(text, all.filter(card => !isOver(card)), ({ name }) => name),
    who: ({ shopId }) => shopId, nameOf: ({ shopId }) => shopName(asker, shopId), people: shopsIn(asker, () => all.map(({ shopId }) => shopId)), call: card => `${shopName(asker, card.shopId)}的${card.name}${card.expiresAt && isOver(card) ? `（${dateText(card.expiresAt)}过期）` : ''}`,
    traits: [
      kind(/储值卡/, '储值卡', 1), kind(/次卡/, '次卡', 2), kind(/期限卡|月卡|年卡|季卡/, '期限卡', 3),
      { said: /(?:快|要|会|将)[^，过]{0,3}(?:过期|到期)的?/, called: '快过期', is: ({ expiresAt }) => Boolean(expiresAt) && expiresAt! < startOf(dayAfter(dayOf(), SOON)) }, { said: /过了?期(?:了)?的?|用不了/, called: '过期了', not: '没过期', is: isOver }, { said: /能用|有效/, called: '能用', not: '不能用了', is: card => !isOver(card) },
    ],
    values: [
      { said: /余额|[剩余还里]/, called: '', unit: '元块钱次杯回', most: '余额最多', least: '余额最少', of: ({ kind, balance, usesLeft }) => kind === 1 ? balance : usesLeft, tell: (_, card) => card ? leftOn(card) : '' },
      { said: /(?:一?共|总共)(?!用|刷|喝|做)/, called: '一共', unit: '次杯回', most: '次数最多', least: '次数最少', of: ({ uses }) => uses },
      { said: /(?:一?共|总共)?[用刷喝做][了过掉][^，]{0,3}[次杯回]/, called: '用了', unit: '次杯回', most: '用得最多', least: '用得最少', of: card => moves(card, 'use').length },
      { said: /到期|过期/, called: '', unit: '', most: '最晚到期', least: '最先到期', isEach: true, of: ({ expiresAt }) => expiresAt ? Date.parse(expiresAt) : Infinity, tell: (_, card) => card?.expiresAt ? `${dateText(card.expiresAt)}到期` : '不会过期' },
    ],
    facts: [
      { said: /(?:哪一?天|什么时候|几号|几时)[^，]*[买办充开]|[办开]的/, of: card => `${dateText(card.createdAt)}办的` },
      { said: /花[^，]*买|[买办][^，]*(?:多少钱|花了)|花了?多少钱?/, of: card => `付了${money(moves(card, 'sale').reduce((all, { paid }) => all + paid, 0))}` },
      { said: /到期|过期|期限|有效|为止|(?:哪一?天|什么时候|几号)(?![^，]*[买办充])|多久/, of: ({ expiresAt }) => !expiresAt ? '没有到期的日子' : expiresAt < new Date().toISOString() ? `${dateText(expiresAt)}已经过期了` : `到${dateText(expiresAt)}` },
      { said: /上[次回][^，]{0,4}[用扣]|最近[^，]{0,4}用/, of: card => { const [last] = moves(card, 'use'); return last ? `最近一次是${dateText(last.at)}用了${card.kind === 1 ? money(-last.amount) : `${-last.uses || 1}次`}` : '还没用过' } },
      { said: /(?:[充存][了过]?(?:多少|几)钱?[，又]?)?送了?(?:多少|几)钱?/, of: card => { const filled = moves(card, 'sale', 'recharge').filter(({ paid }) => paid); const sum = (of: 'paid' | 'amount') => filled.reduce((all, move) => all + move[of], 0); return card.kind === 1 ? `付了${money(sum('paid'))}，送了${money(sum('amount') - sum('paid'))}` : `付了${money(sum('paid'))}` } },
      { said: /[花用]掉[了]?(?:多少|几)/, of: card => card.kind === 1 ? `用掉${money(-moves(card, 'use').reduce((all, { amount }) => all + amount, 0))}` : `用掉${moves(card, 'use').length}次` },
      { said: /卡号/, of: ({ number }) => `卡号${number}` },
    ],
    parts: [byShop(({ shopId }) => shopName(asker, shopId))],
  })
}

/** "推拿卡上个月扣了多少", "我充了多少钱" */
export function cardUses(asker: Own) {
  const { store, member } = asker
  const all = store.all(cardMoves, { memberId: member.id }, { order: '-at' })
  const cardOf = ({ cardId }: CardMove) => store.find(records, cardId)
  return source<CardMove>('cardUses', {
    called: '用卡', unit: '次笔回', said: /卡/, usual: ever, rows: () => all, at: ({ at }) => at, who: ({ shopId }) => shopId, nameOf: ({ shopId }) => shopName(asker, shopId), people: shopsIn(asker, () => all.map(({ shopId }) => shopId)),
    call: move => `${dateText(move.at)}${cardOf(move)?.name ?? '会员卡'}`, facts: [onDay(({ at }) => at)],
    traits: [{ said: /充值?[了过]?|存[了过]?/, called: '充值', kind: 'kind', isName: true, is: move => move.paid > 0 && cardOf(move)?.kind === 1 }, { said: /[办买][了过]?[^，]{0,4}卡/, called: '办卡', kind: 'kind', isName: true, is: ({ kind }) => kind === 'sale' }, { said: /[用扣][了过掉]?/, called: '用卡', kind: 'kind', isName: true, is: ({ kind }) => kind === 'use' }],
    values: [
      { said: /充|存|办|付/, called: '付了', unit: '元块', most: '充得最多', least: '充得最少', of: ({ paid }) => paid },
      { said: /扣|用/, called: '扣了', unit: '元块', most: '扣得最多', least: '扣得最少', of: ({ amount, worth }) => -amount || worth },
    ],
  })
}

/** The shops that they joined. */
export function clubs({ store, member, town }: Own) {
  const own = store.all(shopMembers, { memberId: member.id, leftAt: null }, { order: '-joinedAt' })
  const joined = ({ id }: Shop) => own.find(({ shopId }) => shopId === id)?.joinedAt
  const text = (shop: Shop) => joined(shop) ? `${dateText(joined(shop)!)}加入的` : '还没加入'
  return source<Shop>('clubs', {
    called: '加入的店', unit: '家个', said: /(?:办了?)?会员(?!卡|等级)|入的?会|加入|店(?=[^，]*会员)/, usual: ever, rows: () => own.flatMap(({ shopId }) => store.find(shops, shopId) ?? []), at: shop => joined(shop) ?? new Date().toISOString(), call: ({ name }) => name,
    named: text => shopsNamed(town, text).map(({ shop, called }) => ({ rows: [shop], called, at: text.indexOf(called) })),
    traits: [{ said: /是不是[^，]*会员|是[^，]{0,8}会员(?=[吗么没不])|(?:入|加入)[过了]?会?(?=[吗没])/, called: '你加入了', not: '你还没加入', is: shop => Boolean(joined(shop)) }],
    values: [{ said: /加入|入会/, called: '', unit: '', most: '最早加入', least: '最晚加入', isEach: true, of: shop => -Date.parse(joined(shop) ?? ''), tell: (_, shop) => shop ? text(shop) : '' }],
    facts: [{ said: /哪一?天|什么时候|几号|几时/, of: text }],
  })
}
