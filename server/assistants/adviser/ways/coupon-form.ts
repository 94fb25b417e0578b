/** A coupon as somebody wants it, field by field as its page asks: "满30减5，每人限领一张，元旦三天". */
import { dayOf, endOfMonth } from '../../../core/town-time'
import { NUMBER, numberOf } from '../../../tools/hearing/numbers'
import { dayText } from '../../records/asks'
import { termsIn, UNTIL } from '../fixed/terms'
import type { Question } from '../question'
import { LETTER } from './customers'

export const COUPONS = '在商户中心点“优惠券”那一格'
const N = `(${NUMBER})`

/** "八五折" and "85折" are 8.5. */
function rateOf(said: string): number {
  const rate = /^[一二三四五六七八九]{2}$/.test(said) ? numberOf(said[0]) * 10 + numberOf(said[1]) : numberOf(said)
  return rate > 10 ? rate / 10 : rate
}

/** The kinds of coupon, and what the page asks of each. */
const kinds: [said: RegExp, fields: (...numbers: string[]) => string][] = [
  [/第[二2][杯份件个]半价/, () => '选“折扣券”，“折扣”填7.5，“门槛金额”填两份的价钱'],
  [/半价/, () => '选“折扣券”，“折扣”填5'],
  [new RegExp(`[满到够]${N}[元块]?(?:钱)?的?[，, ]?(?:就|立|可以)?减${N}`), (least, off) => `选“满减券”，“满减金额”填${numberOf(off)}，“门槛金额”填${numberOf(least)}`],
  [new RegExp(`(?<!几|多少)${N}折`), rate => `选“折扣券”，“折扣”填${rateOf(rate)}`],
  [/折/, () => '选“折扣券”，八折就填8，八八折填8.8'],
  [/满减/, () => '选“满减券”，“满减金额”填减多少，“门槛金额”填买满多少'],
  [/[送赠]一?[杯份瓶个碗件]|[买满]\S{1,3}[送赠]|免费|免单|兑换|礼品/, () => '选“礼品券”，写清楚送什么、什么条件能用'],
  [new RegExp(`(?:减|抵|便宜|优惠|少收)${N}(?:元|块|$)|${N}[元块]钱?的?\\S{0,3}券`), (off, worth) => `选“代金券”，面值填${numberOf(off ?? worth)}`],
  [/代金|抵[扣用]|现金券/, () => '选“代金券”，填面值'],
]

const LEAST = new RegExp(`[满到够]${N}[元块]?(?:钱)?(?![\\d零一二两三四五六七八九十百千万元块点月号]|.{0,3}减|的(?:会员|客|人))`)
const PIECES = new RegExp(`(?:限量|一共|总共|只[发放做有]|前|[做发])${N}[张份个](?!人)`)
const ONLY_FOR_GOODS = /只能?买|指定(?:商品|分类)|限买/
const BEGINS = /开始|起(?=[用领，,]|$)|以后|过后|才能/
const LASTS = /(?:[搞做限只]|有效).{0,4}天|天.{0,2}有效/
const TO = /给(所有|全部|每|大家)?([^，,的]{0,8}(?:的人|的客人|的会员|客人|会员|[老新熟]客|顾客|人))/

/** "从1月1日开始", "只填12月25日" */
function periodIn({ words, said: { days } }: Question): string | undefined {
  if (/月底/.test(words)) return `有效期选“固定时间段”，从${dayText(dayOf())}到${dayText(endOfMonth(dayOf()))}`
  const day = days.find(({ ahead }) => ahead.to >= dayOf())?.ahead
  if (!day || day.name.endsWith('内') && !LASTS.test(words)) return undefined
  const [from, to] = [day.from, day.to].map(dayText)
  return `有效期选“固定时间段”，${UNTIL.test(words) ? `从${dayText(dayOf())}到${to}` : BEGINS.test(words) ? `开始选${from}` : from === to ? `开始和结束都选${from}` : `从${from}到${to}`}`
}

/** Where one makes it, with all filled in that they have named, and how it reaches whom they mean. */
export function couponForm(asked: Question): string {
  const { words, goods } = asked
  const kind = kinds.flatMap(([said, fields]) => { const found = said.exec(words); return found ? fields(...found.slice(1)) : [] })[0]
  const [least, pieces] = [LEAST, PIECES].map(said => numberOf(said.exec(words)?.[1] ?? '零'))
  const { each, people, near } = termsIn(asked)
  const period = periodIn(asked)
  const fields = [
    kind ?? '选满减、折扣、代金或礼品券', least && !kind?.includes('门槛') && `“门槛金额”填${least}`,
    ONLY_FOR_GOODS.test(words) && `“使用范围”选“指定商品”${goods ? `，勾上${goods.rows.map(({ name }) => name).join('、')}` : '或“指定分类”'}`,
    each && `“每人限领”填${each}`, pieces > 1 && `“发行总量”填${pieces}`, period,
  ].filter(Boolean)
  const left = [pieces < 2 && '数量', !period && '有效期'].filter(Boolean).join('和')
  const [, all, whom = people] = TO.exec(words) ?? []
  return `${COUPONS}，右上角“+”：${fields.join('，')}${left && `，再填${left}`}。${whom && !near ? `建好后${LETTER}，选${all ? '全部会员' : '“指定会员”'}，附上这张券。` : ''}`
}
