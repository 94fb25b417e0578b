/** Partners win shops for the town, and their employees do it with them. */
import { area, get, post, put } from '../../core/area'
import type { Call } from '../../core/call'
import { applyAsPartner, listApplications } from './applying'
import { changePassword } from './password'
import { employeeProfile, partnerProfile, thisMonth } from './profiles'
import { type ScoutCall, scoutOf } from './reach'
import { changeWon, listAlliance, listOwn, listWon, showEntry, showWon } from './shops'

declare module '../../core/calls' { interface Areas { partner: typeof partnerAnswers } }
export const partnerAnswers = area({
  partnerApplySubmit: post(applyAsPartner),
  partnerApplyMyList: get(listApplications),

  partnerApiDashboard: get(showDashboard),
  // The fixed paths come before those with an id.
  partnerApiBusinessList: get(listWon),
  partnerApiApplyDetail: get('/:id', showEntry),
  partnerApiBusinessDetail: [get('/:id', showWon), put('/:id', changeWon)],

  employeeProfile: get((call: Call<object, 'employee'>) => employeeProfile(call.store, call.employee)),
  employeeChangePassword: post(changePassword),
  employeeMyBusinesses: get(listOwn),
  employeeCrossStoreBusinesses: get(listAlliance),
})

function showDashboard(call: ScoutCall) {
  const { store, partner } = call
  scoutOf(call)
  return { ...partnerProfile(store, partner), ...thisMonth(store, partner) }
}
