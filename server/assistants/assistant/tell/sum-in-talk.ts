/** One list is reckoned with: what this talk priced and chose, with what they add, leave out or count anew: "再来碗蛋酒", "豆皮不要了", "我家八扇呢". */
import { inYuan } from '../../../billing/money/amounts'
import type { Shop } from '../../../catalog/shops/tables'
import { peopleIn } from '../../../tools/hearing/conditions'
import { plainly } from '../../../tools/hearing/words'
import { RECENT, type Turn } from '../../talk/turn'
import type { Asker } from '../asker'
import { shopOf } from '../find/town'
import { type Wanted, type Ware, wareOfService, waresAt } from '../find/wares'
import { billIn } from '../hear/bill'
import { specsIn } from '../hear/choices'
import { inFigures, lastCount } from '../hear/counts'
import { shopsNamed } from '../hear/names'
import { isAsking } from '../hear/question'
import { waresLike, waresMeant } from '../hear/wanted'
import { needHeard } from '../hear/wishes'
import type { Answer } from '../reply'
import { meantIn } from '../thread'
import { total } from './besides'
import { FLOOR, tellBill } from './reckoning'
import { spendWords } from './shop-words'
import { callShop } from './suggestions'

/** What follows comes on top of the list. */
const MORE = /再|[也还]要|搭|配|(?<!要)加(?!钱|[班盟入起])/
/** "米酒不要了", "青菜那个删了的话", "不要双人的" */
const REFUSED = /([^\s，,。]{1,8}?)的?(?:那[个份])?(?:(?<!要)不[要买]|去掉|删[掉了]?)了?(?:的话|吧)?(?=[\s，,。呢]|多少|一共|$)|(?:不[要买]|去掉|删掉)(?!钱)([^\s，,。]{1,8})/
/** "包子换成烧麦" */
const SWAPPED = /([^\s，,。把]{1,8}?)(?:那个)?换成?(?=[^\s，,。])/
/** "平时单买两杯" speaks of what was told. */
const SAME = /[呢咧]$/

/**
 * True once they said more than a bare name. A count of one tells nothing by itself, since that is
 * also the count when none was given.
 */
const isChosen = ({ count, unit, spec, extras }: Wanted) => count > 1 || unit !== undefined || spec !== undefined || extras.length > 0
/**
 * Compared by name and seller, so two objects for the same ware still match.
 */
const isSame = ({ ware: one }: Wanted, { ware: other }: Wanted) => one.name === other.name && one.seller === other.seller
const meantOn = (shelf: readonly Ware[], said: string) => waresMeant(shelf, said, needHeard(said)).wanted

/** In a shop what one thing alone is counted in is enough, or its size: "八扇呢", "500毫升的呢". */
function countedAlone(shelf: readonly Ware[], said: string): Wanted[] {
  // Only a single match will do: if two wares are counted in 扇, "八扇呢" doesn't say which, and
  // nothing is returned.
  const [one, ...others] = shelf.filter(ware => ware.per && ware.per === lastCount(said)?.unit || specsIn(ware, inFigures(said)).length)
  return one && !others.length ? meantOn([one], `${one.called.replace(/[（(].*/, '')} ${said}`) : []
}

/** The same thing in another size or number: "八扇呢", "三十个的". */
function again(one: Wanted, said: string): Wanted | undefined {
  // The ware's name, without its bracketed part, is put before their words, because "八扇呢" alone
  // names nothing.
  const [heard] = waresMeant([one.ware], `${one.ware.name.replace(/[（(].*/, '')}${said}`).wanted
  const now = heard && !isChosen(heard) ? { ...heard, ...lastCount(said) } : heard
  // What they left unsaid stays as it was: after two cups, a new size alone gives two cups of that
  // size. Extras add up, and words without any choice give undefined.
  return now && isChosen(now) ? { ...now, spec: now.spec ?? one.spec, extras: [...one.extras, ...now.extras], count: now.count > 1 ? now.count : one.count } : undefined
}

interface List { shop?: Shop; shelf: Ware[]; chosen: Wanted[]; /** A sum was told of it. */ isSum: boolean }

/** What the talk is about: the list that was added up, or the one thing that was priced. */
function listIn(asker: Asker, said: string, turns: Turn[]): List | undefined {
  // Asked twice, with their new words and with none, to tell what they mean now from what the talk
  // was about before.
  const [meant, first] = [said, ''].map(text => meantIn(asker, turns, text).told)
  const last = meant?.shop && meant.shop === first?.shop ? first : meant
  const summed = turns.slice(-RECENT).findLast(turn => turn.priced)?.priced
  // The earlier sum is used only while the talk is still at the shop of its first ware; after a
  // move to another shop it is dropped.
  const priced = !last || last.shop?.id === summed?.[0].ware.shopId ? summed : undefined
  if (!last && !priced) return undefined
  const shop = priced ? shopOf(asker.town, priced[0].ware.shopId) : last?.shop
  const service = asker.town.services.find(({ id }) => !shop && last?.shown?.list === 'services' && last.shown.id === id)
  const ofService = service && wareOfService(service)
  // Wares of the old list that come from other shops are kept on the shelf beside this shop's own,
  // so they can still be named.
  const shelf = [...priced?.map(({ ware }) => ware).filter(({ shopId }) => shopId !== shop?.id) ?? [], ...shop ? waresAt(asker, [shop]) : ofService ? [ofService] : []]
  // One product may stand on the shelf more than once; the first that isn't a card is taken, with
  // a count of one to start from.
  const told = shelf.filter(({ product, isCard }) => !isCard && product === last?.product).slice(0, 1).map((ware): Wanted => ({ ware, count: 1, extras: [], at: 0 }))
  // Without a sum the one thing told is the list, in the size or number of the last question if
  // that held one.
  const chosen = priced ?? told.map(one => last?.shown?.id === first?.shown?.id && again(one, turns.at(-1)!.question) || one)
  return { shop, shelf, chosen, isSum: priced !== undefined }
}

