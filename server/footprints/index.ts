/** Where residents go: their phones report the shops at whose counters they stand. */
import { area, post } from '../area'
import { refuse, type Call } from '../call'
import { members } from '../accounts/tables'
import { shops } from '../shops/tables'
import { noteVisit } from './visits'

export const footprintAnswers = area({
  authLocationFromBusiness: post(standAtCounter),
})

/** Who pays at a shop is there. */
function standAtCounter(call: Call) {
  const { store, member } = call
  const { id, latitude, longitude } = store.find(shops, call.number('business_id')) ?? refuse('商家不存在')
  if (latitude !== undefined && longitude !== undefined) store.change(members, member.id, { lastPlace: { latitude, longitude } })
  noteVisit(store, member.id, id)
}
