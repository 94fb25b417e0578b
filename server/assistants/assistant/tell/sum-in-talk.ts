/** What something comes to together with what was priced before: "再来碗蛋酒，一共多少", "那两袋呢", "有券没，减完多少". */
import type { Shop } from '../../../catalog/shops/tables'
import { NUMBER } from '../../../tools/hearing/numbers'
import { namedIn } from '../../records/named'
import { toldBy } from '../../talk/readings'
import { RECENT, type Turn } from '../../talk/turn'
import type { Asker } from '../asker'
import { productsOf, shopOf } from '../find/town'
import { billIn } from '../hear/bill'
import { UNIT } from '../hear/counts'
import { shopsNamed } from '../hear/names'
import type { Answer } from '../reply'
import { tellSums } from './reckoning'

/** "再来碗蛋酒" comes on top of what was told. */
const MORE = /再(?:来|拿|买|加|要|点|搭|配)/
const SUM = /搭|(?<!要)加(?!钱|[班盟入])|一[起共]|总共|全算上|(?<!不)够|够不够|划算/
const LESS = /券|减[完了]|折后|实付/
/** "两袋", and "三十个的" */
const COUNTED = new RegExp(`(?!一[^十百])${NUMBER}(?!斤)${UNIT}(?=[^\\p{Script=Han}]|$|一?[起共]|[要收得多几的])`, 'u')

/** What neighbours do costs so much each time. */
const isPriced = ({ product, shopId, answer }: Turn) => (product ?? shopId) !== undefined || /元\/./.test(answer)

const more = (first: Answer | undefined, second: Answer | undefined) => (first?.products?.length ?? 0) < (second?.products?.length ?? 0) ? second : first ?? second

/** Of one shop, where "三杯金桂" says enough; 芋圆 is what one adds there, and no drink. */
export function sumAt(asker: Asker, shop: Shop, text: string): Answer | undefined {
  const menu = productsOf(asker.town, shop.id)
  const isAdded = (called: string) => menu.some(({ addons }) => addons.some(({ name }) => name === called))
  const named = namedIn(text, menu, ({ name }) => name).filter(({ rows, called }) => rows.length === 1 && !isAdded(called))
  const sum = (text: string) => tellSums(asker, text, [{ shop, called: '' }])
  return more(sum(text), sum(named.reduce((whole, { called, rows: [{ name }] }) => whole.replace(called, name), text)))
}

export function sumInTalk(asker: Asker, said: string, turns: Turn[]): Answer | undefined {
  const priced = turns.slice(-RECENT).filter(isPriced)
  const last = priced.at(-1)
  if (!last || !(SUM.test(said) || MORE.test(said) || LESS.test(said) || COUNTED.test(said))) return undefined
  // "安家茶那个十杯的卡省多少" is asked of another shop.
  if (shopsNamed(asker.town, said).some(({ shop }) => shop.id !== last.shopId)) return undefined
  const shop = shopOf(asker.town, last.shopId)
  const own = LESS.test(said) ? `${said}，用券多少钱` : said
  const sumOf = (...parts: (string | undefined)[]) => {
    const text = parts.filter(Boolean).join('，')
    const sum = more(shop && sumAt(asker, shop, text), tellSums(asker, text, []))
    return sum && /一共|划算：/.test(sum.text) ? sum : undefined
  }
  const alone = sumOf(own)
  // "那两袋一起多少", "就金桂的吧，20杯一共多少"
  const [named, ...others] = shop ? namedIn(said, productsOf(asker.town, shop.id), ({ name }) => name) : []
  const of = named?.rows.length === 1 ? named.rows[0].name : named ? undefined : last.product
  const counted = !alone && of && !others.length && COUNTED.test(said) ? sumOf(`${COUNTED.exec(own)![0]}${of}${own.replace(COUNTED, '').replace(named?.called ?? '', '')}`) : undefined
  // "那鸡蛋收多少" after "三十个的呢" means those thirty.
  const isAgain = alone?.products?.length === 1 && alone.products[0].name === last.product && !COUNTED.test(said)
  if (counted || alone && !isAgain && !MORE.test(said)) return counted ?? alone
  // "一个人吃50块够不" names nothing that could be reckoned.
  if (/够/.test(said) && !named && !MORE.test(said)) return undefined
  const before = (SUM.test(said) || MORE.test(said)) && !/划算/.test(said) ? priced : [last]
  // Who compared two of them chose none yet.
  const asked = before.some(({ question: asked }) => billIn(asked)?.wants.comparison) ? undefined : sumOf(...before.map(({ question: asked }) => toldBy(asked)), own)
  const isSame = before.length > 1 || asked?.products?.at(0)?.name === last.product
  const sum = more(isSame ? asked : undefined, sumOf(...before.map(({ product }) => product), own))
  // Of what comes on top alone no sum is told.
  if (MORE.test(said) && (sum?.products?.length ?? 0) <= (alone?.products?.length ?? 0)) return undefined
  return LESS.test(said) && !sum?.text.includes('，付') ? alone : sum
}
