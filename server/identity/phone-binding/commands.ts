/** The operator helps whoever can't log in; what the account has seen tells whether it is theirs. */
import { sql } from 'drizzle-orm'
import type { MemberId, ShopId } from '../../../src/types/numbers'
import { yuanWords } from '../../billing/money/amounts'
import { balanceOf, walletOf } from '../../billing/money/ledger'
import { shops } from '../../catalog/shops/tables'
import { refuse } from '../../core/call'
import { type Commands, memberNamed, mustConfirm } from '../../core/commands'
import type { Store } from '../../core/store'
import { dayOf } from '../../core/town-time'
import { cardMoves } from '../../loyalty/cards/tables'
import { renewPhone } from '../../loyalty/members/membership'
import { heldCoupon, isUsable } from '../../promotion/coupons/record'
import { claims } from '../../promotion/coupons/tables'
import { visits } from '../../sales/purchases/tables'
import { bindPhone, endLogins, noteJoined } from '../accounts/changes'
import { loginsUnder } from '../accounts/logins'
import { type Member, members } from '../accounts/tables'
import { codeTo, isOver, isPhone, useCode } from './codes'
import { smsCodes } from './tables'

/** At a shop's counter, or a card of it. */
function lastBought(store: Store, memberId: MemberId): { day: string; shopId: ShopId } | undefined {
  const visit = store.first(visits, [{ memberId }, sql`${visits.purchases} > 0`], ['-day', '-id'])
  const card = store.first(cardMoves, { memberId, kind: ['sale', 'recharge'] }, '-at')
  return card && !(visit && visit.day > dayOf(card.at)) ? { day: dayOf(card.at), shopId: card.shopId } : visit
}

/** What its owner knows, and a former owner of the number doesn't. */
function described(store: Store, { id, nickname, createdAt }: Member): string {
  const last = lastBought(store, id)
  return `${nickname}（${id}），${dayOf(createdAt)} 注册，${last ? `最近一次买东西是 ${last.day}，在${store.find(shops, last.shopId)?.name}` : '还没有买过东西'}`
}

/** Nobody knows the name that the town gave them. */
const hasProof = (store: Store, { id, nickname }: Member) => !/^居民\d+$/.test(nickname) || lastBought(store, id) !== undefined

/** Of what both had claimed, one person keeps as much as one may claim. */
function leftBehind(store: Store, { id, nickname }: Member): string {
  const money = balanceOf(store, walletOf('member', id))
  const coupons = store.all(claims, { memberId: id, usedAt: null }).filter(isUsable).map(claim => `“${heldCoupon(store, claim)?.title}”`)
  const left = [...money ? [`¥${yuanWords(money)}零钱`] : [], ...coupons]
  return left.length ? `两个账号都领过的只算一份，${nickname}（${id}）的这些不再有效：${left.join('、')}。` : ''
}

export default {
  sms: {
    usage: '手机号',
    does: '有人收不到验证码：显示最近发给这个号码的那一个',
    run(backend, phone = '') {
      const { store } = backend
      const sent = store.first(smsCodes, { phone }, '-id') ?? refuse(`${phone} 没有等着用的验证码：用过了，或者还没有获取。请他先在App里点“获取验证码”，再执行一次。`)
      if (isOver(backend, sent)) refuse(`${phone} 的验证码过期了。请他在App里重新获取，再执行一次。`)
      // As the short message would reach it. Where the number may have changed hands, the app asks whose account it is.
      return `${phone} 的验证码是 ${sent.code}。请您打这个号码，只告诉接电话的人。`
    },
  },
  'new-phone': {
    usage: '居民 新手机号 [验证码]',
    does: '有人换了手机号：账号和他作为商户、店员、合伙人的登录一起换，以前的登录全部失效。手机丢了、号码不变，就把同一个号码写两次',
    run(backend, whose = '', phone = '', code) {
      const { store } = backend
      if (!isPhone(phone)) refuse(`${phone ? `“${phone}”不是手机号。` : ''}请写两个号码，中间空一格：旧手机号 新手机号`)
      // Who only works here has no account of a resident.
      const worksOnly = isPhone(whose) && !store.has(members, { phone: whose }) && loginsUnder(store, whose, phone).length > 0
      const member = worksOnly ? undefined : memberNamed(backend, whose)
      if (member?.guestDevice) refuse(`${member.nickname}（${member.id}）没有登录过，没有账号。`)
      const former = member ? member.phone ?? '' : whose
      const logins = loginsUnder(store, former, phone, member?.id)
      const works = logins.map(({ called }) => called).join('、')
      const opens = [member && described(store, member), works].filter(Boolean).join('，也是 ')
      const inWechat = member && backend.settings.wechat ? '在微信里打开时，要再填一次手机号。' : ''
      if (former === phone) {
        mustConfirm(`${phone} 就是他现在的号码。这样只会让以前的登录全部失效，例如在丢了的手机上。\n这是 ${opens}。`)
        for (const { renew } of logins) renew(phone)
        if (member) endLogins(store, member.id)
        return `以前的登录全部失效了。请他用 ${phone} 重新登录。${inWechat}`
      }
      if (!code) {
        const { code: made } = codeTo(backend, phone)
        const next = `npm run town -- new-phone ${member?.id ?? whose} ${phone} ${backend.settings.sms ? '验证码' : made}`
        const proof = works || !member?.phone || hasProof(store, member) ? '对方自己说得出这些，才继续。' : `他没有起过昵称，也没有买过东西：请您打 ${member.phone}，是他本人接的，或者已经停机，才继续。`
        return `号码还没有换。这是 ${opens}。${proof}\n${backend.settings.sms
          ? `验证码已发到 ${phone}。请他念给您，再执行：${next}` : `这里不能发短信，请您打 ${phone}。是他本人接的，再执行：${next}`}`
      }
      useCode(backend, phone, code)
      for (const { renew } of logins) renew(phone)
      if (!member) return `${works}以后用 ${phone} 登录，密码不变。以前的登录全部失效。`
      const holder = store.first(members, { phone })
      let left = ''
      if (holder) {
        const opens = `${phone} 已经有账号：${described(store, holder)}`
        bindPhone(store, holder.id, undefined)
        backend.takeAlong(store, holder, member)
        noteJoined(store, holder.id, member.id)
        left = leftBehind(store, holder)
        mustConfirm(`${opens}。\n它也是这个人的，里面的东西就并到 ${member.nickname}（${member.id}）。${left}`)
      }
      if (member.phone) renewPhone(store, member.id, member.phone, phone)
      bindPhone(store, member.id, phone)
      endLogins(store, member.id)
      return `${member.nickname}（${member.id}）以后用 ${phone} 登录${works && `，作为${works}也一样`}。以前的登录全部失效。${inWechat}${left}`
    },
  },
} satisfies Commands
