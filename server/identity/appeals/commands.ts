import { type Backend, refuse } from '../../core/call'
import type { Commands } from '../../core/commands'
import { type Member, members } from '../accounts/tables'
import { decideAppeal } from '.'
import { isFrozen } from './frozen'
import { freezes } from './tables'

const memberNamed = ({ store }: Backend, phone = ''): Member =>
  store.first(members, { phone }) ?? store.find(members, Number(phone) || undefined) ?? refuse(`There is no member "${phone}". Give a phone number or a member's number.`)

export default {
  freeze: {
    usage: 'MEMBER [REASON]',
    does: 'a resident may claim no red packets until an appeal is granted',
    run(backend, phone, ...words) {
      const member = memberNamed(backend, phone)
      if (isFrozen(backend.store, member.id)) refuse(`${member.nickname} is frozen already.`)
      backend.store.add(freezes, { memberId: member.id, reason: words.join(' ') || '短时间内频繁领取红包，触发防刷规则' })
      return `${member.nickname} can claim no red packets now.`
    },
  },
  appeal: {
    usage: 'MEMBER approve|reject',
    does: 'a person decides the appeal that the automatic review has passed on',
    run(backend, phone, decision) {
      const member = memberNamed(backend, phone)
      if (decision !== 'approve' && decision !== 'reject') refuse('Say approve or reject.')
      if (!decideAppeal(backend.store, member.id, decision === 'approve' ? 'approved' : 'rejected')) refuse(`No appeal of ${member.nickname} waits for a person.`)
      return `The appeal of ${member.nickname} was ${decision === 'approve' ? 'granted' : 'refused'}.`
    },
  },
} satisfies Commands
