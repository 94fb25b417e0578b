/** What a line on a menu, a price list or a tag says: names and prices, each with its own place. */
import { numberOf } from '../hearing/numbers'
import type { Line, Place } from './lines'

export interface Name extends Place { text: string; sure: number }
export interface Price extends Place {
  sure: number
  /** In yuan; none where it can't be read, or changes every day. */
  yuan?: number
  unit?: string
  minutes?: number
  /** What it is for: "大份", "60分钟", "会员价". */
  label?: string
  /** Nothing but its place says that this number is a price. */
  isBare?: boolean
  /** It may also be the end or the beginning of this name. */
  within?: Name
}

const UNIT = '份|个|碗|盘|锅|杯|瓶|袋|盒|公斤|千克|斤|克|条|只|件|罐|桶|包|支|双|套|串|笼|张|把|扎|听|枚|次|位|平米|壶|例|块|台|人|卷|提|板|束|盆|扇'
const FIGURE = '\\d{1,5}(?:\\.\\d{1,2})?'
const CHINESE = '[一二两三四五六七八九十百][零一二三四五六七八九十百]*'
const MONEY = new RegExp([
  `(?<sign>¥\\s*)?(?<figure>${FIGURE}|${CHINESE}(?=元|块|圆))\\s*(?<yuan>元|块钱?(?!装)|圆)?起?(?:\\s*[/每一]\\s*(?:(?<unit>${UNIT})|(?<minutes>\\d+)\\s*(?:分钟|min)))?`,
  '(?<open>时价|面议|另议)',
].join('|'), 'g')
const BARE = new RegExp(`^(${FIGURE})(?:\\.-?|-|起)?(?:/(${UNIT}))?$`)
const SOLD_BY = new RegExp(`单位[:\\s]*(${UNIT})`)

const PORTIONS = `(?:特大|超大|大|中|小|例|半|整|单人|双人)(?:${UNIT})`
const PORTION = new RegExp(PORTIONS, 'g')
const SEVERAL_SIZES = new RegExp(`^(?:${PORTIONS}\\s*){2,}$`)
const SIZES = `${PORTIONS}|轿车|小车|suv|越野车?|商务车|短发|中发|长发|成人|儿童|常温`
/** Which price counts: what everybody pays today, before what is struck through; what only members pay never does. */
const ROLES = ['特价|现价|促销价?|活动价|优惠价|惊爆价|抢购价', '(?:零售|售|单|标准)?价格?|元', '原价|市场价|门市价|挂牌价', '.员价?|vip价?|卡价']
export const MEMBERS_ONLY = 3
const LABEL = new RegExp(`(?:^|[\\s/、,，])(${SIZES}|${ROLES.join('|')})[:\\s]*$|(${PORTIONS})[:\\s]*$`, 'i')

const alone = (words: string) => new RegExp(`^(?:${words})$`, 'i')
const [size, unit, roles] = [alone(`${SIZES}|特大|大|中|小|热|冰|[sml]|x+l`), alone(UNIT), ROLES.map(alone)]
export const isSize = (text = '') => size.test(text)
/** "/袋" behind a price. */
export const isUnit = (text: string) => unit.test(text)
export const roleOf = (text = '') => roles.findIndex(role => role.test(text))

