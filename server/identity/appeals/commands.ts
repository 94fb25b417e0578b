import { refuse } from '../../core/call'
import { type Commands, listed, memberNamed, reasonIn } from '../../core/commands'
import type { Store } from '../../core/store'
import { dayOf } from '../../core/town-time'
import { type Member, members } from '../accounts/tables'
import { decideAppeal, waitingAppeals } from '.'
import { isFrozen } from './frozen'
import { type Appeal, freezes } from './tables'

export default {
  freeze: {
    usage: '居民 原因…',
    does: '居民刷红包：不让他再领，他看得到原因，可以申诉',
    run(backend, phone, ...words) {
      const member = memberNamed(backend, phone)
      if (isFrozen(backend.store, member.id)) refuse(`${called(member)}已经不能领红包。解除：npm run town -- appeal ${member.id} approve`)
      backend.store.add(freezes, { memberId: member.id, reason: reasonIn(words) })
      return `${called(member)}不能再领红包了，他在App里看得到原因。他第一次申诉，写清楚理由就自动解除；以后的由您决定：npm run town -- appeal\n弄错了，马上解除：npm run town -- appeal ${member.id} approve`
    },
  },
  appeal: {
    usage: '[居民 approve|reject]',
    does: '等您决定的红包申诉；approve 让他重新领红包，没有申诉也可以，reject 驳回',
    run(backend, phone, decision) {
      const { store } = backend
      if (!phone) return listed(waitingAppeals(store).map(appeal => described(store, appeal)), '没有等待处理的申诉。', `解除：npm run town -- appeal 居民编号 approve
驳回：npm run town -- appeal 居民编号 reject`)
      const member = memberNamed(backend, phone)
      if (decision !== 'approve' && decision !== 'reject') refuse('请在最后写 approve（解除冻结）或 reject（驳回申诉）。')
      const isGranted = decision === 'approve'
      if (!decideAppeal(store, member.id, isGranted ? 'approved' : 'rejected')) refuse(isGranted ? `${called(member)}没有被冻结，可以领红包。` : `${called(member)}没有等待处理的申诉。`)
      return `${called(member)}${isGranted ? '又可以领红包了' : '的申诉已驳回，还是不能领红包'}。`
    },
  },
} satisfies Commands

const called = ({ id, nickname }: Member) => `${nickname}（${id}）`

function described(store: Store, { memberId, freezeId, reason }: Appeal): string {
  const freeze = store.find(freezes, freezeId)
  return `${memberId} ${store.find(members, memberId)?.nickname}：${reason}（${dayOf(freeze?.at)} 冻结，原因：${freeze?.reason}）`
}
