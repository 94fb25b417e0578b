import { shortageText } from '@/shared/stock'
import type { OrderData } from '@/types/order'
import type { Product } from '@/types/product'
import { openPage } from '@/utils/links'
import { ui } from '@/utils/ui'

/** Hands what was chosen to the confirmation, if there is so much of it; the product page stays below it as it is. */
export function confirmOrder(order: OrderData, { stock }: Product) {
  const why = shortageText(stock, order.quantity ?? 1)
  if (why) return ui.showMissing(why)
  void openPage('pages/mall/confirm-booking', { data: JSON.stringify(order) })
}
