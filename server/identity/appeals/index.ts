/** A resident whose red packets were frozen explains themselves: plain rules decide at once, or pass it to a person. */
import type { MemberId } from '../../../src/types/numbers'
import { area, get, post } from '../../core/area'
import { type Call, refuse } from '../../core/call'
import type { Store } from '../../core/store'
import { timeText } from '../../core/town-time'
import { freezeOf } from './frozen'
import { type Appeal, appeals, type AppealState, freezes } from './tables'

declare module '../../core/calls' { interface Areas { appeal: typeof appealAnswers } }
export const appealAnswers = area({
  appealStatus: get(call => lastAppeal(call)),
  appealSubmit: post(submit),
})

const SHORTEST = 20
const LONGEST = 500
/** Fewer different characters say nothing, however often they are repeated. */
const LEAST_SAID = 12

const decisions: Record<AppealState, string> = {
  auto_approved: '自动审核通过，红包领取已恢复，请遵守活动规则。',
  auto_rejected: '说明过于简单，请补充使用场景、是否误操作等具体情况后重新提交。',
  escalated: '该账号曾多次被冻结，已转人工审核，请耐心等待。',
  approved: '人工审核通过，红包领取已恢复。',
  rejected: '人工审核未通过，红包领取仍被冻结。',
}

function lastAppeal(call: Call) {
  const appeal = call.store.first(appeals, { memberId: call.member.id }, '-id')
  return appeal && appealRecord(appeal)
}

/** Its time is shown as it comes. */
const appealRecord = ({ id, state, reason, decision, at }: Appeal) =>
  ({ id, status: state, reason, ai_decision: decision, created_at: timeText(at).replace(' ', 'T') })

function submit(call: Call<{ reason?: string }>) {
  const { store, member } = call
  const reason = call.text('reason')
  if (reason.length < SHORTEST) refuse(`请至少填写${SHORTEST}字申诉理由`)
  if (reason.length > LONGEST) refuse(`申诉理由不能超过${LONGEST}字`)
  const freeze = freezeOf(store, member.id) ?? refuse('您的账号状态正常，无需申诉')
  if (store.has(appeals, { freezeId: freeze.id, state: 'escalated' })) refuse('申诉正在人工审核中，请耐心等待')
  const state = review(store, member.id, reason)
  const appeal = store.add(appeals, { memberId: member.id, freezeId: freeze.id, reason, state, decision: decisions[state] })
  if (state === 'auto_approved') lift(store, freeze.id)
  return { ...appealRecord(appeal), message: appeal.decision }
}

/** The first time a plain explanation is enough. */
function review(store: Store, memberId: MemberId, reason: string): AppealState {
  if (new Set(reason.replace(/\s/g, '')).size < LEAST_SAID) return 'auto_rejected'
  return store.count(freezes, { memberId, mistaken: false }) > 1 ? 'escalated' : 'auto_approved'
}

const lift = (store: Store, freezeId: number, mistaken = false) => store.change(freezes, freezeId, { liftedAt: new Date().toISOString(), mistaken })

/** Those that the automatic review has passed on. */
export const waitingAppeals = (store: Store): Appeal[] => store.all(appeals, { state: 'escalated' })

/** A person decides: about the appeal that waits, or about a freeze of which nobody has complained. False when there is nothing to decide. */
export function decideAppeal(store: Store, memberId: MemberId, state: 'approved' | 'rejected'): boolean {
  const decided = store.change(appeals, { memberId, state: 'escalated' }, { state, decision: decisions[state] }) > 0
  const freeze = state === 'approved' && freezeOf(store, memberId)
  if (freeze) lift(store, freeze.id, true)
  return decided || Boolean(freeze)
}
