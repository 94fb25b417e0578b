/** Red packets, posts and tags: what else the shop puts out, and whom it marked. */
import { balanceOf } from '../../../billing/money/ledger'
import { dayOf } from '../../../core/town-time'
import { usualSpending } from '../../../loyalty/customers/standing'
import { type TagDef, tagDefs } from '../../../loyalty/member-tags/tables'
import { carries, countCarriers } from '../../../loyalty/member-tags/tags'
import { shopMembers } from '../../../loyalty/members/tables'
import { type Post, posts as records } from '../../../messaging/community/tables'
import { isClaimable } from '../../../promotion/coupons/record'
import { type Coupon, coupons } from '../../../promotion/coupons/tables'
import { campaigns, type PacketSettings } from '../../../promotion/redpackets/tables'
import { aiIsPaused, largestByAi, LEAST_FOR_AI, redpacketWallet, settingsOf } from '../../../promotion/redpackets/wallet'
import { NUMBER, numberOf } from '../../../tools/hearing/numbers'
import { noteIn, noteWords } from '../../assistant/community/notes'
import { dayText } from '../../records/aims'
import { money } from '../../records/measure'
import { namedIn } from '../../records/named'
import { listed } from '../../records/phrases'
import { source } from '../../records/source'
import { nameOf } from '../people-and-goods'
import type { Whose } from './whose'

/**
 * The `kind` under which red packets are kept in the coupons table.
 */
const RED_PACKET = 5

/**
 * Meant for packets that `isOpen` has turned down. Expiry is tested first, so a packet both
 * expired and used up is said to have ended. Days are compared, not moments: one valid until some
 * time today hasn't ended by this test. What is neither expired nor used up was stopped.
 */
function whyClosed({ validUntil, claimed, total }: Coupon): string {
  if (validUntil && dayOf(validUntil) < dayOf()) return `${dayText(dayOf(validUntil))}结束了`
  return claimed >= total ? '领完了' : '停了'
}

export function packets({ store, shop: { id: shopId } }: Whose) {
  // Closed packets are included, newest first, so that a question can still name one and `off` can
  // tell why it ended.
  const all = () => store.all(coupons, { shopId, kind: RED_PACKET }, { order: '-id' })
  const campaign = ({ id }: Coupon) => store.first(campaigns, { couponId: id })
  // Open takes three things: a campaign row for the coupon, no `closedAt` on it, and a coupon that
  // can still be claimed. A coupon without a campaign therefore counts as stopped, even if it
  // would be claimable.
  const isOpen = (packet: Coupon) => { const own = campaign(packet); return own !== undefined && !own.closedAt && isClaimable(store, packet) }
  return source<Coupon>('packets', {
    called: '红包', unit: '个种张', said: /红包/, rows: all, call: ({ title }) => title, named: text => namedIn(text, all(), ({ title }) => title),
    traits: [{ said: /在发|正在|还在|还能领|停[了掉着]/, called: '正在发', not: '停了', is: isOpen }],
    values: [
      { said: /领|抢|发(?:出|了)/, called: '领走', unit: '个位人张', most: '领得最多', least: '领得最少', isTotal: true, of: ({ claimed }) => claimed },
      { said: /剩|没(?:有)?人?领|还有/, called: '还剩', unit: '个张', most: '剩得最多', least: '剩得最少', of: packet => isOpen(packet) ? packet.total - packet.claimed : 0 },
      { said: /花|发出去|给出|送出|成本/, called: '发出去', unit: '元块', most: '花得最多', least: '花得最少', isTotal: true, of: ({ claimed, value }) => claimed * value },
      {
        said: /没(?:有)?人?领|剩|还有/,
        called: '没领的还有', unit: '元块', most: '剩得最多', least: '剩得最少',
        // Money not yet handed out. With 100 packets of value 200 and 30 claimed, it is 70 × 200 =
        // 14000. A closed packet gives 0, because what is left of it can't be claimed any more.
        of: packet => isOpen(packet) ? (packet.total - packet.claimed) * packet.value : 0,
      },
      { said: /每个|一个|多大/, called: '每个', unit: '元块', most: '最大', least: '最小', isEach: true, of: ({ value }) => value },
    ],
    facts: [{
      said: /[到过]期|结束|截止|发完|什么时候|哪天|几时|几号|多久|几天|多远|公里|范围|附近|用(?:了|掉|出去?)+(?:的?(?:有)?(?:多少|几个?))?/,
      // The radius is kept in metres, so 3000 reads as 3公里. A packet without a campaign falls back
      // to 0, and one without an end date is said to run until it is used up.
      of: packet => `${packet.validUntil ? `${dayText(dayOf(packet.validUntil))}结束，领完就提前停` : '领完为止'}，${(campaign(packet)?.radius ?? 0) / 1000}公里内的人能领，领了就进客人的零钱，花没花不分开记`,
    }],
    // `undefined` means there is nothing to explain. Only a closed packet gets a reason, followed
    // by where to send out a new one.
    off: packet => isOpen(packet) ? undefined : `${whyClosed(packet)}。要再发，在商户中心点“红包管理”→“发红包”`,
  })
}

