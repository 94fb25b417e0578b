/** A shop that closed for good: what people have of it can still be used up there. */
import type { Shop } from '../../../catalog/shops/tables'
import type { Answer } from '../reply'
import { callShop } from './suggestions'

export const tellClosed = (shop: Shop): Answer => ({
  text: `${shop.name}已停业，不再接受预约、付款和充值。手里的订单、券和会员卡照常可用，去之前先打电话问清楚${shop.phone ? `：${shop.phone}` : ''}。地址是${shop.address}。`,
  suggestions: callShop(shop),
})
