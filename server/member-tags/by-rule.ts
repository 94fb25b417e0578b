/** Tags that follow from what a member has bought. They are computed by plain rules, which pages call the AI's. */
import type { ShopId } from '../../src/types/numbers'
import { usualSpending } from '../customers/record'
import { scoresOf, stageOf } from '../customers/standing'
import { type ShopMember, shopMembers } from '../members/tables'
import type { Store } from '../store'
import { memberTags, tagDefs } from './tables'

type Scores = ReturnType<typeof scoresOf>
const rules: { name: string; color: string; fits: (member: ShopMember, scores: Scores) => boolean }[] = [
  { name: '高价值', color: '#FFB300', fits: (_, { money }) => money >= 5 },
  { name: '高频常客', color: '#00A86B', fits: (_, { frequency }) => frequency >= 4 },
  { name: '新会员', color: '#0088FF', fits: member => stageOf(member) === 'new' },
  { name: '沉睡', color: '#FF8800', fits: member => stageOf(member) === 'dormant' },
  { name: '流失', color: '#FF5252', fits: member => stageOf(member) === 'lost' },
]

/** Gives how many members carry a tag by rule afterwards. */
export function tagByRules(store: Store, shopId: ShopId): number {
  const usual = usualSpending(store, shopId)
  const tagIds = rules.map(({ name, color }) => (store.first(tagDefs, { shopId, name }) ?? store.add(tagDefs, { shopId, name, color, byRule: true })).id)
  store.remove(memberTags, { shopId, tagId: tagIds })
  let tagged = 0
  for (const member of store.all(shopMembers, { shopId, leftAt: null })) {
    const scores = scoresOf(member, usual)
    const fitting = tagIds.filter((_, index) => rules[index].fits(member, scores))
    for (const tagId of fitting) store.add(memberTags, { shopId, memberId: member.memberId, tagId })
    if (fitting.length) tagged++
  }
  return tagged
}