/** What the AI may hand out by itself. */
export function aiPackets({ store, shop: { id: shopId } }: Whose) {
  return source<PacketSettings>('aiPackets', {
    called: 'AI自动发红包', unit: '', isThing: true,
    said: /(?:AI|自动|自己)[^，]{0,6}(?:发|红包)[^，]{0,3}(?:红包)?|红包[^，]{0,4}(?:自动|AI)/i,
    // A single row, the shop's settings, for the table describes one thing and not a list.
    rows: () => [settingsOf(store, shopId)],
    call: () => 'AI自动发红包',
    whole: settings => `${settings.aiOn ? '开着' : '关着'}，一天最多${settings.aiDaily}个，每个最多${money(largestByAi(settings))}，${settings.aiRadius / 1000}公里内的人能领`,
    // Three cases: switched on and running gives `undefined`, switched on but paused blames the
    // low balance, and switched off tells where to turn it on. `aiOn` is tested first, so a shop
    // that has it off isn't told to top up.
    off: settings => settings.aiOn ? aiIsPaused(store, settings) ? `停着，因为红包余额不到${money(LEAST_FOR_AI)}。先在“红包管理”里充值` : undefined : '关着。在商户中心点“红包管理”，打开“自动发红包”',
    note: '要改，在商户中心点“红包管理”。',
  })
}

/** "够再发一百个两块的吗" */
const MORE = new RegExp(`够[^，]{0,4}发(${NUMBER})个(${NUMBER})[元块]`)

/** The money that is put aside for them. */
export function wallet({ store, shop: { id: shopId } }: Whose, question: string) {
  // If the question doesn't match `MORE`, both numbers default to 零, which leaves `needed` at zero
  // and the answer to that fact empty.
  const [, many = '零', each = '零'] = MORE.exec(question) ?? []
  // Yuan times 100, to compare with the balance in its own unit. For 够再发一百个两块的吗 this is 100 × 2 ×
  // 100 = 20000; with a balance of 15000 the answer is that 5000 is missing, worded by `money`.
  const needed = numberOf(many) * numberOf(each) * 100
  // The row is the bare balance, a number and not a record, read from the ledger whenever `rows`
  // is called.
  return source<number>('wallet', {
    called: '红包钱包', unit: '个', isThing: true, said: /红包[^，]{0,3}(?:钱包|账[户上]|余额|里)|红包/, rows: () => [balanceOf(store, redpacketWallet(shopId))], call: () => '红包钱包',
    values: [{ said: /(?<=红包.*)(?:钱包|账[户上]|余额|[提取](?:现|出来?)?|[还剩])/, called: '里还有', unit: '元块', most: '最多', least: '最少', of: balance => balance }],
    facts: [{ said: MORE, of: balance => !needed ? '' : balance >= needed ? `够，要${money(needed)}` : `不够，还差${money(needed - balance)}` }],
  })
}

export function tags({ store, shop: { id: shopId } }: Whose) {
  const all = () => store.all(tagDefs, { shopId })
  // A function, so that the shop's usual spending is worked out only when a tag's carriers are
  // wanted. Each call works it out again: the count does so once per tag, the list of names once
  // for the whole query.
  const usual = () => usualSpending(store, shopId)
  return source<TagDef>('tags', {
    called: '标签', unit: '个种', said: /标签/, never: /标签的(?:会员|客|人)/, rows: all, call: ({ name }) => name, named: text => namedIn(text, all(), ({ name }) => name),
    values: [{ said: /人|位|会员|打/, called: '有', unit: '位个人', most: '人最多', least: '人最少', of: tag => countCarriers(store, shopId, [tag], usual()) }],
    // Members who have left are excluded and the biggest spenders come first. If nobody carries
    // the tag the joined text is empty, and 0人 is said instead.
    whole: tag => `打给了${listed(store.all(shopMembers, [{ shopId, leftAt: null }, carries(tag, usual())], { order: '-spent' }).map(one => nameOf(store, one)), 20) || '0人'}`,
  })
}

/**
 * Status 1 is visible and needs no reason, 2 is waiting for approval, and any other status is
 * worded as refused. The reason is added only if one was stored.
 */
function whyUnseen({ status, rejectReason }: Post): string | undefined {
  if (status === 1) return undefined
  if (status === 2) return '还在审核，别人看不到'
  return `没有通过审核${rejectReason ? `，原因是“${rejectReason}”` : ''}。在“AI自媒体”的“我的帖子”里删掉重写`
}

export function posts({ store, shop: { id: shopId } }: Whose) {
  // Lists and counts are drawn from these visible posts. `written` is wider and serves only to
  // find a post by its title, so that an unapproved one can be recognised and `whyUnseen` can
  // explain it.
  const all = () => store.all(records, { shopId, status: 1 }, { order: '-createdAt' })
  /** Those that nobody else sees, too. */
  const written = () => store.all(records, { shopId, status: [1, 2, 3] }, { order: '-createdAt' })
  return source<Post>('posts', {
    called: '帖子', unit: '个条篇',
    said: /帖子?|发的|社区/,
    rows: all,
    call: ({ title }) => `“${title}”`,
    // A question about a 套餐 that mentions no post, 动态 or 社区 gets no match here, so that a package
    // isn't mistaken for a post with a similar title.
    named: text => /套餐/.test(text) && !/帖|动态|社区/.test(text) ? [] : namedIn(text, written(), ({ title }) => title),
    traits: [{ said: /审核[^，]{0,2}(?:通?过|好)?|通过/, called: '通过了审核', not: '还没通过审核', is: ({ status }) => status === 1 }],
    off: whyUnseen,
    values: [
      { said: /[看浏][了览过]?/, called: '看过的有', unit: '人位个次', most: '看的人最多', least: '看的人最少', of: ({ viewCount }) => viewCount },
      { said: /赞|喜欢/, called: '点赞', unit: '个人', most: '赞最多', least: '赞最少', of: ({ likeCount }) => likeCount },
    ],
    facts: [{
      said: /工资|多少钱|价|几点|地址|电话|写的?|限|能用|哪天/,
      of: post => noteWords(noteIn(store, post)),
    }],
  })
}
