/** Which kinds and sizes of a thing a sentence chooses, and which paid extras: "升到八寸，再插个生日牌". */
import { literally } from '../../../../src/shared/literally'
import type { ProductChoice } from '../../../catalog/products/tables'
import { packsOf } from '../find/prices'
import type { Extra, Wanted, Ware } from '../find/wares'
import { inFigures, SIZE, UNIT } from './counts'
import { placed, type Places, placesOf, without } from './places'

const ENOUGH = 2

/** Its end says what it is, or that it is put on: no birthday alone asks for a sign on the cake. Who has an egg added names no more than that. */
function isExtra(name: string, places: Places, text: string): boolean {
  const last = name.at(-1)!
  // 牛肉粉 is a bowl of its own, and no 牛肉 on the noodles.
  if (places.size && /^[面粉饭汤锅包]/.test(text.slice(Math.max(...places) + 1))) return false
  return places.size >= ENOUGH && text.includes(last) || new RegExp(`[加带放][^ ]{0,2}${literally(last)}(?!面)`).test(text)
}

export function extrasIn({ addons }: Pick<Ware, 'addons'>, sentence: string): { extra: Extra; places: Places }[] {
  let text = sentence
  return addons.flatMap(extra => {
    const name = inFigures(extra.name)
    const places = placesOf(name, placed(text), text)
    if (!isExtra(name, places, text)) return []
    const isOnce = places.size > 0 && /1[个份]$/.test(text.slice(0, Math.min(...places))) && !/[都每各]/.test(text)
    text = without(text, places)
    return [{ extra: { ...extra, isOnce }, places }]
  })
}

const PARTS = new RegExp(`[\\d.]+${UNIT}|[^\\d ]{2,}`, 'g')
const PACKS = /(\d+)[个份袋箱包盒回次]$/

/** Eggs are counted in 枚 on the shelf, and in 个 by people; 紫色 is 紫色系. */
const sayingOf = (part: string) => new RegExp(`(?<![\\d.a-z])${literally(part).replace('枚', '[枚个]').replace(/(?<=..)系$/, '').replace('整箱', '[1一整]箱')}`)

const placeIn = (value: string, text: string) => Math.max(-1, ...(inFigures(value).match(PARTS) ?? []).map(part => text.search(sayingOf(part))))

/** The kinds that are named, where, and how many of each. */
export function specsIn({ specs }: Pick<Ware, 'specs'>, text: string): { spec: ProductChoice; at: number; packs: number }[] {
  const named = specs.flatMap(spec => {
    const places = spec.name.split(' ').map(value => placeIn(value, text)).filter(at => at >= 0)
    const at = Math.max(...places)
    return places.length ? { spec, at, packs: Number(PACKS.exec(text.slice(0, at))?.[1] ?? 1), said: places.join() } : []
  })
  // "大杯" alone is the first of 大杯 冰 and 大杯 热, and "大杯热的" no 中杯 热.
  const most = Math.max(...named.map(({ said }) => said.split(',').length))
  return named.filter(({ said }, place) => said.split(',').length === most && named.findIndex(other => other.said === said) === place)
}

/** "整箱还是两个五斤的" names two kinds of one thing; "二十斤新米" may come in two bags of ten. */
export function ofSpecs(wanted: Wanted, text: string): Wanted[] {
  const { count, unit = '', ware } = wanted
  const isHeld = packsOf(ware).some(pack => pack.unit === unit) || ware.per === unit
  // Nobody washes 25 dogs of a pound, who comes for three hours is one, and "30枚的" is one box of thirty.
  const isSize = !isHeld && (SIZE.test(unit) || /小时|天/.test(unit)) || unit && ware.specs.some(({ name }) => inFigures(name).includes(`${count}${unit}`))
  if (isSize && count > 1) return ofSpecs({ ...wanted, count: 1, unit: undefined }, text)
  const said = specsIn(ware, text).map(({ spec, at, packs }) => ({ ...wanted, spec, at, count: packs, unit: undefined }))
  // "两桶大的"
  const large = said.length || ware.specs.length < 2 ? undefined : /([大小])(?:[瓶桶盒袋包份杯块])?的/.exec(text)?.[1]
  if (large) return [{ ...wanted, spec: ware.specs.at(large === '大' ? -1 : 0), unit: undefined }]
  if (said.length === 1 && !isHeld) return [{ ...said[0], count: count > 1 ? count : said[0].count }]
  return said.length > 1 ? said : [wanted]
}
