/** What is on sale, from the lines of a menu, a price list or a shelf with tags. */
import { gap, inOneRow, type Line, median, middleOf, type Place } from './lines'
import { isSize, isUnit, MEMBERS_ONLY, type Name, partsOf, type Price, roleOf } from './wording'

/** What isn't sure stays out. */
export interface Goods { name: string; price?: number; spec?: string; unit?: string; minutes?: number; description?: string; /** Better look at it again. */ isDoubtful?: true }

const HEADING = /^(?:菜名|菜品|品名|品种|名称|商品|饮品|项目|服务项目|服务|序号|编号|数量|单位|规格|时长|时间|备注|价格|单价|元)$/
const SECTION = /^.{0,4}(?:类|系列|专区)$|^(?:凉菜|热菜|冷菜|主食|汤羹?|酒水|饮料|饮品|小吃|特色菜|招牌菜|家常菜|素菜|荤菜|小菜|面食|甜品|点心|必点菜?|下饭菜|海鲜|烧烤|锅底|配菜|套餐|推荐)$/
const MINUTES = /[(（]?(\d+)\s*(分钟|min|小时)[)）]?/i
const AMOUNT = /\s*[(（]?((?:\d+(?:\.\d+)?|[一二两三四五六七八九十])\s*(?:kg|g|ml|m1|l|公斤|千克|斤|克|毫升|升|枚|片|包|粒|只|个|块|支|瓶|卷|抽)装?(?:[*x×]\d+\S?)?|(?:大|中|小|半|整|例)(?:份|碗|杯|盘))(?:\/(.))?[)）]?$/i
const PRINT = /[\u4e00-\u9fff]/g

function minutesIn(text = ''): number | undefined {
  const [, time, unit] = MINUTES.exec(text) ?? []
  return time ? Number(time) * (unit === '小时' ? 60 : 1) : undefined
}

/** Where the name stands, seen from its price, and how far; nothing when it isn't there. */
const sides = {
  left: (price: Place, name: Place) => inOneRow(price, name) && name.left < price.left ? along(price, name) : undefined,
  right: (price: Place, name: Place) => inOneRow(price, name) && name.left > price.left ? along(price, name) : undefined,
  above: onTag,
  below: (price: Place, name: Place) => gap(price, name) < 2 * name.height ? below(name, price, 10) : undefined,
}
/** Where two sides fit nearly as well, the usual one holds. */
const usual = { left: 1, right: 0.95, above: 0.9, below: 0.8 }
/** What stands exactly beside comes before what stands a little lower, such as a description. */
const along = (one: Place, other: Place) => gap(one, other) + 8 * Math.abs(middleOf(one) - middleOf(other))
const behind = (one: Place, other: Place) => inOneRow(one, other) && other.left > one.left && gap(one, other) < 4 * one.height ? gap(one, other) : undefined
/** On a tag the name often stands in the upper left corner, and its price in the lower right one. */
function onTag(price: Place, name: Place): number | undefined {
  const aside = gap(price, name)
  const far = aside < (price.left > name.left ? 5 : 0.5) * name.height ? below(price, name, 3.5) : undefined
  return far === undefined ? undefined : far + aside
}
function below(low: Place, high: Place, most: number): number | undefined {
  const far = low.top - high.bottom
  return middleOf(low) > middleOf(high) && !inOneRow(low, high) && far < most * high.height ? Math.max(far, 0) : undefined
}

function nearest<One, Other>(one: One, others: Other[], distance: (one: One, other: Other) => number | undefined): Other | undefined {
  let [best, least]: [Other | undefined, number] = [undefined, Infinity]
  for (const other of others) {
    const far = distance(one, other) ?? Infinity
    if (far < least) [best, least] = [other, far]
  }
  return best
}

