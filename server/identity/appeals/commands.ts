import { refuse } from '../../core/call'
import { type Commands, listed, memberNamed } from '../../core/commands'
import type { Store } from '../../core/store'
import { dayOf } from '../../core/town-time'
import { members } from '../accounts/tables'
import { decideAppeal, waitingAppeals } from '.'
import { isFrozen } from './frozen'
import { type Appeal, freezes } from './tables'

export default {
  freeze: {
    usage: 'MEMBER REASON',
    does: 'a resident may claim no red packets until an appeal is granted; they read why',
    run(backend, phone, ...words) {
      const member = memberNamed(backend, phone)
      if (isFrozen(backend.store, member.id)) refuse(`${member.nickname} is frozen already.`)
      backend.store.add(freezes, { memberId: member.id, reason: words.join(' ') || refuse('Why? They read it.') })
      return `${member.nickname} can claim no red packets now.`
    },
  },
  appeal: {
    usage: '[MEMBER approve|reject]',
    does: 'lists the appeals that the automatic review has passed on; one is decided, or a freeze lifted that was a mistake',
    run(backend, phone, decision) {
      const { store } = backend
      if (!phone) return listed(waitingAppeals(store).map(appeal => described(store, appeal)), 'No appeal waits.')
      const member = memberNamed(backend, phone)
      if (decision !== 'approve' && decision !== 'reject') refuse('Say approve or reject.')
      const isGranted = decision === 'approve'
      if (!decideAppeal(store, member.id, isGranted ? 'approved' : 'rejected')) refuse(isGranted ? `${member.nickname} isn't frozen.` : `No appeal of ${member.nickname} waits.`)
      return `${member.nickname} can ${isGranted ? 'claim red packets again' : 'still claim no red packets'}.`
    },
  },
} satisfies Commands

function described(store: Store, { memberId, freezeId, reason }: Appeal): string {
  const freeze = store.find(freezes, freezeId)
  return `${memberId} ${store.find(members, memberId)?.nickname}: ${reason} (Frozen on ${dayOf(freeze?.at)}: ${freeze?.reason})`
}
