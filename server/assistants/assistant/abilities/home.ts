/** Who wants to cook hears where the dish is to be had. */
import { inYuan } from '../../../billing/money/amounts'
import { type Asker, districtOf } from '../asker'
import { MEALS } from '../find/choose'
import { waresAt } from '../find/wares'
import { waresLike } from '../hear/wanted'
import type { Telling } from './telling'

const COOKING = /腌.{0,3}几天|怎么(?:做|炖|煮|腌|炒|蒸|烧|包饺|泡)|学做|做法|菜谱|想吃|拿手|好喝|好吃|教我做|泡多久|上汽/

/** The same dish, ready to eat. */
function readyMade(asker: Asker, words: string): string {
  const near = asker.town.shops.filter(shop => shop.open && shop.categoryId === MEALS && districtOf(shop) === asker.district)
  const [dish] = waresLike(waresAt(asker, near), words.replace(/怎么|好吃|好喝/g, ' '))
  return dish ? `想吃现成的，${dish.seller}有${dish.name}${inYuan(dish.price)}元。` : ''
}

export const tellCooking: Telling = (asker, { words }) =>
  ({ text: COOKING.test(words) ? `做法我不会。${readyMade(asker, words)}` : '这个我不懂，不乱教；可以在社区问问街坊。', suggestions: [] })
