/** A merchant's view of their customers. */
import { area, get, post } from '../../core/area'
import type { MerchantCall } from '../../core/call'
import { showStanding } from './archive'
import { findByCode, listCards, rechargeByHand } from './counter'
import { listCustomers, showCustomer, showOverview } from './dashboard'
import { showHistory } from './history'

declare module '../../core/calls' { interface Areas { customer: typeof customerAnswers } }
export const customerAnswers = area({
  merchantDashboardOverview: get(showOverview),
  merchantDashboardMembers: get(listCustomers),
  merchantDashboardMember: get('/:id', showCustomer),
  merchantMemberDetail: get(showStanding),
  memberHistory: post(showHistory),
  memberSearchCode: post(findByCode),
  cardByMember: get('/:id', (call: MerchantCall) => listCards(call, call.pathId())),
  cardManualRecharge: post(rechargeByHand),
})
