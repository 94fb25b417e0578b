/** What things should cost, and whether a price that they think of is bearable. */
import { NUMBER, numberOf } from '../../../tools/hearing/numbers'
import { money } from '../ability'
import { inDigits } from '../arithmetic'
import type { Question } from '../question'
import { howItSells, sellsLittle } from './shelf'

/** Up to so many percent nobody minds, and up to so many it is bearable at once. */
const [SLIGHT, BEARABLE] = [10, 20]

/** "从30涨到35", "涨一块", "改成17元" */
const CHANGE = new RegExp(`(?:从(${NUMBER})[元块]?)?(涨|加|提|贵|降|便宜|减|改)价?(到|成)?了?(${NUMBER})(?=[元块]|[^\\p{Script=Han}\\d]|[行好合可会吗]|$)`, 'u')

function judgeChange({ words, goods }: Question): string | undefined {
  const [, from, way, to, sum] = CHANGE.exec(inDigits(words)) ?? []
  const now = from ? numberOf(from) : (goods?.rows[0].price ?? 0) / 100
  if (!sum || !now) return undefined
  const wanted = to ? numberOf(sum) : now + numberOf(sum) * (/[降便减]/.test(way) ? -1 : 1)
  const change = Math.round((wanted / now - 1) * 100)
  const told = `${goods?.rows[0].name ?? ''}现在${now}元，改成${wanted}元是${change < 0 ? '便宜' : '贵'}${Math.abs(change)}%。`
  if (change < 0) return `先别改标价。${told}发一张减${now - wanted}元的券试两周，真的多卖了再降。`
  const verdict = change <= SLIGHT ? '可以试' : change <= BEARABLE ? '可以，不过动得有点多，分两回更稳' : '一次动得有点多，分两回更稳'
  return `${verdict}。${told}提前说一声，改完看两周，卖得明显变少就改回来。老客想照旧，就单独给他们发一张减${wanted - now}元的券。`
}

/** "柠檬茶要不要降价": by how it sells beside the rest. */
function judgeNow(asked: Question): string | undefined {
  const product = asked.goods?.rows[0]
  if (!product) return undefined
  const told = `${product.name}${product.price / 100}元，${howItSells(asked, product)}。`
  if (/[涨加提]/.test(asked.words)) return `可以涨一成以内。${told}提前几天说一声，老客一般不会走。`
  return sellsLittle(asked, product) ? `可以便宜点试试，先别改标价：发一张小券试两周，真的多卖了再降。${told}` : `就按现在的，客人没有嫌贵。${told}`
}

const OUGHT = /行不行|[行好][吗么不]|好不好|合适|会不会|要不要|该不该|该[涨降]|可以[吗么不]|是不是/
const PRICE = /[涨降提]点?价|[涨降贵]|便宜|改[到成]/
/** Who wants to know how it is done, or what was sold, asks for no verdict. */
const NO_VERDICT = /怎么|如何|咋|在哪|[设弄]|折|券|满|充|卖了|收了|备|进货/

/** Whether a price that they think of is bearable; nothing where they name none. */
export const judgePrice = (asked: Question): string | undefined =>
  OUGHT.test(asked.words) && PRICE.test(asked.words) && !NO_VERDICT.test(asked.words) ? judgeChange(asked) ?? judgeNow(asked) : undefined

/** "小丸子和柠檬茶一起卖，定多少" */
function priceBundle(asked: Question): string {
  const goods = asked.words.split(/[和跟加配、]/).flatMap(part => asked.instead(part).goods?.rows[0] ?? [])
  const told = goods.length > 1 ? `${goods.map(({ name }) => name).join('和')}分开买${money(goods.reduce((sum, { price }) => sum + price, 0))}。` : ''
  return `${told}几样分开买的价钱加起来，再减半成到一成，客人才愿意一起拿。`
}
const TOGETHER = /套餐|一起|打包|搭|组合|[两三四五六\d][^，,\d]?装|一套|礼盒/
const USUAL = '先看成本：卖货的一般加两到五成，吃喝的卖成本的两倍半到三倍半，手艺活两到四倍，还要管房租、人工和损耗。'
  + '已经在卖的，一次只动一两样，一成以内；降了很难涨回来，想多卖先发张小券试两周。别家的价我看不到，回到居民首页搜店名就有。'

export const tellPrice = (asked: Question): string => judgePrice(asked) ?? (TOGETHER.test(asked.words) ? priceBundle(asked) : USUAL)
