/** The chips under an answer, in the words of the phone. */
import type { openOffers } from '../offers'

export type Offer = ReturnType<typeof openOffers>[number]

export interface Suggestion extends Partial<Offer> {
  text: string
  /** 1 opens a page, 2 asks or calls, 3 makes an offer. */
  display_type: 1 | 2 | 3
  query?: string
  link_value?: string
  action?: 'call_service'
  params?: { phone: string }
  isAd?: true
}

export const asks = (text: string, query = text): Suggestion => ({ text, query, display_type: 2 })
export const opens = (text: string, route: string): Suggestion => ({ text, link_value: route, display_type: 1 })
export const calls = (whom: string, phone: string): Suggestion => ({ text: `打给${whom}`, action: 'call_service', params: { phone }, display_type: 2 })
export const claims = (offer: Offer): Suggestion => ({ ...offer, text: `领${offer.title}`, isAd: true, display_type: 3 })
