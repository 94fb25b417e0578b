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
    run({ store }, phone = '') {
      const sent = store.first(smsCodes, { phone }, '-id') ?? refuse(`No code waits for "${phone}": it was used, or nobody has asked for one.`)
      if (isOver(sent)) refuse(`The last code for ${phone} is too old by now. Have them ask for a new one in the app, and do this again within five minutes.`)
      const holder = store.first(members, { phone })
      const opens = holder ? `the account of ${described(store, holder)}. Tell it only to whoever knows that: the number may have had another owner` : 'a new account'
      return `The code for ${phone} is ${sent.code}. It opens ${opens}.`
    },
  },
  'new-phone': {
    usage: 'MEMBER PHONE [CODE]',
    does: 'an account gets another number: first a code goes there, then that code proves it. All former logins end',
    run(backend, whose, phone = '', code, sure) {
      const { store } = backend
      const member = memberNamed(backend, whose)
      if (member.guestDevice) refuse(`${member.nickname} (${member.id}) is a guest, without an account.`)
      if (!isPhone(phone)) refuse(`"${phone}" is no mobile number.`)
      if (member.phone === phone) refuse(`${member.nickname} has this number already.`)
      if (!code) {
        const { code: made } = codeTo(backend, phone)
        const next = `\`new-phone ${member.id} ${phone} ${backend.settings.sms ? 'CODE' : made}\``
        return `It is the account of ${described(store, member)}: go on only if the caller knows that.\n${backend.settings.sms
          ? `A code went to ${phone}. Once they read it out to you: ${next}.` : `Nothing sends codes here: call ${phone} yourself. If the same person answers: ${next}.`}`
      }
      useCode(backend, phone, code)
      const holder = store.first(members, { phone })
      let left = ''
      if (holder) {
        const opens = `${phone} opens the account of ${described(store, holder)}`
        bindPhone(store, holder.id, undefined)
        backend.takeAlong(store, holder, member)
        noteJoined(store, holder.id, member.id)
        left = leftBehind(store, holder)
        mustConfirm(sure, `${opens}. If that is the same person's, what is in it goes over to ${member.nickname} (${member.id}).${left}`)
      }
      if (member.phone) renewPhone(store, member.id, member.phone, phone)
      bindPhone(store, member.id, phone)
      endLogins(store, member.id)
      return `${member.nickname} (${member.id}) logs in by ${phone} from now on.${left}`
    },
  },
} satisfies Commands
