/** The codes by which people bring others, and the links that carry them: any camera opens them, and so does the app's own scanner. */
import type { ShopId } from '../../../src/types/numbers'
import type { Call } from '../../core/call'
import type { Store } from '../../core/store'
import { type Member, members } from '../../identity/accounts/tables'

/** Digits alone after the first letter: scanners take some words in a link for a payment. */
export const inviteCodeOf = (member: Member) => member.guestDevice ? '' : `V${String(member.id).padStart(6, '0')}`

export function memberInvitingWith(store: Store, code: string): Member | undefined {
  const member = store.find(members, Number(/^V(\d{6,})$/.exec(code)?.[1]) || undefined)
  return member && inviteCodeOf(member) === code ? member : undefined
}

/** The home page keeps the invitation until somebody logs in. */
export const inviteLink = (call: Call, code: string) => `${call.origin}/#/pages/chat/chat?invite_code=${code}`

/** As above, and on to the shop, or to its cards when it has some. */
export const shopInviteLink = (call: Call, code: string, shopId: ShopId, hasCards: boolean) =>
  `${call.origin}/#/pages/chat/chat?scene=${encodeURIComponent(`${code},${shopId}`)}${hasCards ? '&page=card-shop' : ''}`

/** Of a member of a shop's staff. */
export const staffLink = (call: Call, staffCode: string) => `${call.origin}/staff/${staffCode}`

export const codePicture = (link: string) => `/media/qr.svg?text=${encodeURIComponent(link)}`