export function sumInTalk(asker: Asker, said: string, turns: Turn[]): Answer | undefined {
  const list = listIn(asker, said, turns)
  // "安家茶那个十杯的卡省多少" is asked of another shop.
  if (!list || shopsNamed(asker.town, said).some(({ shop }) => shop !== list.shop)) return undefined
  const { shop, shelf, chosen, isSum } = list
  const swapped = SWAPPED.exec(said)
  // A swap needs both sides: what follows must be on the shelf and what goes must be in the list.
  // Otherwise the words are tried as a refusal.
  const isSwapped = swapped !== null && [meantOn(shelf, said.slice(swapped.index + swapped[0].length)), meantOn(chosen.map(({ ware }) => ware), swapped[1])].every(({ length }) => length)
  // Both patterns give the whole match first and then the words for what goes, so the same steps
  // serve a swap and a refusal.
  const [refusal = '', ...refused] = isSwapped ? swapped : REFUSED.exec(said) ?? []
  // The refusal is cut out so that the refused thing isn't heard as wanted: "包子换成烧麦" leaves only
  // 烧麦.
  const text = said.replace(refusal, ' ')
  const left = refused.flatMap(words => words ? waresLike(chosen.map(({ ware }) => ware), words, needHeard(words)).slice(0, 1) : [])
  // "再来碗蛋酒" asks no price, so the price question is added for it. A real question about something
  // else gets no such help and ends here.
  const bill = billIn(said) ?? (SAME.test(said) || !isAsking(plainly(said)) ? billIn(`${said}，多少钱`) : undefined)
  if (!bill || bill.wants.comparison) return undefined
  // "够按几次肩颈" after what is left on their card.
  bill.isOnCard ||= turns.at(-1)!.isOwn === true && /余额/.test(turns.at(-1)!.answer)
  const named = meantOn(shelf, text)
  const found = named.length ? named : countedAlone(shelf, text)
  // "五楼没电梯", said a moment ago.
  if (!FLOOR.test(bill.text)) bill.text += ` ${turns.slice(-RECENT).findLast(({ question }) => FLOOR.test(question))?.question ?? ''}`
  // "我卡里还剩多少" asks for no price.
  if (!found.length && bill.isOnCard && !/够|能/.test(said)) return undefined
  // When no ware was recognised, the words may give a new size or number for the last thing in the
  // list.
  const recounted = found.length || !chosen.length ? undefined : again(chosen.at(-1)!, text)
  const now = recounted ? [recounted] : found
  // Only words before the first ware count as "more". A swap counts too, so that the rest of the
  // list stays.
  const isMore = !recounted && now.length > 0 && (isSwapped || MORE.test(inFigures(text).slice(0, now[0].at)))
  const isAsked = billIn(said) !== undefined
  const people = peopleIn(bill.text) ?? 1
  // Nothing named and no sum yet: a shop of type 4 is reckoned by the head. The budget is shared
  // out, so 300 yuan among four is 75 each.
  const spent = shop?.type === 4 && !now.length && !isSum && (isAsked || billIn(turns.at(-1)!.question)) ? total(shop, { people, budget: bill.money && inYuan(bill.money) / people, fact: 'price' }) : ''
  if (spent) return { text: `${shop!.name}${spendWords(shop!)}，${spent}`, shops: [shop!], suggestions: callShop(shop!) }
  // A bare name without a price question, choice, addition or refusal is no change to the list and
  // is left to other answers.
  if (!isAsked && !isMore && !left.length && !now.some(isChosen)) return undefined
  // What was chosen stays so: "橙子跟葡萄一起" after five pounds of the first.
  const isChange = isSum && now.some(isChosen) && now.every(one => chosen.some(other => isSame(one, other)))
  // Things named now are taken out here because joined brings them back with their new count. In
  // the remaining cases kept is empty and the new list replaces the old.
  const kept = isMore || left.length || !now.length || recounted || isChange ? chosen.filter(one => !now.some(other => isSame(one, other))) : []
  const joined = now.map(one => {
    const before = chosen.find(other => isSame(one, other))
    if (!before) return one
    // "再来两碗" after one makes three in the size chosen before. Without "more" a new choice replaces
    // the old one, and a bare name keeps it.
    return isMore ? { ...before, count: before.count + one.count } : isChosen(one) ? one : before
  })
  const wanted = [...kept, ...joined].filter(({ ware }) => !left.includes(ware))
  // every holds for an empty now as well, so a list from which something was only left out is
  // still told as a list.
  return tellBill(asker, { ...bill, isList: isSum || isMore || now.every(isChosen) }, { wanted, missing: [] })
}
