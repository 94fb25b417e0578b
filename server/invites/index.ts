/** Residents who bring others to a shop: their codes, and the posters that carry them. */
import { area, flat, get, post } from '../area'
import { refuse, type Call } from '../call'
import { cardBenefit, cardKindNames, cardsOf } from '../cards'
import { members, type Member } from '../accounts/tables'
import { shops } from '../shops/tables'
import type { Store } from '../store'

export const invites = area({
  inviteBindReferrer: post(bindReferrer),
  inviteMerchantPoster: get('/:id', merchantPoster),
  inviteMerchantQrcode: get('/:id', merchantQrCode),
})

/** Digits alone after the first letter: scanners take some words in a link for a payment. */
export const inviteCodeOf = (member: Member) => member.guestDevice ? '' : `V${String(member.id).padStart(6, '0')}`

export function memberInvitingWith(store: Store, code: string): Member | undefined {
  const member = store.find(members, Number(/^V(\d{6,})$/.exec(code)?.[1]) || undefined)
  return member && inviteCodeOf(member) === code ? member : undefined
}

const findShop = (call: Call) => call.store.find(shops, call.pathId()) ?? refuse('商家不存在')

/** Whoever names a member must be him. */
function checkMember(call: Call, member: Member) {
  const named = call.number('member_id')
  if (named && named !== member.id) refuse('无权代他人操作', 403)
}

function merchantPoster(call: Call) {
  const { member } = call
  checkMember(call, member)
  const { id, name, logo, address } = findShop(call)
  return {
    merchant: { name, logo, address },
    member: { nickname: member.nickname, avatar: member.avatar, invite_code: inviteCodeOf(member) },
    cards: cardsOf(call.store, id).map(card => ({ name: card.name, card_type_name: cardKindNames[card.kind], selling_point: cardBenefit(card) })),
  }
}

/** Leads any camera to where the invitation is remembered until a login, and the app's own scanner to the shop, or to its cards when it has some. */
function merchantQrCode(call: Call) {
  const shop = findShop(call)
  const code = /^\w+$/.exec(call.text('invite_code'))?.[0] ?? refuse('邀请码无效')
  const target = cardsOf(call.store, shop.id).length ? '&page=card-shop' : ''
  const { origin } = new URL(call.context.req.url)
  const link = `${origin}/#/pages/chat/chat?scene=${encodeURIComponent(`${code},${shop.id}`)}${target}`
  return { url: `/media/qr.svg?text=${encodeURIComponent(link)}` }
}

/** A member has one inviter, for good. */
function bindReferrer(call: Call) {
  const member = call.resident
  checkMember(call, member)
  if (member.inviterId) return flat({ status: 2, code: 2, msg: '您已有推荐人', message: '您已有推荐人' })
  const code = call.text('invite_code') || refuse('缺少邀请码')
  const inviter = memberInvitingWith(call.store, code) ?? refuse('邀请码无效')
  if (inviter.id === member.id) refuse('不能绑定自己的邀请码')
  call.store.change(members, member.id, { inviterId: inviter.id })
}
