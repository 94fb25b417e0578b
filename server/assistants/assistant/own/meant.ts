/** What of their own a question names, whatever else it sounds like: "剪发券拿去烫头发行不行" looks for no hairdresser. */
import { cards } from '../../../loyalty/cards/tables'
import { orders } from '../../../sales/orders/tables'
import type { Question } from '../abilities/ability'
import type { Asker } from '../asker'
import { likenessTo, pairsOf } from '../community/find-notes'
import { type Asked, askedOf } from './asked'
import { couponNamed } from './coupon-named'
import type { Own } from './shops'

/** What holds for every coupon has its fixed answer. */
const ANY_COUPON = /叠|一起用|[几两多]张|送给?|转[给让]|退|换成|换钱|忘|付完|怎么[领抢]|哪里领|有没有[^ ]{0,6}券|有什么|[爱人妈爸友姐妹哥弟事][^ ]{0,3}(?:拿去)?用/
/**
 * Tested only in the last entry of the list, where the words must also hold 卡 and `hasCard` must
 * agree; alone it would catch any talk of what is left or expires.
 */
const OF_CARD = /卡里|卡上|[那这]张|我的?[^ ]{0,6}卡|[剩余]|还能|还有几|几[次杯]|过期|到期/
/**
 * Alternatives of one pattern, joined by `|`. Clauses in the words are parted by spaces, so `[^
 * ]*` keeps a match within one clause, and `(?= |$)` demands that the clause ends there.
 */
const PAID = new RegExp([
  '(?:哪[几一]?|那|上)[次回笔][^ ]{0,8}[付花刷抵减买]', '[花付刷]了?(?:多少|几[块元次笔])[^ ]*(?= |$)', '买过什么', '我[^ ]*(?:去|吃|喝|买|做|剪|洗)过[^ ]*[没吗]', '占(?:了)?(?:几成|多少)', '(?:花|付|买|喝|吃|做|去)[了过].{0,6}(?:几|多少)[次回钱]',
  '[花付][了的](?:那|这)?[^ ]{0,8}(?:[块元]|钱).*(?:为什么|怎么)', '(?:为什么|怎么)(?:只|才|就)?[付扣]了', '花钱了?[没吗]|(?:多|少)花了|[花付]过钱|[买做]了什么|花[的得]的?(?:钱|[^ ]{0,4}多)', '(?:上|最近一|最后一)[次回][^ ]{1,12}(?:哪一?天|几号|什么时候|几时|多少|多久)',
].join('|'))
/**
 * A veto on `PAID`: "我下次要花多少" holds 花多少 like a question about the past, but 下次 shows that nothing
 * has been paid yet.
 */
const WISHES = /下[次回]|想|要[花付]|得[花付]|需要|打算|准备|怎么办|退|[还能]能?[喝剩]|还剩/
/**
 * Too loose to decide alone: [那这]个 fits nearly anything. The orders entry therefore also wants a
 * waiting order whose line names resemble the question.
 */
const BOOKED = /我的预约|[约订]过几|[那这]个|[约订]的|预[约订]|来的时候/

/**
 * Resolves the shop among those where the member has a card. Cards of every status count, so one
 * that has expired or is used up can still be asked about.
 */
function hasCard({ store, member }: Own, { said: { about }, shop }: Asked): boolean {
  const held = store.all(cards, { memberId: member.id }).map(({ shopId }) => shopId)
  const meant = shop(held, about)
  // A shop may be resolved without being one of those held, so it is looked up again in the list;
  // no shop resolved gives false.
  return meant !== undefined && held.includes(meant.shop.id)
}

interface Mine { name: 'chats' | 'phone' | 'reviewing' | 'following' | 'region' | 'posting' | 'balance' | 'unposting' | 'coupons' | 'cards' | 'spending' | 'orders'; isMeant: (asker: Own, asked: Asked, words: string) => boolean }

/**
 * Order decides, since `ownMeant` takes the first entry that fits. Narrow patterns stand before
 * broad ones, and the plain 卡 test comes last. "上次用券付了多少" ends as spending, because that entry is
 * tried before coupons. One name may stand in several entries, as cards does, each with its own
 * place in the order.
 */
