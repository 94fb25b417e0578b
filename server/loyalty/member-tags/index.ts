import { sql } from 'drizzle-orm'
import type { Id } from '../../../src/types/id'
import { useAi } from '../../billing/ai-usage'
import { inYuan } from '../../billing/money/amounts'
import { area, elsewhere, get, post } from '../../core/area'
import { type Call, type MerchantCall, type Paging, refuse } from '../../core/call'
import { members } from '../../identity/accounts/tables'
import { usualSpending } from '../customers/standing'
import { membership } from '../members/membership'
import { shopMembers } from '../members/tables'
import { memberTags, tagDefs } from './tables'
import { addRuleTags, carries, countCarriers, tagsOf } from './tags'

declare module '../../core/calls' { interface Areas { memberTag: typeof memberTagAnswers } }
interface Mark { member_id?: Id; tag_id: Id }

export const memberTagAnswers = area({
  memberTagsDefs: get(listDefs),
  memberTagsDefCreate: post(createDef),
  memberTagsDefDelete: post(deleteDef),
  memberTagsList: get(listTagged),
  memberTagsAdd: post((call: Call<Mark>) => { call.store.addOnce(memberTags, named(call)) }),
  memberTagsRemove: post((call: Call<Mark>) => { call.store.remove(memberTags, named(call)) }),
  memberTagsAiTag: post(tagAll),
})

const LONGEST = 12
const COLOR = /^#[\dA-F]{6}$/i

const ownDef = ({ store, ownShop }: MerchantCall, id: number | undefined) => store.first(tagDefs, { id, shopId: ownShop.id }) ?? refuse('标签不存在')

function listDefs({ store, ownShop: { id: shopId } }: MerchantCall) {
  const usual = usualSpending(store, shopId)
  return store.all(tagDefs, { shopId }).map(tag => ({
    id: tag.id, tag_name: tag.name, description: tag.description, tag_color: tag.color, tag_type: tag.byRule ? 'system' : 'custom',
    usage_count: countCarriers(store, shopId, [tag], usual),
  }))
}

function createDef(call: Call<{ name: string; description: string; color: string }>) {
  const name = call.text('name') || refuse('标签名称必填')
  if (name.length > LONGEST) refuse(`标签名称不能超过${LONGEST}字`)
  const color = COLOR.test(call.text('color')) ? call.text('color') : refuse('请选择颜色')
  const added = call.store.addOnce(tagDefs, { shopId: call.ownShop.id, name, description: call.text('description'), color })
  return { id: (added ?? refuse('已有同名标签')).id }
}

/** It goes from all members too. */
function deleteDef(call: Call<{ tag_id: Id }>) {
  const { id, byRule } = ownDef(call, call.number('tag_id'))
  if (byRule) refuse('系统标签不能删除')
  call.store.remove(memberTags, { tagId: id })
  call.store.remove(tagDefs, id)
}

function named(call: Call<Mark>) {
  const memberId = call.number('member_id')
  if (!membership(call.store, call.ownShop.id, memberId)) refuse('会员不存在')
  const { id: tagId, byRule } = ownDef(call, call.number('tag_id'))
  if (byRule) refuse('系统标签随消费自动更新')
  return { shopId: call.ownShop.id, memberId: memberId!, tagId }
}

function listTagged(call: Call<{ keyword?: string; tag_id?: Id } & Paging>) {
  const { store, ownShop: { id: shopId } } = call
  const tagId = call.number('tag_id')
  const keyword = call.text('keyword')
  const usual = usualSpending(store, shopId)
  return call.pageOf(shopMembers, [
    { shopId, leftAt: null },
    tagId ? carries(ownDef(call, tagId), usual) : undefined,
    keyword ? sql`exists (select 1 from ${members} where ${members.id} = ${shopMembers.memberId}
      and (instr(coalesce(${shopMembers.name}, ${members.nickname}), ${keyword}) or instr(${shopMembers.phone}, ${keyword})))` : undefined,
  ], '-spent', row => {
    const { memberId, name, phone, spent, purchases } = row
    const member = store.find(members, memberId)
    return {
      member_id: memberId, nickname: name ?? member?.nickname ?? '', member_name: elsewhere<string>(), member_phone: phone ?? '', total_consume: inYuan(spent), visit_count: purchases,
      tags: tagsOf(store, row, usual).map(({ id, name, color }) => ({ id, name, color })),
    }
  })
}

function tagAll({ store, ownShop: { id: shopId } }: MerchantCall) {
  addRuleTags(store, shopId)
  const tagged_count = countCarriers(store, shopId, store.all(tagDefs, { shopId, byRule: true }), usualSpending(store, shopId))
  useAi(store, shopId, 'auto_tag', `为${tagged_count}名会员打标`)
  return { tagged_count }
}
