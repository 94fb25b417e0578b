/** How a price is changed. */
import { NUMBER, numberOf } from '../../../tools/hearing/numbers'
import { money } from '../ability'
import type { Question } from '../question'

/** "涨两块" of what costs 14 is 16. */
export function priceWay({ words, goods }: Question): string {
  const [product] = goods?.rows ?? []
  const [, up, down] = STEP.exec(words) ?? []
  const price = product && goods!.rows.length === 1 && (up || down) && product.price + (up ? numberOf(up) : -numberOf(down)) * 100
  return `在商户中心点“商品管理”，找到${product?.name ?? '那一款'}点“编辑”，改“售价”${price ? `（${money(product.price)}改成${money(price)}）` : ''}。`
}
const STEP = new RegExp(`(?:涨|加|贵|提)(?:价|高)?(${NUMBER})[元块]|(?:降|减|少|便宜)(?:价|收)?(${NUMBER})[元块]`)