const mine: Mine[] = [
  { name: 'chats', isMeant: (_, __, words) => /(?:店|商家|给我|老板)[^ ]*发[^ ]*通知|发了?(?:什么|啥|哪些)通知/.test(words) },
  { name: 'phone', isMeant: (_, __, words) => /我的?(?:电话|手机号?|号码)(?:号码)?是(?:多少|什么|哪)|我(?:有没有|是不是)?绑[了过定]?(?:手机|电话|号码)号?了?(?:没有?|吗)?$/.test(words) },
  { name: 'cards', isMeant: (_, __, words) => /我[^ ]*(?:什么时候|哪一?天|几号|几时)[^ ]*(?:加入|入会|成为?[^ ]*会员)/.test(words) },
  { name: 'reviewing', isMeant: (_, __, words) => /我[^ ]*(?:打了几分|写过[^ ]*评价|给了几[分星])/.test(words) },
  { name: 'following', isMeant: (_, __, words) => /我(?:关注|收藏|点赞)[^ ]*店/.test(words) },
  // How something is done in the app, though it names what shops have.
  { name: 'region', isMeant: (_, __, words) => /(?:怎么|哪里)(?:看|找|换|切换?|选)[^ ]{0,6}(?:那边|外地|别的?城市|别处|其他城市)/.test(words) },
  { name: 'posting', isMeant: (_, __, words) => /(?<!我|了)发(?:个|条)?(?:招聘|求职|二手|帖子?|动态|便民服务)[^ ]*(?:[吗不没]|要不要|能不能|多少|几条|怎么)/.test(words) && !/我发|绑/.test(words) },
  { name: 'balance', isMeant: (_, __, words) => words.includes('红包') && /领不[了到]|不能领|太远/.test(words) || /(?:零钱|余额)[^ ]*[花用][^ ]*哪/.test(words) },
  { name: 'unposting', isMeant: (_, __, words) => /我?[^ ]*帖[^ ]*/.test(words) && /过审|没通过|没过审|通过了没|别人[^ ]*看不/.test(words) || /我[发卖][^ ]*(?:多少钱|哪一?天|几号|点赞|几个赞)|给我的[^ ]*点赞/.test(words) },
  { name: 'orders', isMeant: ({ store, member }, { said: { about } }, words) => {
    const waiting = store.all(orders, { memberId: member.id, state: 'booked' }).map(({ lines }) => lines.map(({ name }) => name).join())
    // Words for a past booking are enough by themselves, as in "取消过几次". Otherwise the question
    // must not point back to an earlier time (上次, 那回) and must share something with what still
    // waits.
    return /(?:约|订|取消)过|我有没有约|我约了/.test(words) || BOOKED.test(words) && !/[那上][次回笔]/.test(words) && waiting.some(names => likenessTo(pairsOf(about), names) > 0)
  } },
  { name: 'cards', isMeant: (asker, asked, words) => /卡[^ ]{0,6}(?:买的|办的|充了|充过|扣的?|换成)|[\u4e00-\u9fa5]卡[^ ]*(?:别的店|别家)/.test(words) && hasCard(asker, asked) },
  { name: 'spending', isMeant: (_, { said: { days } }, words) => PAID.test(words) && !WISHES.test(words) && (/我|昨|前|上/.test(words) || days.length > 0) },
  { name: 'coupons', isMeant: (asker, asked, words) => /券/.test(words) && !ANY_COUPON.test(words) && (couponNamed(asker, asked) !== undefined || asked.said.days.length > 0 && /能[^ ]{0,2}用/.test(words)) },
  { name: 'cards', isMeant: (asker, asked, words) => /卡/.test(words) && OF_CARD.test(words) && hasCard(asker, asked) },
]

/** What sounds like one of these may be asked of their own records; who wants anything else has been understood. */
const OPEN = new Set(['paying', 'couponUse', 'orders', 'cards', 'coupons', 'spending', 'balance', 'address', 'shops', 'offers', 'booking', 'posting', 'phone', 'points', 'unposting', 'following'])

/** `heard` is what it sounds like by itself. */
export function ownMeant(asker: Asker, question: Question, heard?: string): Mine['name'] | undefined {
  // Guests and askers without a member have no records to ask about. A `heard` outside `OPEN` ends
  // it too, unless the words speak of posts or of joining; without `heard` each question goes
  // through the list.
  if (!asker.member || asker.member.guestDevice || heard && !OPEN.has(heard) && !/帖|发(?:招聘|求职|二手)|我[^ ]*加入/.test(question.words)) return undefined
  const own = asker as Own
  // `askedOf` runs anew for each entry that is reached, and no entry that fits gives undefined.
  return mine.find(({ isMeant }) => isMeant(own, askedOf(own, question), question.words))?.name
}
