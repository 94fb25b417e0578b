/** Reads what a merchant says of one thing that they sell: "红烧肉，大份38元，小份22元，按份卖". What they don't say stays absent. */
import { NUMBER, numberOf } from '../../tools/hearing/numbers'

export interface Described {
  name?: string
  /** In yuan. */
  price?: number
  /** A portion or a pack size. */
  spec?: string
  /** Where there are several, each with its price. */
  sizes?: { name: string; price: number }[]
  unit?: string
  /** Whatever says none of the others. */
  description?: string
  minutes?: number
  /** The service comes to the customer, or they come to it. */
  place?: 'home' | 'shop'
  /** How far the service comes. */
  area?: string
}

const UNIT = '(?:份|个|碗|盘|锅|杯|瓶|袋|盒|公斤|千克|市?斤|克|条|只|件|罐|桶|包(?!邮)|支|双|套|串|笼|张|把|扎|听|枚|次|位|平米|平方)'
/** Whatever a price can be said for. In a name some of them mean other things: 大米. */
const PIECE = `(?:${UNIT}|两(?!${UNIT})|根|块|箱|捆|棵|颗|粒|朵|束|盆|筐|板|片|卷|对|头|米)(?!装)`
const FOR_ONE = '\\s*(?:每一?|一|(?<!\\d)1|[/／])'
/** 蛋糕一块15元 names a piece, 三块多 no price. */
const CURRENCY = '(?:元|块钱|块|圆)(?!多|\\s*\\d+(?:\\.\\d+)?元)'
/** The 五 of 六块五, but not of 十块五斤 and 十块五十个. */
const DIGIT = `(?:[一二三四五六七八九](?![十百])|\\d(?!\\d))(?!${PIECE})`

/** Each finds the first that counts and is taken out of the clause, so that the name remains. The order matters. */
const PER_HOUR = /每(?:个)?小时|(?:\/|一)(?:个)?小时/
const AREA = new RegExp(`(?:服务)?(?:范围|区域)?[是为：:]*\\s*(${NUMBER}(?:公里|千米|km)(?:以内|之内|范围内|内)?)|服务(?:范围|区域)[是为：:]*\\s*(.+)`, 'i')
const TIME = new RegExp(`(?:大约|时长|约|做|需要)?(${NUMBER}|半)(?:个)?(半)?(分钟|小时)`)
/** ¥38, 六块五, 两块三毛五; 八毛, where that is no name, as 八角 is. */
const SUM = [
  `[¥￥]\\s*(${NUMBER})(?:${CURRENCY})?`,
  `(${NUMBER})${CURRENCY}(${DIGIT}(?:[角毛](?:${DIGIT})?)?)?`,
  `(${NUMBER}(?:毛|角(?!\\s*$))(?:${DIGIT})?)(?=[分钱]|\\s*$|${FOR_ONE}${PIECE})`,
].join('|')
/** With what one gets for it, if that is said: 六块五一斤, 十块三斤. What a voucher is worth isn't what it costs. */
const MONEY = new RegExp(`(?<!面值\\d*)(?:${SUM})分?钱?(?:${FOR_ONE}(${PIECE})|\\s*(${NUMBER}${PIECE}))?`)
/** 块八一斤 is 一块八一斤. */
const UNSAID_ONE = new RegExp(`(?<![零一二两三四五六七八九十百千万几半\\d])块(?=${DIGIT}${FOR_ONE}${PIECE})`, 'g')
/** Without a currency. */
const BARE_SUM = '(?<![\\d.])\\d+(?:\\.\\d+)?|[一二两三四五六七八九]?[十百][零一二三四五六七八九十]*'
const BARE_MONEY_FOR_ONE = new RegExp(`(${BARE_SUM})${FOR_ONE}(${PIECE})$`)
/** Behind a word for the price, or alone at the end. */
const BARE_MONEY = new RegExp(`(?:价格|售价|单价|原价|卖|只要|仅需)[是为：:]*\\s*(${NUMBER})|(${BARE_SUM})$`)
/** 一斤六块五, but not 一对一只要18. */
const ONE_FOR_MONEY = new RegExp(`(?<![对合])[一每](?!块)(${PIECE})[\\s是卖要：:]*(?=${SUM}|(?:${BARE_SUM})$)`)
const SOLD_BY = new RegExp(`[按论]一?(${UNIT})(?:来)?[卖算售]?|(?:[/每]|一(?=${UNIT}$)|^一(?=[份碗盘杯瓶袋盒]))(${UNIT})`)
const PORTION = new RegExp(`(?:特大|超大|大|中|小|半|整|单人|双人)${UNIT}(?=$|[\\s\\d¥￥是卖：:一二两三四五六七八九十])|${NUMBER}(?:kg|g|ml|l|公斤|千克|斤|克|毫升|升|枚|片|寸|块装|支装|瓶装|包装|个装|只装)装?|[SMLX]+码`, 'i')
const FILLER = /^(?:我(?:们)?(?:店)?(?:里)?(?:想|要)?|请)?(?:帮我)?(?:创建|新建|新增|添加|上架|卖)?(?:一个|一道|一款)?(?:(?:商品|菜品|服务)?(?:名称|名字|叫做|叫)[是为：:]?)?/
const LEFT_OVER = /^[\s：:、/的]+|(?:[\s：:、/是卖]|\s(?:上门|到店))+$/g

