/** Whose things are asked about, and the shops that they are of: these stand where a merchant's tables have customers. */
import { type Found, searchAmong } from '../../../catalog/shops/search'
import { type Shop, shops } from '../../../catalog/shops/tables'
import { keptWith } from '../../../core/kept-with'
import { dayOf } from '../../../core/town-time'
import type { Member } from '../../../identity/accounts/tables'
import { isBroad, type Need, vocabulary } from '../../../tools/hearing/needs'
import { wordsIn } from '../../../tools/hearing/words'
import { dayText } from '../../records/aims'
import type { Named, PersonId } from '../../records/table'
import { type Asker, isIn } from '../asker'
import { closedNamed, shopsNamed } from '../hear/names'
import { hoursWords } from '../tell/shop-words'
import { callShop } from '../tell/suggestions'

export type Own = Asker & { member: Member }

/** Guests have nothing of their own yet. */
export const isKnown = (asker: Asker): asker is Own => asker.member !== undefined && !asker.member.guestDevice

/** "12月19日", "明年3月6日" */
export const dateText = (time: string): string => dayText(dayOf(time))

/** What they have of a shop stays theirs when it closes for good. */
export function shopName({ store }: Own, id?: number | null): string {
  const shop = store.find(shops, id ?? undefined)
  return shop ? `${shop.name}${shop.closed ? '（已停业）' : ''}` : '一家店'
}

/** "怀德路35号" */
export const streetOf = (store: Own['store'], id: number): string => (store.find(shops, id)?.address ?? '').replace(/^.*?[市县](?=.*区)|^.*区/g, '')

/** All tables ask for the same while a question is answered. */
const keep = keptWith<Found<Shop>[]>()

/** Those that write the word itself come first. */
const shopsWith = ({ store, town }: Pick<Asker, 'store' | 'town'>, word: string, { found }: Need): Found<Shop>[] =>
  keep(town, word, () => [[word], [word, ...found]].flatMap(words => searchAmong(store, 'shop', town.shops, [words])))

/** By its name, or by what it sells: "推拿花了多少" is asked of 松竹推拿. Those of `own` come first. */
export const shopsIn = ({ store, town, district }: Pick<Asker, 'store' | 'town' | 'district'>, own: () => (number | null | undefined)[]) => (text: string): Named<PersonId>[] => {
  const named = [...shopsNamed(town, text), ...closedNamed({ store, town }, text)].map(({ shop, called }) => ({ shops: [shop], called, at: text.indexOf(called) }))
  const rest = named.reduce((left, { called }) => left.replace(called, ' '), text)
  const sold = vocabulary().in(wordsIn(rest)).filter(({ word, means }) => word.length > 1 && !isBroad(means)).flatMap(({ word, means }) => {
    const mine = own()
    const found = shopsWith({ store, town }, word, means).filter(({ row }) => mine.includes(row.id) || isIn(row, district))
    const theirs = found.filter(({ row, weight }) => mine.includes(row.id) && weight * 2 >= found[0].weight)
    const known = theirs.filter(({ weight }) => weight === theirs[0].weight).map(({ row }) => row)
    const shops = known.length ? [...new Set(known)] : found.slice(0, 1).map(({ row }) => row)
    return shops.length ? [{ shops, called: word, at: text.indexOf(word) }] : []
  })
  // "喝几杯" speaks of no barbecue to whoever has a card of a café.
  const isOwn = ({ shops }: typeof sold[number]) => shops.some(({ id }) => own().includes(id))
  const all = [...named, ...sold.some(isOwn) ? sold.filter(isOwn) : sold]
  const isAgain = ({ shops }: typeof all[number], at: number) => all.findIndex(other => other.shops[0] === shops[0]) < at
  return all.map((one, at) => ({ called: one.called, at: one.at, name: isAgain(one, at) ? '' : nameOf(one.shops, one.called), rows: one.shops.map(({ id }) => id) }))
}

const nameOf = ([shop, ...others]: Shop[], called: string) => others.length ? called : `在${shop.name}`

export const callShops = (list: (Shop | undefined)[]) => [...new Set(list)].flatMap(shop => shop ? callShop(shop) : [])
/** "藕香人家，电话0715-5550106，现在开着" */
export const reach = (shop: Shop, { now }: Pick<Asker, 'now'>) => `${shop.name}，${shop.phone ? `电话${shop.phone}` : '没有留电话'}，${hoursWords(shop, now)}`
