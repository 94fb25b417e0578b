/** What a resident has in the town, at one look, and the pages behind it. */
import { fenToYuan } from '../../../src/shared/format'
import type { MemberId } from '../../../src/types/numbers'
import { inYuan } from '../../billing/money/amounts'
import { balanceOf, walletOf } from '../../billing/money/ledger'
import { moves } from '../../billing/money/tables'
import { area, get, put } from '../../core/area'
import type { Call } from '../../core/call'
import { countHeld } from '../../promotion/coupons'
import { countOrders } from '../../sales/orders/own-orders'
import { cards } from '../cards/tables'
import { showArchive } from '../customers/archive'
import { briefingFor } from './briefing'
import { growthOf, pointsOf } from './growth'
import { countInteractions, listFollows, listLikes, listShares } from './interactions'
import { changeProfile, showProfile, summarizeCommunity } from './profile'

declare module '../../core/calls' { interface Areas { personal: typeof personalAnswers } }
export const personalAnswers = area({
  memberSummary: get(summarize),
  memberProfileData: get((call: Call<{ member_id?: MemberId | string }>) => call.number('member_id') ? showArchive(call) : showProfile(call)),
  memberProfile: put(changeProfile),
  memberGrowth: get(call => growthOf(call.store, call.member.id)),
  memberAiIntelligence: get(briefingFor),
  memberCommunitySummary: get(summarizeCommunity),
  memberInteractionStats: get(countInteractions),
  memberFollows: get(listFollows),
  memberLikes: get(listLikes),
  memberShares: get(listShares),
})

function summarize({ store, member }: Call) {
  const { id, nickname, avatar, phone = '' } = member
  const flow = store.all(moves, { purse: 'member', ownerId: id })
  const sum = (fits: (amount: number) => boolean) => inYuan(Math.abs(flow.filter(({ amount }) => fits(amount)).reduce((all, { amount }) => all + amount, 0)))
  return {
    member: { id, nickname, avatar, tel: phone, phone, money: fenToYuan(balanceOf(store, walletOf('member', id))), score: pointsOf(store, id) },
    couponCount: countHeld(store, id),
    cardCount: store.count(cards, { memberId: id }),
    order_stats: countOrders(store, id),
    cash_stats: { total_received: sum(amount => amount > 0), total_used: sum(amount => amount < 0) },
  }
}
