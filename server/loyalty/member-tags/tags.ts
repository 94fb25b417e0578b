/** Who carries a shop's tags: only its members of today, and those by rule exactly as long as the rule fits. */
import { or, type SQL, sql } from 'drizzle-orm'
import type { MemberId, ShopId } from '../../../src/types/numbers'
import type { Store } from '../../core/store'
import { type ShopMember, shopMembers } from '../members/tables'
import { rules } from './by-rule'
import { memberTags, type TagDef, tagDefs } from './tables'

export const carries = ({ id, name, byRule }: TagDef, usualSpending: number): SQL => byRule
  ? rules[name].fits(usualSpending)
  : sql`${shopMembers.memberId} in (select ${memberTags.memberId} from ${memberTags} where ${memberTags.tagId} = ${id})`

/** Without tags it is nobody; whoever has several of them counts once. */
export const countCarriers = (store: Store, shopId: ShopId, tags: TagDef[], usualSpending: number): number =>
  tags.length ? store.count(shopMembers, [{ shopId, leftAt: null }, or(...tags.map(tag => carries(tag, usualSpending)))]) : 0

export const tagsOf = (store: Store, { shopId, memberId }: Pick<ShopMember, 'shopId' | 'memberId'>, usualSpending: number): TagDef[] =>
  store.all(tagDefs, { shopId }).filter(tag => store.has(shopMembers, [{ shopId, memberId, leftAt: null }, carries(tag, usualSpending)]))

/** A shop's own words for those who have left its club. */
export const dropLeaversTags = (store: Store, who: { shopId?: ShopId; memberId?: MemberId }) => store.remove(memberTags, [who, sql`exists (
  select 1 from ${shopMembers} where ${shopMembers.shopId} = ${memberTags.shopId} and ${shopMembers.memberId} = ${memberTags.memberId} and ${shopMembers.leftAt} is not null)`])

/** From a shop's first day on; they are kept by themselves. A word that the shop itself uses stays its own. */
export function addRuleTags(store: Store, shopId: ShopId) {
  for (const [name, { color }] of Object.entries(rules)) store.addOnce(tagDefs, { shopId, name, color, byRule: true })
}
