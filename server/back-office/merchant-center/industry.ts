/** What a shop's industry gives it. */
import { industries, industryOf } from '../../../src/shared/industries'
import { describeShop } from '../../catalog/shops/changes'
import type { BusinessType, Shop } from '../../catalog/shops/tables'
import { type MerchantCall, refuse } from '../../core/call'
import type { Store } from '../../core/store'
import { beginsWithCards, cardKindsOf, goodCards, type Trade } from '../../loyalty/cards/trades'

function featuresOf(store: Store, { id, industryCode, type }: Pick<Shop, 'id'> & Trade) {
  const kinds = cardKindsOf({ industryCode, type })
  // Whoever bought a card while the shop sold them finds a counter that takes it.
  const hasCards = kinds.length > 0 || goodCards(store, { shopId: id }).length > 0
  return {
    member_card: Number(hasCards),
    stored_value: Number(kinds.includes(1)),
    count_card: Number(kinds.includes(2)),
    period_card: Number(kinds.includes(3)),
    card_verify: Number(hasCards),
    card_stats: Number(beginsWithCards({ industryCode, type })),
    recharge_plan: Number(kinds.includes(1)),
    service_product: Number(kinds.length > 0),
  }
}

const standing = (store: Store, shop: Pick<Shop, 'id'> & Trade) => ({ industry_code: shop.industryCode, feature_config: featuresOf(store, shop) })

export const showFeatures = ({ store, ownShop }: MerchantCall) => ({ ...standing(store, ownShop), industry_name: industryOf(ownShop.industryCode)?.name ?? '', is_closed: ownShop.closed })

export const listIndustries = ({ store, ownShop }: MerchantCall) => ({
  list: industries.map(({ code, name, type }) => ({ code, name, business_type: type })), current: standing(store, ownShop),
})

const isService = (type: BusinessType) => type === 2 || type === 3

/** A shop that becomes one of another kind lives from something else. Services have many industries: their merchant names theirs. */
export function industryFor({ industryCode, type }: Trade, next: BusinessType): string {
  if (next === type || isService(next) && isService(type)) return industryCode
  return isService(next) ? '' : industries.find(({ type }) => type === next)!.code
}

/** The shop becomes one of that kind in the mall, too. */
export function chooseIndustry(call: MerchantCall<{ industry_code: string }>) {
  const { code, name, type } = industryOf(call.text('industry_code')) ?? refuse('没有这个业态')
  const { id } = call.ownShop
  describeShop(call.store, id, { industryCode: code, type })
  return { ...standing(call.store, { id, industryCode: code, type }), message: `已切换为${name}` }
}
