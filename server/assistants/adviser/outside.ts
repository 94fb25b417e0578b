/** What no record of the shop can answer. It is said who knows it. */
import { answer } from '../assistant/answer'
import { districtOf } from '../assistant/asker'
import { newConversation } from '../assistant/conversations'
import { townOf } from '../assistant/find/town'
import type { Abilities } from './ability'
import { asWritten } from './fixed'
import type { Question } from './question'

const MOST = 2

/** What the town has, the residents' assistant knows. */
function tellTown({ store, shop, words }: Question): string {
  const { latitude, longitude } = shop
  const place = latitude && longitude ? { latitude, longitude } : undefined
  const { shops = [], services = [] } = answer({ store, town: townOf(store), now: new Date(), place, district: districtOf(shop), offers: [] }, words, newConversation())
  const found = [
    ...shops.filter(({ id, phone }) => id !== shop.id && phone).map(({ name, phone, hours }) => `${name}（电话${phone}${hours ? `，${hours}` : ''}）`),
    ...services.map(({ title, contactName, contactPhone }) => `街坊${contactName}（${title}${contactPhone && `，电话${contactPhone}`}）`),
  ].slice(0, MOST)
  return found.length ? `可以找${found.join('，或者')}。` : '镇上登记的店里没有合适的。可以在社区发个帖子问问街坊。'
}

/** Heard so that they aren't taken for something else: to these they say that they can't, and where else to ask. */
export const outside = {
  townService: { answer: tellTown },
  ...asWritten('outside', 'none'),
} satisfies Abilities
