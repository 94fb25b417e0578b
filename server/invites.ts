/** Residents who bring others to a shop: their codes, and the posters that carry them. */
import { area } from './area'
import { refuse, type Call } from './call'
import { cardBenefit, cardKindNames, cardsOf } from './cards'
import type { Member } from './town'

export const invites = area({}, {
  'GET /api/invite/merchant-poster/:id': merchantPoster,
  'GET /api/invite/merchant-qrcode/:id': merchantQrCode,
})

/** Digits alone after the first letter: scanners take some words in a link for a payment. */
export const inviteCodeOf = (member: Member) => member.guestDevice ? '' : `V${String(member.id).padStart(6, '0')}`

const findShop = (call: Call) => call.store.find('shops', call.pathId()) ?? refuse('商家不存在')

function merchantPoster(call: Call) {
  const { member } = call
  const named = call.number('member_id')
  if (named && named !== member.id) refuse('无权生成他人的海报', 403)
  const { id, name, logo, address } = findShop(call)
  return {
    merchant: { name, logo, address },
    member: { nickname: member.nickname, avatar: member.avatar, invite_code: inviteCodeOf(member) },
    cards: cardsOf(call.store, id).map(card => ({ name: card.name, card_type_name: cardKindNames[card.kind], selling_point: cardBenefit(card) })),
  }
}

/** Leads a camera to the shop's page, and the app's own scanner to the shop's cards when it has some. */
function merchantQrCode(call: Call) {
  const shop = findShop(call)
  const code = /^\w+$/.exec(call.text('invite_code'))?.[0] ?? refuse('邀请码无效')
  const target = cardsOf(call.store, shop.id).length ? '&page=card-shop' : ''
  const { origin } = new URL(call.context.req.url)
  const link = `${origin}/#/pages/mall/business-detail?id=${shop.id}&business_id=${shop.id}&invite_code=${code}${target}`
  return { url: `/media/qr.svg?text=${encodeURIComponent(link)}` }
}
