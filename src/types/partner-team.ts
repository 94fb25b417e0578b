/** Somebody who wins shops for a partner, as those see him who lead. `profit_rate` is his share of the partner's half, 0.3 for 30 %. */
export interface PartnerEmployee {
  id: number
  name: string
  phone: string
  /** 1 while he may log in. */
  status: number
  profit_rate?: number
  business_count?: number
  total_onboarding?: number
  total_profit?: string
}
