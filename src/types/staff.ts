/** Somebody who works for a shop and brings it customers. */
export interface Staff {
  id: number
  name: string
  phone: string
  staff_position?: string
  /** 1 while he may log in. */
  status: number
  promo_code?: string
  qrcode_url?: string
  scan_count?: number
  total_referrals?: number
  business_name?: string
  business_logo?: string
}
