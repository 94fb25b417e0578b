/** What an answer names must stand in what was looked up, or in the talk. Sums may be new, for much is reckoned. */
import { PHONE } from '../../tools/language-model/hidden-phones'

/** No name has a comma, but what somebody may say or write does. */
const QUOTED = /“([^”，。？！]{2,})”/g
/** A sign that stands for no number; other gaps are to be filled in: "〔几〕成新". */
const LOST = /〔\s*电话[^〕]*〕/

export const phoneFault = (sentence: string, known: string): string | undefined =>
  LOST.test(sentence) || (sentence.match(PHONE) ?? []).some(phone => !known.includes(phone)) ? '里面的电话查不到' : undefined

/** Shops stand in quotes, as the model is told; those of the town are known without them. */
export function nameFault(sentence: string, known: string, shops: string[]): string | undefined {
  const named = [...shops.filter(name => sentence.includes(name)), ...Array.from(sentence.matchAll(QUOTED), ([, name]) => name)]
  const unknown = named.find(name => !known.includes(name))
  return unknown && `“${unknown}”查不到`
}
