/** What a shop's industry gives it: service trades their cards, restaurants the recharge plans alone, retail nothing of it. */
import { industries, industryOf } from '../../src/utils/shop/industries'
import { type Call, refuse } from '../call'
import { choiceOf } from '../choices'
import { describeShop } from '../shops/changes'

/** The kinds of cards that each trade sells. */
const cardsOf: Record<string, ('stored_value' | 'count_card' | 'period_card')[]> = {
  beauty: ['stored_value', 'count_card', 'period_card'],
  massage: ['stored_value', 'count_card'],
  pet: ['stored_value', 'count_card'],
  auto: ['stored_value', 'count_card'],
  medical: ['stored_value', 'count_card'],
  fitness: ['stored_value', 'period_card'],
  education: ['count_card', 'period_card'],
}

function featuresOf(code: string) {
  const cards = choiceOf(cardsOf, code) ?? []
  const flag = (isOn: boolean) => Number(isOn)
  const trade = flag(cards.length > 0)
  return {
    member_card: trade,
    stored_value: flag(cards.includes('stored_value')),
    count_card: flag(cards.includes('count_card')),
    period_card: flag(cards.includes('period_card')),
    card_verify: trade,
    card_stats: trade,
    recharge_plan: flag(cards.includes('stored_value') || code === 'restaurant'),
    service_product: trade,
  }
}

const current = (industry_code: string) => ({ industry_code, feature_config: featuresOf(industry_code) })

export const showFeatures = ({ ownShop: { industryCode } }: Call) => ({ ...current(industryCode), industry_name: industryOf(industryCode)?.name ?? '' })

export const listIndustries = ({ ownShop }: Call) => ({
  list: industries.map(({ code, name, type }) => ({ code, name, business_type: type })), current: current(ownShop.industryCode),
})

/** The shop becomes one of that kind in the mall, too. */
export function chooseIndustry(call: Call) {
  const { code, name, type } = industryOf(call.text('industry_code')) ?? refuse('没有这个业态')
  describeShop(call.store, call.ownShop.id, { industryCode: code, type })
  return { ...current(code), message: `已切换为${name}` }
}
