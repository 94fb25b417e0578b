/** What something comes to together with what was priced before: "再来碗蛋酒，一共多少", "那两袋呢", "有券没，减完多少". */
import type { Shop } from '../../../catalog/shops/tables'
import { isThing } from '../../../tools/hearing/needs'
import { plainly, wordsIn } from '../../../tools/hearing/words'
import { RECENT, type Turn } from '../../talk/turn'
import type { Asker } from '../asker'
import { shopOf } from '../find/town'
import { type Wanted, type Ware, waresAt } from '../find/wares'
import { billIn } from '../hear/bill'
import { shopsNamed } from '../hear/names'
import { waresMeant } from '../hear/wanted'
import { needHeard } from '../hear/wishes'
import type { Answer } from '../reply'
import { tellBill } from './reckoning'

/** "再来碗蛋酒" comes on top of what was told. */
const MORE = /再|[也还]要|搭|配|(?<!要)加(?!钱|[班盟入])|一[起共]|总共|全算上/
const LESS = /券|减[完了]|折后|实付/

const isChosen = ({ count, spec, extras }: Wanted) => count > 1 || spec !== undefined || extras.length > 0

/** What one sentence wants of this shelf; one that names nothing wants what was told, in that size: "三十个的". */
function wantedIn(shelf: Ware[], said: string, told?: string): Wanted[] {
  const { wanted } = waresMeant(shelf, said, needHeard(said))
  const own = wanted.length || wordsIn(plainly(said)).some(isThing) ? [] : shelf.filter(({ name }) => name === told)
  return own.length ? waresMeant(own, `${told!.replace(/[（(].*/, '')}${said}`).wanted : wanted
}

/** Of one shop, where "三杯金桂" says enough. */
export const sumAt = (asker: Asker, shop: Shop, text: string): Answer | undefined => tellBill(asker, billIn(text), waresMeant(waresAt(asker, [shop]), text))

export function sumInTalk(asker: Asker, said: string, turns: Turn[]): Answer | undefined {
  const bill = billIn(LESS.test(said) ? `${said}，用券多少钱` : `${said}，多少钱`)
  const [last, ...earlier] = turns.slice(-RECENT).filter(({ shopId }) => shopId).toReversed()
  const shop = shopOf(asker.town, last?.shopId)
  // "安家茶那个十杯的卡省多少" is asked of another shop.
  if (!shop || shopsNamed(asker.town, said).some(named => named.shop !== shop)) return undefined
  const shelf = waresAt(asker, [shop])
  const now = wantedIn(shelf, said, last.product)
  // "大碗牛肉面加个蛋" is asked of no fruit shop.
  if (!now.length && !LESS.test(said) && wordsIn(plainly(said)).some(isThing)) return undefined
  const isMore = MORE.test(said)
  // Who compared two of them chose none yet.
  const before = isMore || LESS.test(said) ? [last, ...earlier.filter(({ shopId }) => isMore && shopId === shop.id)]
    .flatMap(({ question, product }) => billIn(question)?.wants.comparison ? [] : wantedIn(shelf, question, product)) : []
  const chosen = isMore || LESS.test(said) ? now.filter(one => isChosen(one) || !before.some(({ ware }) => ware === one.ware)) : now.some(isChosen) ? now : []
  const all = [...chosen, ...before].filter((one, at, all) => all.findIndex(({ ware }) => ware === one.ware) === at)
  return all.length ? tellBill(asker, bill, { wanted: all.toReversed(), missing: [] }) : undefined
}
