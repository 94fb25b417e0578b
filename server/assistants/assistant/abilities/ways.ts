/** Where in the app a resident does something, as the pages show it; what they don't show is said too. */
import { entryApplications } from '../../../onboarding/applications/tables'
import { myOrders } from '../tell/pages'
import { opens } from '../tell/suggestions'
import { asWritten, fixed, says } from './ability'
import type { Ability, Telling } from './telling'

const REVIEW = '要等人来审，多久没有准数。再打开申请页就能看到结果；没通过的，把照片拍清楚、资料填对，点“重新申请”。'

/** How their own application stands, where they sent one. */
const tellApplied: Telling = ({ store, member }) => {
  const sent = member && store.first(entryApplications, { memberId: member.id }, '-id')
  if (!sent) return { text: REVIEW, suggestions: [] }
  const told = { pending: '还在审核，结果会写在申请页上。', approved: '通过了，用申请时的账号登录商户中心就行。', rejected: `没有通过${sent.reason ? `：${sent.reason}` : ''}。改好以后，在申请页点“重新申请”。` }
  return { text: `“${sent.name}”的开店申请${told[sent.standing]}`, suggestions: sent.standing === 'approved' ? [opens('商户登录', '/pages/merchant/login')] : [] }
}

/** As the page for paying says it. */
const AT_SHOP = { text: '这里还不能在App里付款：到店直接付给店家，怎么付当面说好，预约和券照常可用。', suggestions: [myOrders] }

const { paying } = asWritten('paying')

export const ways = {
  ...asWritten(
    // Their account.
    'free', 'safety', 'phone', 'password', 'profile', 'leaving', 'closing', 'clearing',
    // The app on the phone.
    'choosing', 'settings', 'version', 'display', 'region', 'speaking', 'abilities',
    // The community, and the shops.
    'partner', 'posting', 'unposting', 'selling', 'following', 'inviting', 'booking', 'pickup', 'address', 'cart',
    // Money.
    'couponUse', 'leaveClub', 'payPassword', 'invoice', 'chats',
  ),
  joining: says({ ...fixed.written('joining'), 入驻审核多久: tellApplied }),
  paying: { answer: (asker, question) => asker.cantPay ? AT_SHOP : paying.answer(asker, question) } satisfies Ability,
}