/** Services have no sizes to choose from. */
export function readDescription(text: string, hasSizes = true): Described {
  let found: Described = {}
  const rest: string[] = []
  for (const clause of text.replace(UNSAID_ONE, '一块').split(/[，,。；;！!\n]+/).flatMap(eachPriced)) {
    const alone = readClause(clause.trim(), {})
    const [first, another] = [found, alone.found].map(sizeIn)
    if (hasSizes && first && another && !alone.left) {
      found.sizes = [...found.sizes ?? [first], another]
      continue
    }
    const read = readClause(clause.trim(), found)
    found = read.found
    if (read.left) rest.push(read.left)
  }
  const [name, ...further] = rest
  if (name) found.name = name
  if (further.length) found.description = further.join('，')
  return found
}

const sizeIn = ({ spec, price }: Described) => spec !== undefined && price !== undefined ? { name: spec, price } : undefined

/** "六块五毛二" are 6 yuan and the coins "五毛二". */
function sumOf(yuan = '', coins = ''): number {
  const [jiao, fen = ''] = coins.split(/[角毛]/)
  return Math.round(numberOf(yuan) * 100 + numberOf(jiao) * 10 + numberOf(fen)) / 100
}

/** "大杯18元中杯15元" tells two prices. */
function eachPriced(clause: string): string[] {
  const price = MONEY.exec(clause)
  const end = price ? price.index + price[0].length : 0
  return price && MONEY.test(clause.slice(end)) ? [clause.slice(0, end), ...eachPriced(clause.slice(end))] : [clause]
}

/** What is known with the clause, and what of it says none of that. A second size or price has no field: such a clause stays whole. */
function readClause(clause: string, known: Described): { found: Described; left: string } {
  const found = { ...known }
  let left = clause.replace(FILLER, '')
  let tellsMore = false
  const take = (pattern: RegExp, note: (parts: RegExpExecArray) => void) => {
    for (let parts = pattern.exec(left); parts?.[0]; parts = pattern.exec(left)) {
      note(parts)
      left = left.slice(0, parts.index) + ' ' + left.slice(parts.index + parts[0].length)
    }
  }
  const keep = <Field extends 'spec' | 'price'>(field: Field, value: Described[Field]) => {
    if (known.price !== undefined) tellsMore = true
    found[field] ??= value
  }
  if (left.includes('上门')) found.place ??= 'home'
  if (left.includes('到店')) found.place ??= 'shop'
  take(PER_HOUR, () => { found.minutes ??= 60 })
  take(AREA, ([, distance, place]) => { found.area ??= distance ?? place })
  take(TIME, ([, number, half, unit]) => {
    found.minutes ??= ((number === '半' ? 0.5 : numberOf(number)) + (half ? 0.5 : 0)) * (unit === '小时' ? 60 : 1)
  })
  take(ONE_FOR_MONEY, ([, unit]) => { found.unit ??= unit })
  take(MONEY, ([, marked, yuan = marked, change, coins = change, unit, size]) => {
    keep('price', sumOf(yuan, coins))
    if (size) keep('spec', size)
    found.unit ??= unit
  })
  if (found.price === undefined) take(BARE_MONEY_FOR_ONE, ([, price, unit]) => {
    found.price ??= numberOf(price)
    found.unit ??= unit
  })
  take(PORTION, ([portion]) => keep('spec', portion.replace(/(?<=[a-z])装$/i, '')))
  take(SOLD_BY, ([, by, per]) => { found.unit ??= by ?? per })
  if (found.price === undefined) take(BARE_MONEY, ([, named, last]) => { found.price ??= numberOf(named ?? last) })
  return tellsMore ? { found: known, left: clause } : { found, left: left.replace(/\s+/g, ' ').trim().replace(LEFT_OVER, '') }
}
