/** The chips under an answer, in the words of the phone. */
import { postPage } from '../../../../src/shared/post-page'
import type { ChatSuggestion } from '../../../../src/types/chat'
import type { Product } from '../../../catalog/products/tables'
import type { Shop } from '../../../catalog/shops/tables'
import type { Post } from '../../../messaging/community/tables'
import type { openOffers } from '../../../promotion/offers/open'

export type Offer = ReturnType<typeof openOffers>[number]

export const askButton = (text: string, query = text): ChatSuggestion => ({ text, query, display_type: 2 })
export const opens = (text: string, route: string): ChatSuggestion => ({ text, link_value: route, display_type: 1 })
export const opensPost = (text: string, { id, type }: Post) => opens(text, `/${postPage(type)}?id=${id}`)
export const calls = (whom: string, phone: string): ChatSuggestion => ({ text: `打给${whom}`, action: 'call_service', params: { phone }, display_type: 2 })
/** None where it left no number. */
export const callShop = ({ name, phone }: Shop) => phone ? [calls(name, phone)] : []
/** Somebody in danger has no eye for small chips. */
export const callsHelp = (whom: string, phone: string): ChatSuggestion => ({ ...calls(whom, phone), urgent: true })
/** The page of a service at home asks for the day and tells the price. */
export const booksAtHome = ([service]: Product[]) => service ? [opens(`预约${service.name}`, `/pages/mall/product-home-service?id=${service.id}&merchantId=${service.shopId}`)] : []
export const claims = (offer: Offer): ChatSuggestion => ({ ...offer, text: `领${offer.title}`, isAd: true, display_type: 3 })

export const offersAt = ({ id }: Shop, { offers }: { offers: Offer[] }) => offers.filter(({ business_id }) => business_id === id)

/** Names the chip that claims: pictures may stand between these words and it. */
export function toClaim([first, ...others]: Offer[]): string {
  const chip = `“${claims(first).text}”`
  return others.length ? `想要哪个就点它的按钮，比如${chip}。` : `点${chip}就能领。`
}
