/** How a card is filled, and what the shops give for it. */
import { money } from '../../records/measure'
import type { Telling } from '../abilities/telling'
import { isKnown, shopName } from './shops'
import { plansFor } from './tables/plans'

const WAY = '打开“我的会员卡”，点开储值卡，再点“充值”。'

export const filling: Telling = asker => {
  const given = isKnown(asker) ? plansFor(asker).map(({ card, paid, gift }) => `${shopName(asker, card.shopId)}充${money(paid)}送${money(gift)}`) : []
  return { text: `${WAY}${given.length ? `现在${given.join('、')}。` : '还没有储值卡的，在店铺页面的“会员卡”里开通。'}`, suggestions: [] }
}
