/** Something went wrong with what they bought, or they left something behind: whom to call. */
import type { Shop } from '../../../catalog/shops/tables'
import { footprints } from '../../../sales/footprints/tables'
import type { Question, Telling } from '../abilities/telling'
import type { Asker } from '../asker'
import { linesFor } from '../find/lines'
import { shopOf } from '../find/town'
import type { Answer } from '../reply'
import { myOrders } from '../tell/pages'
import { opens } from '../tell/suggestions'
import { callShops, isKnown, reach, shopsIn } from './shops'

/** Where they were, the latest first: it is mostly about that. */
const visited = (asker: Asker): Shop[] => isKnown(asker)
  ? asker.store.all(footprints, { memberId: asker.member.id }, { order: '-lastAt' }).flatMap(({ shopId }) => shopOf(asker.town, shopId) ?? [])
  : []

/** The shop that they speak of: those where they were come first. */
function shopMeant(asker: Asker, text: string): Shop | undefined {
  const [named] = isKnown(asker) ? shopsIn(asker, () => visited(asker).map(({ id }) => id))(text) : []
  return named && asker.town.shops.find(({ id }) => id === named.rows[0])
}

/** What shops promise whoever isn't content. */
const PROMISE = /包赔|照赔|赔两|包退|可换|返工|免费修|免费换|保修|不收钱|不合适就换/
function promiseOf(asker: Asker, shop: Shop): string {
  const promise = linesFor(shop, asker).find(({ text }) => PROMISE.test(text))
  return promise ? `店里写着“${promise.text}”。` : ''
}

/** Whoever names it then goes on with what they asked. */
const WHICH_SHOP = '是哪家店？说出店名，我把电话给你。'

/** The shop that it is about, with what it promises itself. */
function withPhone(asker: Asker, { text: question, shop: last }: Question, text: string): Answer {
  const shop = shopMeant(asker, question) ?? last
  const whom = shop ? `${reach(shop, asker)}。${promiseOf(asker, shop)}` : WHICH_SHOP
  return { text: `${text}\n${whom}`, suggestions: [...callShops([shop]), myOrders] }
}

/** What is always said, and whom to call. */
export const onShop = (text: string): Telling => (asker, question) => withPhone(asker, question, text)

/** The shops that they may speak of are a tap away. */
export const review = (text: string): Telling => (asker, { text: question }) => {
  const shop = shopMeant(asker, question)
  const shops = shop ? [shop] : visited(asker).slice(0, 3)
  return { text, suggestions: shops.map(({ id, name, logo }) => opens(`评价${name}`, `/pages/mall/review-create?business_id=${id}&business_name=${encodeURIComponent(name)}&business_logo=${encodeURIComponent(logo)}`)) }
}
