/** Who brings whom: residents their friends, to the town or to a shop, and a shop's staff its members. */
import type { MemberId } from '../../../src/types/numbers'
import { shops } from '../../catalog/shops/tables'
import { area, get, post } from '../../core/area'
import { type Call, refuse } from '../../core/call'
import { cardsOf } from '../cards'
import { cardBenefit, cardKindNames } from '../cards/record'
import { codePicture, inviteCodeOf, inviteLink, shopInviteLink } from './codes'
import { bindReferrer, countAll, inviterIn, listInvited, showInviter } from './inviting'
import { joinByStaff, openStaffLink, showPromoter } from './staff'

declare module '../../core/calls' { interface Areas { invites: typeof invites } }
export const invites = area({
  inviteInfo: get(showInviter),
  inviteStats: get(countAll),
  inviteSubList: get(listInvited),
  inviteBindReferrer: post(bindReferrer),
  // The page's own settings hold as long as the operator has none.
  invitePoster: get(() => ({})),
  inviteQrcode: get('/:code', call => ({ url: codePicture(inviteLink(call, codeIn(call.context.req.param('code')))) })),

  inviteMerchantPoster: get('/:id', merchantPoster),
  inviteMerchantQrcode: get('/:id', merchantQrCode),

  inviteStaffCheck: get(showPromoter),
  inviteStaffBind: post(joinByStaff),
}, { 'GET /staff/:code': openStaffLink })

const codeIn = (text = '') => /^\w+$/.exec(text)?.[0] ?? refuse('邀请码无效')
const findShop = (call: Call) => call.store.find(shops, call.pathId()) ?? refuse('商家不存在')

function merchantPoster(call: Call<{ member_id?: MemberId | string }>) {
  const member = inviterIn(call, call.member)
  const { id, name, logo, address } = findShop(call)
  return {
    merchant: { name, logo, address },
    member: { nickname: member.nickname, avatar: member.avatar, invite_code: inviteCodeOf(member) },
    cards: cardsOf(call.store, id).map(card => ({ name: card.name, card_type_name: cardKindNames[card.kind], selling_point: cardBenefit(card) })),
  }
}

function merchantQrCode(call: Call<{ invite_code?: string }>) {
  const shop = findShop(call)
  return { url: codePicture(shopInviteLink(call, codeIn(call.text('invite_code')), shop.id, cardsOf(call.store, shop.id).length > 0)) }
}
