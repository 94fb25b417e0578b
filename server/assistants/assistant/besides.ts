/** Answers what is asked about a shop besides its name, from its own words; what they don't tell is said openly. */
import { inYuan } from '../../billing/money/amounts'
import type { Shop } from '../../catalog/shops/tables'
import { needOf } from '../../tools/hearing/needs'
import { NUMBER, numberOf } from '../../tools/hearing/numbers'
import { plainly } from '../../tools/hearing/words'
import type { Asker } from './asker'
import { menuFor, menuOf, priced } from './menu'
import { questionIn, quoteOn } from './quotes'
import { COMMON, type Search } from './sentence'
import { walkWords } from './shop-words'

/** What the records can't answer for. */
const cautions: [asked: RegExp, words: string][] = [
  [/帮我?[^ ]{0,4}[订约定]|[订约](?:个|一个|一下|明|今|后|周)|想[订约]|(?<![要用能])预[订约]/, '我不能替你订，进店点“立即预约”，或者直接打电话。'],
  [/怀孕|孕妇|坐月子|手术后|刚手术|高血压|心脏病|糖尿病/, '身体特殊的时候能不能做、能不能吃，先问医生，也和店家说清楚。'],
  [/自取|自提|自己[来去过]+[取拿]/, '可以自己去拿：下单时选“到店自取”。'],
  [/过敏|忌口|咖啡因/, '配料我看不到，过敏的事点单前一定要和店家说清楚。'],
]

const A_MONTH = /(?:一个?|每个?|按|包)月|月卡/

/** Few shops name a price by the month: then it follows from what one time costs. */
function monthly(shop: Shop, asker: Asker, { text }: Search): string {
  const whole = menuOf(shop, asker).find(({ name }) => /月|2\d天|30天/.test(name))
  const [once] = menuFor(shop, asker, text)
  return whole ? `按月算，${priced(whole)}。` : once ? `没有包月价，一次${inYuan(once.price)}元，一周一次的话，一个月大约${inYuan(once.price * 4)}元。` : '按月的价钱店里没写，打电话问一声。'
}

const COUNT = new RegExp(`(${NUMBER})(扇|件|台|次|节|个|位|杯|碗|份|束)`)

/** What it comes to for so many people, or so many panes. */
function total(shop: Shop, asker: Asker, { text, people, budget, need }: Search): string {
  if (!/多少|一共|总共|够|预算/.test(text)) return ''
  if (people && people > 1 && shop.averageSpend && shop.type !== 3 && need?.verb !== '买') {
    const sum = inYuan(shop.averageSpend * people)
    return `${people}个人大约${sum}元${budget ? sum <= budget * people ? '，够了' : '，不够' : ''}。`
  }
  const [, count = '', unit = ' '] = COUNT.exec(text) ?? []
  const by = menuOf(shop, asker).find(({ name }) => name.includes(`每${unit}`)) ?? (/[杯碗份束]/.test(unit) && numberOf(count) > 1 ? menuFor(shop, asker, text)[0] : undefined)
  return by ? `${priced(by)}，${numberOf(count)}${unit}${inYuan(by.price * numberOf(count))}元。` : ''
}

/** Asks yes or no of the shop, and looks for none: "老师凶不凶", "不合适能换吗". */
const WHETHER = /吗$|还是|有[^ ]{1,5}没$|(?<!什)么$|[^要好]不$|(.)不\1|会不会|能不能|可不可以|是不是|要不要/
const FINDS = /自取|自提|自己[来去过]|有卖|有吗|你|叫|开不开|开门|关门|冷不冷|热不热|有没|哪|谁|找|附近|推荐|想|帮/

/** "健身房有没有更衣室" */
const OF_PLACE = /(?:[店馆房铺摊]|的地方)[^ ]{0,3}有没有/

/** The clause that would go without an answer, in his words. */
const whetherIn = ({ text, fact, amenities, budget, open, details, said = '' }: Search): string | undefined =>
  fact || budget || open || amenities.length ? undefined : text.split(' ').find(clause => (clause.length > said.length + 3 || details.some(word => clause.includes(word))) && (WHETHER.test(clause) && !FINDS.test(clause) || OF_PLACE.test(clause)))

/** 按次 is no word, and still what is asked. */
const pairsIn = (text: string): string[] => Array.from(text.slice(1), (char, index) => text[index] + char).filter(pair => !COMMON.test(pair) && !/^[一二两三几]/.test(pair))

/** So many may find no table. */
const PARTY = 8
const COUNTED = new RegExp(`(?:${NUMBER})(?:来|多)?[个位口]`)

const SIZE = new RegExp(`(${NUMBER})寸`)

/** "八寸的" is no cake of six. */
export function sizeMissing(shop: Shop, asker: Asker, text: string): string {
  const [said, size] = SIZE.exec(text) ?? []
  return said && !menuOf(shop, asker).some(({ name }) => name.includes(`${numberOf(size)}寸`)) ? `${said}的店里没标价，${askThere(shop)}。` : ''
}

const askThere = ({ phone }: Shop) => phone ? `打电话问最快：${phone}` : '去了当面问问'

/** `told` is what was said of the shop already. */
export function answerBesides(shop: Shop, asker: Asker, search: Search, told: string): string {
  const { text, need, said = '', demands, details, people } = search
  const [asked, , called] = questionIn(text)
  const sum = total(shop, asker, search)
  const clause = asked || demands.length || sum ? undefined : whetherIn(search)
  const pairs = pairsIn(clause?.replace(said, '') ?? '').filter(pair => needOf(pair) !== need)
  const whether = pairs.some(pair => plainly(told).includes(pair)) ? undefined : clause
  const quote = asked ? /走/.test(text) ? undefined : quoteOn(shop, asker.town, text, [...details, said])
    : whether && quoteOn(shop, asker.town, whether, pairs)
  const unknown = [...quote || /走/.test(text) ? [] : [called, whether && `“${whether}”`].filter(Boolean), ...demands.filter(demand => !quoteOn(shop, asker.town, demand, details.filter(word => demand.includes(word)))).map(demand => `“${demand}”`)]
  return [
    A_MONTH.test(text) && /多少|几多|价|钱/.test(text) ? monthly(shop, asker, search) : '',
    sum,
    /走/.test(text) && asked ? `${walkWords(shop, asker)}。` : '',
    people && people >= PARTY && shop.type === 4 && need?.verb !== '买' && COUNTED.test(text) ? `坐不坐得下${people}个人，${askThere(shop)}。` : '',
    sizeMissing(shop, asker, text),
    quote && !told.includes(quote) ? `店里写着“${quote}”。` : '',
    unknown.length ? `${unknown.join('、')}店里没写，${askThere(shop)}。` : '',
    ...cautions.filter(([form]) => form.test(text)).map(([, words]) => words),
  ].join('')
}
