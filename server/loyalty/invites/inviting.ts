/** Residents who bring others to the town: whom, and by whom they came themselves. */
import { sql } from 'drizzle-orm'
import type { MemberId } from '../../../src/types/numbers'
import { flat } from '../../core/area'
import { type Call, type Paging, refuse } from '../../core/call'
import type { Store } from '../../core/store'
import { dayOf, monthOf, startOf } from '../../core/town-time'
import { noteInviter } from '../../identity/accounts/changes'
import { type Member, members } from '../../identity/accounts/tables'
import { inviteCodeOf, inviteLink, memberInvitingWith } from './codes'

/** Whoever names a member must be them. */
export function inviterIn(call: Call<{ member_id?: MemberId | string }>, member = call.resident): Member {
  const named = call.number('member_id')
  return named && named !== member.id ? refuse('无权代他人操作', 403) : member
}

const person = ({ nickname, avatar }: Member) => ({ nickname, avatar })
const countInvited = (store: Store, inviterId: number) => store.count(members, { inviterId })

export function showInviter(call: Call<{ member_id?: MemberId | string }>) {
  const { store } = call
  const member = inviterIn(call)
  const code = inviteCodeOf(member)
  const referrer = store.find(members, member.inviterId)
  return {
    ...person(member), invite_code: code, invite_url: inviteLink(call, code),
    sub_count: countInvited(store, member.id), referrer: referrer ? person(referrer) : null,
  }
}

/** Whom they invited themselves, or those whom they invited. */
const invitedBy = ({ id }: Member, level: number) => level === 2
  ? sql`${members.inviterId} in (select id from ${members} where ${members.inviterId} = ${id})`
  : sql`${members.inviterId} = ${id}`

export function countAll(call: Call<{ member_id?: MemberId | string }>) {
  const { store } = call
  const member = inviterIn(call)
  const count = (level: number, since = '') => store.count(members, [invitedBy(member, level), sql`coalesce(${members.invitedAt}, '') >= ${since}`])
  const both = (since?: string) => count(1, since) + count(2, since)
  return {
    level1_count: count(1), level2_count: count(2), total_count: both(),
    today_new: both(startOf(dayOf())), month_new: both(startOf(monthOf(dayOf()))),
  }
}

export function listInvited(call: Call<{ member_id?: MemberId | string; level?: number } & Paging>) {
  const { store } = call
  return call.pageOf(members, [invitedBy(inviterIn(call), call.number('level') ?? 1)], ['-invitedAt', '-id'], member => ({
    id: member.id, ...person(member), created_at: member.invitedAt ?? member.createdAt, sub_count: countInvited(store, member.id),
  }))
}

/** A member has one inviter, for good. */
export function bindReferrer(call: Call<{ member_id?: MemberId | string; invite_code: string }>) {
  const { store } = call
  const member = inviterIn(call)
  if (member.inviterId) return flat({ status: 2, code: 2, msg: '您已有推荐人', message: '您已有推荐人' })
  const code = call.text('invite_code') || refuse('缺少邀请码')
  const inviter = memberInvitingWith(store, code) ?? refuse('邀请码无效')
  if (inviter.id === member.id) refuse('不能绑定自己的邀请码')
  if (inviter.inviterId === member.id) refuse('不能绑定自己邀请的会员')
  noteInviter(store, member.id, inviter.id)
}
