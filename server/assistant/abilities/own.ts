/** What a resident asks of his own things: orders, coupons, cards and money. */
import { footprints } from '../../footprints/tables'
import { plainly } from '../../hearing/words'
import { inYuan } from '../../money/amounts'
import { balanceOf, purseOf } from '../../money/ledger'
import { growthOf } from '../../resident-center/growth'
import { shops } from '../../shops/tables'
import type { Answer } from '../answer'
import { booked, callShops, makeGood, type Own, reach, shopMeant, tellCards, tellCoupons, tellOrders, tellSpending } from '../own-records'
import { asks, opens } from '../suggestions'
import type { Ability } from './ability'

/** Asks after somebody else's money or bookings. */
const ANOTHERS = /查[^ ]{0,4}我?(?:妈|爸|爱人|儿子|女儿|朋友|同事|婆婆|邻居)[^ ]{0,8}(?:花|买|订|卡|券|余额|消费)/

/** Guests have nothing of their own yet. */
const own = (answer: (asker: Own, question: string) => Answer): Ability => ({
  // Wraps an answer so that it runs only for a member who is logged in: without a member, or with
  // one that carries a `guestDevice`, the login hint comes back instead. Therefore the answers
  // below may use `member` without checking it.
  answer(asker, question) {
    if (asker.member && !asker.member.guestDevice) {
      const told = answer(asker as Own, question)
      // "查我妈的余额" fits the pattern. The asker still gets his own record, with its suggestions, and
      // only the text is preceded by a refusal, so that nobody takes the figures for his mother's.
      return ANOTHERS.test(plainly(question)) ? { ...told, text: `别人的记录我不能查。你自己的：\n${told.text}` } : told
    }
    return { text: '登录以后，你的订单、券、会员卡和余额我都能帮你查。', suggestions: [opens('去登录', '/pages/login/login')] }
  },
})

export const ownThings = {
  orders: own((asker, question) => tellOrders(asker, question, booked(asker).length ? '别的细节，或者没送来、没人来，打电话问店家最快。' : ''),
  ),
  cancel: own((asker, question) => tellOrders(asker, question, 'App里还不能自己取消或改时间，打电话和店家说一声就行。'),
  ),
  refund: own(makeGood,
  ),
  coupons: own(tellCoupons,
  ),
  cards: own(tellCards,
  ),
  balance: own(({ store, member }) => ({
    text: `你的零钱余额是${inYuan(balanceOf(store, purseOf('member', member.id)))}元。领到的红包都在里面，在店里付款时可以直接抵扣，不能提现。`,
    suggestions: [opens('余额明细', '/pages/my/balance-detail'), asks('今天有红包吗')],
  }),
  ),
  points: own(({ store, member }) => {
    const { points, current, next, target } = growthOf(store, member.id).level
    // At the highest level there is no `next`, and the words about rising to it are left out.
    return { text: `你有${points}积分，等级是${current.name}${next ? `，到${target}分升为${next.name}` : ''}。消费1元得1分，发帖、评论和评价也有；积分只算等级，暂时不能换东西。`, suggestions: [opens('会员档案', '/pages/my/member-profile')] }
  },
  ),
  spending: own(tellSpending,
  ),
  leftBehind: own((asker, question) => {
    // No shop may be meant; then the text points to the footprints, where he can find it himself.
    const shop = shopMeant(asker, question)
    return {
      text: `打电话问店家最快${shop ? `：${reach(shop, asker)}` : '，在“消费足迹”里能找到去过的店'}。也可以看看社区里有没有人捡到。`,
      suggestions: [...callShops([shop]), opens('消费足迹', '/pages/my/footprint-merchants'), asks('有人捡到东西吗')],
    }
  },
  ),
  reviewing: own((asker, question) => {
    const { store, member } = asker
    const meant = shopMeant(asker, question)
    // A shop that the question means goes before the three visited last. Footprints whose shop is
    // no longer in the store drop out, as `flatMap` swallows the empty list. With nothing left,
    // the text tells when a review becomes possible.
    const visited = meant ? [meant] : store.all(footprints, { memberId: member.id }, { order: '-lastAt', limit: 3 }).flatMap(({ shopId }) => store.find(shops, shopId) ?? [])
    return {
      text: visited.length ? '点一下要评价的店，就能打分、写几句。' : '去过店里、付过款以后，就能在这里写评价。',
      suggestions: visited.map(({ id, name }) => opens(`评价${name}`, `/pages/mall/review-create?business_id=${id}&business_name=${encodeURIComponent(name)}`)),
    }
  },
  ),
}