/** Never the name of something on sale: addresses, notes, words of another script alone. */
const OTHER = /标价签|价目|电话|手机|热线|地址|扫码|wifi|微信|营业|产地|等级|条码|保质期|生产|配料|贮存|桌号|人数|日期|仅供参考|时间[:：]|售完|有限|谢绝|欢迎|本店|外卖|订餐|免费|取衣|遗失|承接|预定|预订|\d{7,}|^[a-z\s.,'&-]+$/i
export const isGoods = (text: string) => !OTHER.test(text)

export const plain = (text: string) => text
  .replace(/(?![，；！？])[！-～]/g, letter => String.fromCharCode(letter.charCodeAt(0) - 0xfee0))
  .replace(/￥|[YVK](?=\s*\d)|^x(?=\d)/g, '¥').replace(/[—–]/g, '-').replace(/[…·.]{3,}/g, ' ').trim()

/** "十二三" or "一十五" is nothing that anybody writes: a letter was misread. */
const COUNTED = /^(?:[一二两三四五六七八九]百(?:零|一十)?)?(?:[二三四五六七八九]?十)?[一二两三四五六七八九]?$/
const widthOf = (text: string) => [...text].reduce((width, letter) => width + (letter > '\u2e80' ? 2 : 1), 0)

/** "羊肉串3元/串" is a name and its price, "大碗18元/小碗16元" two prices, "¥13珍珠奶茶" may be the price of the name before it. */
export function partsOf(line: Line): { names: Name[]; prices: Price[] } {
  const whole = plain(line.text)
  const text = whole.replace(/^(?:品名|名称|货名|商品名称)[:\s]+/, '').replace(/(?<=.)\s*(?:计价单位|单位|产地|等级)[:\s].*/, '')
  const names: Name[] = []
  const prices: Price[] = []
  const { sure } = line
  const placeOf = (from: number, to: number): Place => {
    const [start, end] = [from, to].map(at => widthOf(text.slice(0, at)) / widthOf(text))
    const between = (low: number, high: number) => [low + start * (high - low), low + end * (high - low)]
    const [left, right] = line.isUpright ? [line.left, line.right] : between(line.left, line.right)
    const [top, bottom] = line.isUpright ? between(line.top, line.bottom) : [line.top, line.bottom]
    return { left, right, top, bottom, height: line.height }
  }
  const addName = (from: number, to: number) => {
    const name = text.slice(from, to).replace(/^[\s/、,，:]+|[\s/、,，:.]+$/g, '')
    if (name) names.push({ ...placeOf(from, to), text: name, sure })
  }

  // "产地:湖北 单位:袋"
  const soldBy = SOLD_BY.exec(whole)?.[1]
  if (soldBy) names.push({ ...placeOf(0, text.length), text: soldBy, sure })
  /** Figures lie on their side in upright writing, and are misread. */
  const yuanOf = (figure: string) => (/\d/.test(figure) ? !line.isUpright : COUNTED.test(figure)) ? numberOf(figure) : undefined

  // "中杯 大杯" stands on top of two columns.
  if (SEVERAL_SIZES.test(text)) {
    for (const found of text.matchAll(PORTION)) addName(found.index, found.index + found[0].length)
    return { names, prices }
  }
  const bare = BARE.exec(text)
  if (bare) return { names, prices: [{ ...placeOf(0, text.length), sure, yuan: yuanOf(bare[1]), unit: bare[2], isBare: !bare[2] }] }
  if (!isGoods(text) && !isSize(text)) return { names, prices }

  let from = 0
  for (const found of text.matchAll(MONEY)) {
    const { sign, figure, yuan, unit, minutes, open } = found.groups!
    const before = text.slice(from, found.index)
    const label = LABEL.exec(before)
    if (!sign && !yuan && !open && roleOf(label?.[1]) < 0) continue
    const end = found.index + found[0].length
    // "q.8元" was "9.8元", "¥7q" was "¥79", and "158-258元" depends: half a number is worse than none.
    const isBroken = !sign && /[a-z\d.,]$|(?<![\u4e00-\u9fff])[A-Z]$|\d\s*[-~至]\s*$/.test(before) || /^[a-z\d.]|^\s*[-~至]\s*\d/i.test(text.slice(end))
    addName(from, from + (label?.index ?? (isBroken ? before.search(/[\s\da-z.,~至-]*$/i) : before.length)))
    prices.push({
      ...placeOf(found.index, end), sure, label: label?.[1] ?? label?.[2], unit, minutes: Number(minutes) || undefined,
      yuan: isBroken || open ? undefined : yuanOf(figure),
    })
    from = end
  }
  addName(from, text.length)
  if (!prices.length && names.length) {
    // "9牛肉面" may be the neighbour's price with a name, "牛肉面 9" a name with its own, "七喜2" neither: the page tells.
    const [, first, last] = /^([1-9]\d{0,2}(?:\.\d)?)\s*[\u4e00-\u9fff]{2}|[\u4e00-\u9fff]{2}\s*(\d{1,3}(?:\.\d)?)$/.exec(text) ?? []
    if (first) prices.push({ ...placeOf(0, first.length), sure, yuan: Number(first), isBare: true, within: names[0] })
    if (last) prices.push({ ...placeOf(text.length - last.length, text.length), sure, yuan: Number(last), isBare: true, within: names[0] })
  }
  return { names, prices }
}