export function goodsOn(lines: Line[]): Goods[] {
  const parts = lines.map(partsOf)
  const words = parts.flatMap(({ names }) => names)
  const labels = words.filter(({ text }) => isSize(text) || roleOf(text) >= 0 || HEADING.test(text))
  const times = words.filter(({ text }) => text.replace(MINUTES, '') === '')
  const amounts = words.filter(word => !labels.includes(word) && !times.includes(word) && word.text.replace(/^规格[:\s]*/, '').replace(AMOUNT, '') === '')
  // What is less sure was a picture or a shadow.
  const names = words.filter(word => word.sure > 0.5 && ![labels, times, amounts].some(list => list.includes(word)) && (word.text.match(PRINT)?.length ?? 0) > 1 && !/[:%]/.test(word.text))
  const priced = pair(names, withoutCounting(parts.flatMap(({ prices }) => prices)))

  // A table's prices are named by the words on top of their columns, which may stand close together.
  const headings = new Set<Name>()
  for (const price of [...priced.values()].flat()) {
    if (price.label) continue
    const heading = nearest(price, [...labels, ...times], (low, high) => gap(low, high) < low.height && !inOneRow(low, high) && middleOf(high) < middleOf(low)
      ? low.top - high.bottom + Math.abs(low.left + low.right - high.left - high.right) / 2 : undefined)
    if (heading) headings.add(heading)
    price.label = heading?.text
  }
  const units = words.filter(({ text }) => isUnit(text))
  for (const [name, its] of priced) {
    const between = (price: Place, unit: Place) => inOneRow(price, unit) && unit.left > name.right && unit.right < price.left ? gap(price, unit) : undefined
    for (const price of its) price.unit ??= (nearest(price, units, between) ?? nearest(price, units, (one, other) => behind(one, other) ?? onTag(one, other)))?.text
  }
  for (const name of unpriced(names, priced)) if (![...headings].some(heading => inOneRow(name, heading))) priced.set(name, [])

  const typical = median([...priced.keys()].map(({ height }) => height)) ?? 0
  const smaller = names.filter(name => !priced.has(name) && name.height < typical * 0.9 && !SECTION.test(name.text))
  /** What stands behind a name or right below it tells more of it. */
  const beside = (name: Name, list: Name[]) => nearest(name, list.filter(({ sure }) => sure > 0.7), (one, other) => inOneRow(one, other)
    ? nearest(other, [...priced.keys()], sides.left) === one ? gap(one, other) : undefined
    : gap(one, other) < one.height / 2 ? below(other, one, 1.2) : undefined)?.text

  return inReadingOrder([...priced.keys()]).flatMap(name => {
    let { text } = name
    const take = (pattern: RegExp) => {
      const found = pattern.exec(text)
      if (found) text = text.replace(found[0], '').trim()
      return found
    }
    take(/^(?:\d{1,3}\s*[.、)]|0\d)\s*/)
    const time = minutesIn(take(MINUTES)?.[0] ?? beside(name, times))
    const [, amount, per] = take(AMOUNT) ?? AMOUNT.exec(beside(name, amounts) ?? '') ?? []
    take(/(?<=[\u4e00-\u9fff]{2}\s*)(?:[a-z'&-]+\s+[a-z'&\s-]+|[a-z]{7,})$/i)
    const remark = take(/[(（]([^()（）]{2,})[)）]?$/)?.[1] ?? beside(name, smaller)
    return thatCount(priced.get(name)!).map(({ yuan, unit, minutes, label = '', sure = 0, isBare }): Goods => {
      const price = yuan && sure > (isBare ? 0.9 : 0.7) ? yuan : undefined
      return {
        name: text, price, unit: unit ?? per, description: remark,
        spec: isSize(label) ? label : amount?.replace(/m1$/, 'ml'),
        minutes: minutesIn(label) ?? time ?? minutes,
        ...(!price || name.sure < 0.85) && { isDoubtful: true },
      }
    })
  })
}

/** 1, 2, 3 … from top to bottom are no prices. */
function withoutCounting(prices: Price[]): Price[] {
  const counts = (column: Price[]) => column.length > 3 && column.every(({ isBare, yuan }, at) => isBare && yuan === column[0].yuan! + at)
  return prices.filter(price => !counts(prices.filter(other => gap(other, price) < price.height).sort((one, other) => one.top - other.top)))
}

