/** The operator helps whoever can't log in; what the account has seen tells whether it is theirs. */
import { type SQL, sql } from 'drizzle-orm'
import { yuanWords } from '../../billing/money/amounts'
import { balanceOf, walletOf } from '../../billing/money/ledger'
import { shops } from '../../catalog/shops/tables'
import { refuse } from '../../core/call'
import { type Commands, memberNamed, mustConfirm } from '../../core/commands'
import type { Store } from '../../core/store'
import { dayOf } from '../../core/town-time'
import { renewPhone } from '../../loyalty/members/membership'
import { heldCoupon, isUsable } from '../../promotion/coupons/record'
import { claims } from '../../promotion/coupons/tables'
import { visits } from '../../sales/purchases/tables'
import { bindPhone, endLogins, noteJoined } from '../accounts/changes'
import { loginsUnder } from '../accounts/logins'
import { type Member, members } from '../accounts/tables'
import { codeTo, isOver, isPhone, useCode } from './codes'
import { smsCodes } from './tables'

const bought: SQL = sql`${visits.purchases} > 0`

/** What its owner knows, and a former owner of the number doesn't. */
function described(store: Store, { id, nickname, createdAt }: Member): string {
  const last = store.first(visits, [{ memberId: id }, bought], ['-day', '-id'])
  return `${nickname} (${id}), since ${dayOf(createdAt)}, ${last ? `who bought last at ${store.find(shops, last.shopId)?.name} on ${last.day}` : 'who has bought nothing yet'}`
}

/** Of what both had claimed, one person keeps as much as one may claim. */
function leftBehind(store: Store, { id, nickname }: Member): string {
  const money = balanceOf(store, walletOf('member', id))
  const coupons = store.all(claims, { memberId: id, usedAt: null }).filter(isUsable).map(claim => `"${heldCoupon(store, claim)?.title}"`)
  const left = [...money ? [`¥${yuanWords(money)} of pocket money`] : [], ...coupons]
  return left.length ? ` What both had claimed stays behind with ${nickname} (${id}): ${left.join(', ')}.` : ''
}

export default {
  sms: {
    usage: 'PHONE',
    does: 'shows the code that was sent to this number last, and whose account it opens',
    run(backend, phone = '') {
      const { store } = backend
      const sent = store.first(smsCodes, { phone }, '-id') ?? refuse(`No code waits for "${phone}": it was used, or nobody has asked for one.`)
      if (isOver(backend, sent)) refuse(`The last code for ${phone} is too old by now. Have them ask for a new one in the app, then do this again.`)
      const holder = store.first(members, { phone })
      const opens = holder ? `the account of ${described(store, holder)}. Tell it only to whoever knows that: the number may have had another owner` : 'a new account'
      return `The code for ${phone} is ${sent.code}. It opens ${opens}.`
    },
  },
  'new-phone': {
    usage: 'MEMBER PHONE [CODE]',
    does: 'a person gets another number, in their account and in their logins as merchant, partner or employee: first a code goes there, then that code proves it. All former logins end. With the number that they have already it only ends those, for who lost their phone',
    run(backend, whose = '', phone = '', code) {
      const { store } = backend
      if (!isPhone(phone)) refuse(`"${phone}" is no mobile number.`)
      // Who only works here has no account of a resident.
      const worksOnly = isPhone(whose) && !store.has(members, { phone: whose }) && loginsUnder(store, whose, phone).length > 0
      const member = worksOnly ? undefined : memberNamed(backend, whose)
      if (member?.guestDevice) refuse(`${member.nickname} (${member.id}) is a guest, without an account.`)
      const former = member ? member.phone ?? '' : whose
      const logins = loginsUnder(store, former, phone, member?.id)
      const works = logins.map(({ called }) => called).join('; ')
      const opens = [member && `the account of ${described(store, member)}`, works && `the login of ${works}`].filter(Boolean).join('; and ')
      const inWechat = member && backend.settings.wechat ? ' In WeChat the app asks them once for that number.' : ''
      if (former === phone) {
        mustConfirm(`${phone} is their number already, and this would only end all logins, as on a lost phone. It is ${opens}: go on only if the caller knows all that.`)
        for (const { renew } of logins) renew(phone)
        if (member) endLogins(store, member.id)
        return `All former logins have ended. They log in anew by ${phone}.${inWechat}`
      }
      if (!code) {
        const { code: made } = codeTo(backend, phone)
        const next = `\`new-phone ${member?.id ?? whose} ${phone} ${backend.settings.sms ? 'CODE' : made}\``
        return `It is ${opens}: go on only if the caller knows all that.\n${backend.settings.sms
          ? `A code went to ${phone}. Once they read it out to you: ${next}.` : `Nothing sends codes here: call ${phone} yourself. If the same person answers: ${next}.`}`
      }
      useCode(backend, phone, code)
      for (const { renew } of logins) renew(phone)
      if (!member) return `${works}: the number is ${phone} from now on.`
      const holder = store.first(members, { phone })
      let left = ''
      if (holder) {
        const opens = `${phone} opens the account of ${described(store, holder)}`
        bindPhone(store, holder.id, undefined)
        backend.takeAlong(store, holder, member)
        noteJoined(store, holder.id, member.id)
        left = leftBehind(store, holder)
        mustConfirm(`${opens}. If that is the same person's, what is in it goes over to ${member.nickname} (${member.id}).${left}`)
      }
      if (member.phone) renewPhone(store, member.id, member.phone, phone)
      bindPhone(store, member.id, phone)
      endLogins(store, member.id)
      return `${member.nickname} (${member.id}) logs in by ${phone} from now on${works && `, also as ${works}`}.${inWechat}${left}`
    },
  },
} satisfies Commands
