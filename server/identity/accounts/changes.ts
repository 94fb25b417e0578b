/** What others change of a resident, each under its name: no other folder writes the table. */
import { distanceBetween } from '../../../src/shared/format'
import type { MemberId } from '../../../src/types/numbers'
import type { Call } from '../../core/call'
import type { Store } from '../../core/store'
import { placeIn } from '../../tools/geography/place'
import { type Member, members } from './tables'

/** How they show themselves; what isn't named stays. */
export function presentMember(store: Store, id: MemberId, shown: Partial<Pick<Member, 'nickname' | 'avatar'>>) {
  store.change(members, id, shown)
}

/** Proven by a code that was sent there just now; none where somebody else has proven to own the number. */
export function bindPhone(store: Store, id: MemberId, phone: string | undefined) {
  store.change(members, id, phone ? { phone, phoneAt: new Date().toISOString() } : { phone: null, phoneAt: null })
}

/** On all their phones, and by WeChat: it may be on a lost phone, or a stranger's, where they once typed in a code. Their number leads their own back. */
export function endLogins(store: Store, id: MemberId) {
  store.change(members, id, { passwordChange: { at: Date.now() / 1000 }, openid: null })
  store.change(members, { joinedId: id }, { openid: null })
}

/** Where they were last. */
export function noteWhereabouts(store: Store, id: MemberId, now: Pick<Member, 'lastPlace'>) {
  store.change(members, id, now)
}

/** Where they say they are holds for their next calls, which may say nothing of it. */
export function rememberPlace(call: Call) {
  const { maybeMember: member, store } = call
  const place = placeIn(call)
  if (member && place && distanceBetween(place, member.lastPlace ?? {}) > 0) noteWhereabouts(store, member.id, { lastPlace: place })
}

/** For good. */
export function noteInviter(store: Store, id: MemberId, inviterId: MemberId) {
  store.change(members, id, { inviterId, invitedAt: new Date().toISOString() })
}

/** Both accounts turned out to be one person's: from now on WeChat and old invitations lead to `id`. Logins of the former account end, since whoever lured its owner there may have one. */
export function noteJoined(store: Store, former: MemberId, id: MemberId) {
  store.change(members, { inviterId: former }, { inviterId: id })
  // Nobody has invited themselves.
  store.change(members, { id: [former, id], inviterId: id }, { inviterId: null, invitedAt: null })
  store.change(members, { joinedId: former }, { joinedId: id })
  store.change(members, former, { joinedId: id })
}
