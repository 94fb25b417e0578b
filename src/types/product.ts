import type { Id } from './id'
import type { BusinessType } from './shop'

export interface ProductChoice { id: Id; name: string; price: number }

/** A product, dish or service as consumers see it. Prices are in yuan. */
export interface Product {
  id: Id
  name: string
  /** What is paid. */
  price: number
  original_price: number
  sales: number
  /** What nobody has counted never ends. */
  stock?: number
  images: string[]
  description: string
  tags: string[]
  /** HTML. */
  detail: string
  /** Minutes, for a service. */
  duration?: number
  business_id?: Id
  business_name: string
  business_address: string
  /** "09:00-21:00". */
  business_hours: string
  /** Absent in some lists: the caller knows the shop's. */
  business_type?: BusinessType
  phone: string
  taste_options: string[]
  addons: ProductChoice[]
  specs: ProductChoice[]
}

/** Who does a service in a shop. */
export interface Technician { id: Id; name: string; avatar: string; description: string }
