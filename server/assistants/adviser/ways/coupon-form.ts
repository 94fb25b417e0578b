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
  [/第[二2][杯份件]个?半价/, () => '选“折扣券”，“折扣”填7.5，“门槛金额”填两份的价钱'],
  [/半价/, () => '选“折扣券”，“折扣”填5'],
  [new RegExp(`[满到够]${N}[元块]?(?:钱)?的?[，, ]?(?:就|立|可以)?减${N}`), (least, off) => `选“满减券”，“满减金额”填${numberOf(off)}，“门槛金额”填${numberOf(least)}`],
  [new RegExp(`[满买够]${N}[杯份件包瓶盒袋个].{0,2}减${N}`), (pieces, off) => `选“满减券”，“满减金额”填${numberOf(off)}，“门槛金额”填${numberOf(pieces)}份的价钱`],
  [new RegExp(`(?<!几|多少)${N}折`), rate => `选“折扣券”，“折扣”填${rateOf(rate)}`],
  [/折/, () => '选“折扣券”，八折就填8，八八折填8.8'],
  [/满减/, () => '选“满减券”，“满减金额”填减多少，“门槛金额”填买满多少'],
  [/[送赠]一?[杯份瓶个碗件]|[买满]\S{1,3}[送赠]|免费|免单|兑换|礼品/, () => '选“礼品券”，写清楚送什么、什么条件能用'],
  [new RegExp(`(?:超过|最多|顶多)${N}[元块]?|${N}[元块]钱?以内`), (most, within) => `选“代金券”，面值最多填${numberOf(most ?? within)}`],
  [new RegExp(`(?:减|抵|便宜|优惠|少收)${N}(?:元|块|$)|${N}[元块]钱?的?\\S{0,3}券|券[，, ]*${N}[元块]`), (...worth) => `选“代金券”，面值填${numberOf(worth.find(Boolean)!)}`],
  [/代金|抵[扣用]|现金券/, () => '选“代金券”，填面值'],
]
const kindIn = (words: string) => kinds.flatMap(([said, fields]) => { const found = said.exec(words); return found ? fields(...found.slice(1)) : [] }).at(0)

const LEAST = new RegExp(`[满到够]${N}[元块]?(?:钱)?(?![\\d零一二两三四五六七八九十百千万元块点月号包杯份件瓶盒袋个]|.{0,3}减|的(?:会员|客|人))`)
const PIECES = new RegExp(`(?:限量|一共|总共|只[发放做有]|前|[做发]|限)${N}[张份个](?!人)`)
const ONLY_FOR_GOODS = /只能?[买让给]|指定(?:商品|分类)|限买|这一[种样款]/
const BEGINS = /开始|起(?=[用领，,]|$)|以后|过后|才能/
const LASTS = /(?:[搞做限只]|有效).{0,4}天|天.{0,2}有效/
const TO = /给(所有|全部|每|大家)?([^，,的]{0,8}(?:的人|的客人|的会员|的[老熟]客|客人|会员|[老新熟]客|顾客|人))/

/** "从1月1日开始", "只填12月25日" */
function periodIn({ words, said: { days } }: Question): string | undefined {
  if (/月底/.test(words)) return `有效期选“固定时间段”，从${dayText(dayOf())}到${dayText(endOfMonth(dayOf()))}`
  const day = days.find(({ ahead }) => ahead.to >= dayOf())?.ahead
  if (!day || day.name.endsWith('内') && !LASTS.test(words)) return undefined
  const [from, to] = [day.from, day.to].map(dayText)
  const fixed = '有效期选“固定时间段”，'
  if (UNTIL.test(words)) return `${fixed}从${dayText(dayOf())}到${to}`
  if (BEGINS.test(words)) return `${fixed}开始选${from}`
  return from === to ? `${fixed}开始和结束都选${from}` : `${fixed}从${from}到${to}`
}

/** They are known by what they show at the counter. */
const SHOWN = /学生|老师|教师|军人|老人|环卫工?人?|医生|护士|司机|外卖小哥|骑手|快递员/
const OFFER = new RegExp(`${N}折|[满买]${N}.{0,3}[减送]${N}|减${N}[元块]?|半价`)

/** What the app can't check stands in the coupon's name, and the counter looks at it: students, some hours, some days of the week. */
function checkedByHand(asked: Question): string | undefined {
  const { words, goods } = asked
  const { weekdays, hours } = termsIn(asked)
  const [whom, when] = [SHOWN.exec(words)?.[0] ?? '', weekdays ?? hours]
  if (!whom && !when) return undefined
  const offer = `${whom}${goods?.rows.length === 1 ? goods.rows[0].name : ''}${OFFER.exec(words)?.[0] ?? '优惠'}`
  return `选“礼品券”，名称写“${offer}${when ? `，${when}用` : ''}”，核销时看一眼${whom ? `${whom}的证件` : '时间'}`
}

/** Whether they name anything that the page asks for. */
export const namesTerms = ({ words, goods }: Question) => Boolean(kindIn(words) ?? goods) || LEAST.test(words) || SHOWN.test(words)

/** Where one makes it, with all filled in that they have named, and how it reaches whom they mean. */
export function couponForm(asked: Question): string {
  const { words, goods, member } = asked
  const byHand = checkedByHand(asked)
  const kind = byHand ?? kindIn(words)
  const [least, pieces] = [LEAST, PIECES].map(said => numberOf(said.exec(words)?.[1] ?? '零'))
  const { each, people, near, weekdays } = termsIn(asked)
  const period = weekdays ? undefined : periodIn(asked)
  // "给买过鸡蛋的人" names whom they mean, and no goods for which it is.
  const isForGoods = !byHand && (ONLY_FOR_GOODS.test(words) || goods && /[折减]|半价/.test(words)) && !/[买吃喝用]过/.test(words)
  const fields = [
    kind ?? '选满减、折扣、代金或礼品券', least && !kind?.includes('门槛') && `“门槛金额”填${least}`,
    isForGoods && `“使用范围”选“指定商品”${goods ? `，勾上${goods.rows.map(({ name }) => name).join('、')}` : '或“指定分类”'}`,
    each && `“每人限领”填${each}`, pieces > 1 && `“发行总量”填${pieces}`, period,
  ].filter(Boolean)
  const left = [pieces < 2 && '数量', !period && '有效期'].filter(Boolean).join('和')
  const [, all, whom = people ?? member?.called] = TO.exec(words) ?? []
  return `${COUPONS}，右上角“+”：${fields.join('，')}${left && `，再填${left}`}。${whom && !near && !byHand ? `建好后${LETTER}，选${all ? '全部会员' : '“指定会员”'}，附上这张券。` : ''}`
}
