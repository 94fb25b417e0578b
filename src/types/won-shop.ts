/** A shop as the partner and the employee see it who won it. */
export interface WonShop {
  /** The shop's number, given before it stands. */
  id?: number
  /** Its application for a place in the town. */
  apply_id?: number
  name?: string
  store_name?: string
  phone?: string
  address?: string
  business_type?: number
  business_type_name?: string
  apply_status?: string
  /** Where `apply_status` is missing. */
  status?: number | string
  apply_time?: string
  /** Its number at the payment service, once it can be paid. */
  wx_sub_mchid?: string
  onboarding_status?: string
  onboarding_time?: string
  retail_count?: number
  food_count?: number
  service_count?: number
}

export interface WonShops { list?: WonShop[]; total?: number; summary?: { approved?: number; pending?: number; rejected?: number } }
