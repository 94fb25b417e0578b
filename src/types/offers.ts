/** A red packet that the app offers by itself. */
export interface LuckyBagItem {
  coupon_id: number
  business_id?: number
  business_name: string
  title: string
  discount_value: number
  min_amount: number
  valid_end?: string
  distance?: number | string
  is_claimed: boolean
}
