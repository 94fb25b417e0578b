/** For whom products are created: the merchant's own shop, or one that a partner's employee looks after. */
import { decoded, type Query } from '@/platform/page'
import type { Fields } from '@/platform/request'
import { merchantGet, merchantPost } from '@/utils/api'
import { request } from '@/utils/api/client'
import { authStore } from '@/utils/identity/auth'

export type Mode = 'product' | 'menu' | 'booking'

export interface Acting {
  isEmployee: boolean
  businessName: string
  mode: Mode
  get: typeof merchantGet
  post: typeof merchantPost
}

/** Restaurants, and shops whose kind isn't known, have a menu; whatever has no mode of its own sells goods. */
const modeOf = (businessType: unknown = 4): Mode => ({ 2: 'booking', 3: 'booking', 4: 'menu' } as const)[String(businessType)] ?? 'product'

export function actingFor({ employee_mode, business_id, business_name, business_type }: Query): Acting {
  if (employee_mode !== '1') {
    const type = authStore.getMerchantInfo()?.business_type
    return { isEmployee: false, businessName: '', mode: modeOf(type || undefined), get: merchantGet, post: merchantPost }
  }
  const shop = { business_id: parseInt(business_id ?? '') || 0 }
  return {
    isEmployee: true,
    businessName: decoded(business_name) ?? '',
    mode: modeOf(business_type || undefined),
    get: ((path: string, fields?: Fields) => request(path, 'GET', { ...fields, ...shop }, 'employee')) as typeof merchantGet,
    post: ((path: string, fields?: Fields) => request(path, 'POST', { ...fields, ...shop }, 'employee')) as typeof merchantPost,
  }
}