/** On one photo all prices stand on the same side of their names: the side that gives most names a price holds. */
function pair(names: Name[], prices: Price[]): Map<Name, Price[]> {
  /** An unread name hands its price to nobody else: on its way to the left a price crosses no other column. */
  const crosses = (price: Price, name: Name) => names.filter(other => other.left > name.right && other.right < price.left
    && Math.abs(middleOf(other) - middleOf(price)) < 5 * other.height && Math.abs(other.height / name.height - 1) < 0.3 && !SECTION.test(other.text)).length > 1
  let best = new Map<Name, Price[]>()
  let most = 0
  for (const [side, distance] of Object.entries(sides) as [keyof typeof sides, typeof sides.left][]) {
    const found = new Map<Name, Price[]>()
    for (const price of prices) {
      const name = nearest(price, names, distance)
      if (name && !(side === 'left' && crosses(price, name))) found.set(name, [...found.get(name) ?? [], price])
    }
    if (found.size * usual[side] > most) [best, most] = [found, found.size * usual[side]]
  }
  for (const [name, its] of best) {
    const real = its.filter(({ within }) => !within)
    if (real.length) best.set(name, real)
    else for (const { within, yuan } of its) within!.text = within!.text.replace(new RegExp(`^${yuan}|${yuan}$`), '').trim()
  }
  return best
}

/** Names among priced ones whose own price couldn't be read. */
function unpriced(names: Name[], priced: Map<Name, Price[]>): Name[] {
  const known = [...priced.keys()]
  const typical = median(known.map(({ height }) => height)) ?? 0
  return names.filter(name => {
    const isAlike = Math.abs(name.height / (known.find(other => inOneRow(name, other))?.height ?? typical) - 1) < 0.2
    if (priced.has(name) || !isAlike || SECTION.test(name.text) || /[,，、。!+]/.test(name.text)) return false
    const inColumn = (list: Name[]) => list.filter(other => Math.abs(other.left - name.left) < name.height)
    const far = inColumn(known).map(other => middleOf(other) - middleOf(name))
    const [high, low] = [Math.min(...far.filter(down => down < 0).map(Math.abs)), Math.min(...far.filter(down => down > 0))]
    // What hugs the name above it, describes it.
    if (high < 0.75 * low && high < 2 * name.height) return false
    const inRow = known.filter(other => inOneRow(name, other)).length
    return high < Infinity && low < Infinity || inRow > 1 || inRow > 0 && inColumn(names).length > 2
  })
}

/** Sizes are goods of their own; of the other prices one counts. */
function thatCount(prices: Price[]): Partial<Price>[] {
  const isOfSize = ({ label = '' }: Price) => isSize(label) || minutesIn(label) !== undefined
  // One size's own heading may be lost.
  if (prices.some(isOfSize)) return prices.filter(price => !price.label || isOfSize(price))
  // Below other headings, such as "数量", stand no prices, unless they say "元" themselves.
  const rank = ({ label, isBare }: Price) => label && (isBare || roleOf(label) >= 0) ? roleOf(label) : 1
  const [first, second] = prices.filter(price => rank(price) >= 0 && rank(price) < MEMBERS_ONLY).sort((one, other) => rank(one) - rank(other))
  // "38 28" without a word for either: the merchant knows, nobody else.
  return [!first || second && rank(first) === rank(second) && first.yuan !== second.yuan ? {} : first]
}

/** Row by row, in each from the left. */
function inReadingOrder(names: Name[]): Name[] {
  const rows: Name[][] = []
  for (const name of [...names].sort((one, other) => middleOf(one) - middleOf(other))) {
    const row = rows.at(-1)
    if (row && inOneRow(row.at(-1)!, name)) row.push(name)
    else rows.push([name])
  }
  return rows.flatMap(row => row.sort((one, other) => one.left - other.left))
}
