/** Shops send each other customers: who reported one, what the other shop says, and what it adds up to. */
import { area, get, post } from '../../core/area'
import type { Call } from '../../core/call'
import { ownShopFigures } from '../staff/figures'
import { confirmReport, countForShop, listForShop, listPending, rejectReport, showReport } from './answering'
import { rankShops, rankStaff } from './ranking'
import { countOwn, listAllies, listOwn, submitReport } from './reporting'
import { showStaffReports } from './staff-reports'

declare module '../../core/calls' { interface Areas { report: typeof reportAnswers } }
export const reportAnswers = area({
  crossStoreBusinessList: get(listAllies),
  crossStoreSubmit: post(submitReport),
  crossStoreMyList: get(listOwn),
  crossStoreMyStats: get(countOwn),
  crossStoreMyStoreStats: get((call: Call<object, 'staff'>) => ownShopFigures(call.store, call.staff)),

  crossStorePending: get(listPending),
  crossStoreDetail: get('/:id', showReport),
  crossStoreConfirm: post(confirmReport),
  crossStoreReject: post(rejectReport),
  crossStoreMerchantOrders: get(listForShop),
  crossStoreMerchantStats: get(countForShop),
  staffOrderStats: get(showStaffReports),

  crossStoreBusinessRanking: get(rankShops),
  crossStoreStaffRanking: get(rankStaff),
})
