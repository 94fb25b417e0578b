/** Which wares a sentence means, how many of each, of which kind and with what. The one that explains most of its words comes first, and no word means two. */
import { isThing, type Need } from '../../../tools/hearing/needs'
import type { Wanted, Ware } from '../find/wares'
import { extrasIn, ofSpecs } from './choices'
import { countOf } from './counts'
import { hearWares, type Kind, type Sentence } from './kinds'
import { placed, without, worksIn } from './places'
import { weigh, type Weighed } from './weighing'

/** Who has their hair dyed wants no cut, and who is locked out no copy of the key. */
function doneFor(weighed: Weighed[], { rest, need }: Sentence): Weighed[] {
  if (need?.verb !== '找') return weighed
  const doing = (works: string) => weighed.filter(({ ware }) => worksIn(ware.called).some(char => works.includes(char)))
  const [said, usual] = [rest, need.found.join()].map(doing)
  return [said, usual.concat(weighed.filter(({ ware }) => !worksIn(ware.called).length))].find(({ length }) => length) ?? weighed
}

/** What stands on the shelf of which they speak: "有些什么水果" names none by its name, and in a café toast is no coffee. */
function onShelf(weighed: Weighed[], kinds: Kind[]): Weighed[] | undefined {
  const [best] = weighed
  const kind = best && kinds.find(({ places, isWork }) => !isWork && [...best.places].every(place => places.includes(place)))
  return kind && [[kind.word], kind.found].map(words => weighed.filter(({ ware: { category } }) => words.some(word => category.includes(word)))).find(({ length }) => length)
}

/** All of which they may speak, the closest first: "有哪些汤". */
export function waresLike(all: readonly Ware[], sentence: string, need?: Need): Ware[] {
  const heard = hearWares(sentence, need)
  const words = placed(heard.rest)
  const weighed = doneFor(all.flatMap(ware => weigh(ware, words, heard) ?? []), heard).sort((a, b) => b.weight - a.weight || b.ware.rankedSales - a.ware.rankedSales)
  const [best] = weighed
  // Beside one that is named another of its kind isn't meant.
  const closest = weighed.filter(({ weight, isOfKind }) => weight > 0 && weight * (best.isOfKind ? 2 : 1.5) > best.weight && (best.isOfKind || !isOfKind))
  return (onShelf(weighed, heard.kinds) ?? closest).map(({ ware }) => ware)
}

export function waresMeant(all: readonly Ware[], sentence: string, need?: Need): { wanted: Wanted[]; /** What they want besides, and nobody sells by that name. */ missing: string[] } {
  const heard = hearWares(sentence, need)
  const { text } = heard
  let { rest } = heard
  const wanted: Wanted[] = []
  const taken = new Set<number>()
  // A city sells too much to look at all of it again for each thing.
  let likely = all
  for (;;) {
    const words = placed(rest)
    const weighed = likely.filter(ware => !wanted.some(one => one.ware === ware)).flatMap(ware => weigh(ware, words, { ...heard, rest }, wanted) ?? [])
    likely = weighed.map(({ ware }) => ware)
    const best = weighed.filter(({ isMeant }) => isMeant).sort((a, b) => b.weight - a.weight || b.ware.rankedSales - a.ware.rankedSales).at(0)
    if (!best) break
    const { ware, places, isOfKind } = best
    rest = without(rest, places)
    for (const place of places) taken.add(place)
    const extras = extrasIn(ware, without(text, taken))
    rest = without(rest, new Set(extras.flatMap(({ places }) => [...places])))
    wanted.push(...ofSpecs({ ware, isOfKind, at: Math.min(...places), extras: extras.map(({ extra }) => extra), ...countOf(text, places, ware) }, text))
  }
  const besides = onlyOfKind(all, wanted, { ...heard, rest })
  rest = without(rest, new Set(besides.flatMap(({ places }) => places)))
  const isMissing = ({ word, at }: { word: string; at: number }) => isThing(word) && /\d\S$/.test(text.slice(0, at))
  return {
    wanted: [...wanted, ...besides.map(({ one }) => one)].sort((a, b) => a.at - b.at),
    missing: wanted.length ? placed(rest).filter(isMissing).map(({ word }) => word) : [],
  }
}

/** "咖啡和蛋糕一起买": of what is only called by its kind the shop's bestseller counts. */
function onlyOfKind(all: readonly Ware[], wanted: Wanted[], { text, rest, kinds }: Sentence): { places: number[]; one: Wanted }[] {
  const isLeft = ({ places: [at], isWork, word }: Kind) => !isWork && rest[at] !== ' ' && !/^[店馆铺家]/.test(text.slice(at + word.length))
  return (wanted.length ? kinds.filter(isLeft) : []).flatMap(({ places, found }) => {
    const shelf = all.filter(({ isCard, shopId, category }) => !isCard && shopId === wanted[0].ware.shopId && found.some(word => category.includes(word)))
    const [ware] = shelf.toSorted((a, b) => b.rankedSales - a.rankedSales)
    const isNew = ware && !wanted.some(one => shelf.includes(one.ware))
    return isNew ? { places, one: { ware, isOfKind: true, at: places[0], extras: [], ...countOf(text, new Set(places), ware) } } : []
  })
}
