import type { Id } from './id'

/** A resident's own order, ready to be shown. Sums in yuan. */
export interface OwnOrder {
  id: Id
  bid: Id
  proid?: Id
  business_logo?: string
  business_name: string
  /** 10 waits for the visit, 20 is done, 30 was cancelled. */
  status: number
  status_text: string
  status_color: string
  propic?: string
  proname: string
  begintime_text?: string
  fwtype_text: string
  totalprice: number
  createtime_text: string
  hexiao_code?: string
}

export interface OwnOrderDetail extends OwnOrder {
  business_id: Id
  business_address?: string
  business_phone?: string
  business_latitude?: number
  business_longitude?: number
  address?: string
  remark?: string
  paytime_text?: string
  discount_info?: { label: string; value: string }[]
  actual_pay?: number
}
