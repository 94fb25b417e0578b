/** What kind of answer a sentence wants: a number, a name, a yes. */
export interface Wants {
  /** "有没有人办卡"; "多不多" wants a number. */
  yesNo: boolean
  /** Who, not how many. */
  names: boolean
  /** Who or what has most of it, or least. */
  best?: 'most' | 'least'
  share: boolean
  /** What there usually is. */
  usual: boolean
  /** One beside another. */
  comparison: boolean
  /** By how much: "多几杯", "差多少". */
  difference: boolean
  /** What it makes together. */
  sum: boolean
  last: boolean
  /** Which way they think that it went: "下降了吗" expects less. */
  expects?: 'more' | 'less'
}

const PEOPLE = '人|客|会员|顾客'

const WHO = [
  /谁|哪个(?!月|时|点|星期|礼拜|钟头)/, new RegExp(`哪[些几]?(?:个|位)?(?:${PEOPLE}|熟)`), /哪[几些]?位|哪[几些]个/,
  /名单|名字|叫(?:什么|啥)|[有是]哪些|列一?[下个]|拉个/,
]

const [LEAST, MOST] = [/最(?:[差低少小冷惨淡]|没)/, /最(?!近|后|早|晚|新|先)/]
function bestIn(text: string): Wants['best'] {
  if (LEAST.test(text)) return 'least'
  return MOST.test(text) ? 'most' : undefined
}

const DIFFERENCE = /[多少高低贵][^，,。多少几]{0,3}(?:多少|几(?![点号月]))|差(?:了|别)?(?:多少|几)|相差|减[去掉]?(?=[今昨前上这本])/
const TOGETHER = /加起来|收[他她]?多少|[加算合]在?一起|一共|总共|合计|总计|拢共|统共|合起来|加拢|少收|损失/
const USUAL = /大概|日均|一般|平时|通常|平均|往常|平常|往日|总评|每(?:个|逢|到)?(?:周|星期|礼拜)[一二三四五六日天末](?![个次天月])/
const LAST = /最后|(?:最近|最新|上)一[个笔单位张次回](?!月|星期|礼拜|周)|刚才|刚刚/

const END = /[\s?？。！!，,]+$/
/** "来过没有", "多不多", "对吧" */
const WHETHER = /(?:(?<!什)[吗么没不]|没有|不是|没得)[啊呀呢的]*$|有没|是不是|(.)[不没]\1|[对是]吧$/
const NO_WHETHER = /怎么|为什么|多少|(?<!前)几[个位张笔单天]|[多高快]不?[吗么不]?$/
/** "收到一千块没有，卖卡的也算" asks in its first clause. */
const asksWhether = (text: string) => text.split(/[，,]/).some(clause => WHETHER.test(clause)) && !NO_WHETHER.test(text)

const UP = /[涨增升]|超过(?=[今昨前上这本])|进步|好转|起色|强|[多好高]/
const DOWN = /[跌降]|[下变]?滑|下坡|退步|不如|[少低差淡坏]|没.{0,4}好/

function expectedIn(text: string): Wants['expects'] {
  const isUp = UP.test(text.replace(/好像|不[多好]|没.{0,4}好|多少/g, ''))
  const isDown = DOWN.test(text.replace(/多少|有没有/g, ''))
  if (isUp === isDown || !WHETHER.test(text) || /怎么|为什么|多少|还是/.test(text)) return undefined
  return isUp ? 'more' : 'less'
}

export function wantsOf(sentence: string): Wants {
  const text = sentence.replace(END, '')
  return {
    yesNo: asksWhether(text),
    names: WHO.some(said => said.test(text)),
    best: bestIn(text),
    share: /率|比例|占|几成|百分之/.test(text),
    usual: USUAL.test(text),
    comparison: /(?<!占)比(?!例|赛|较好)|相差|(?:减[去掉]?|超过)(?=[今昨前上这本])|不如|[涨升好多].{0,2}还是.{0,2}[跌降差坏少]/.test(text),
    difference: DIFFERENCE.test(text),
    sum: TOGETHER.test(text),
    last: LAST.test(text),
    expects: expectedIn(text),
  }
}
