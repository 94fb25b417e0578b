/** What of the shop a text names, for whoever makes whole what is half said. */
import { read } from '../../tools/hearing/said'
import { type Names, type Part, SPENDS, thingsIn } from '../talk/parts'
import { toldIn } from '../talk/told'
import type { Ears } from '../talk/turn'
import { asksOn } from './next'
import { productsNamed, workerNamed } from './people-and-goods'
import { couponTitles } from './tables/coupons'
import { peopleIn, type Whose } from './tables/whose'

export const namesIn = (whose: Whose): Names => said => {
  const text = said.replace(SPENDS, '＊')
  const { store, shop } = whose
  const worker = workerNamed(store, shop, text)
  const people = worker ? [{ called: worker, at: text.indexOf(worker) }] : peopleIn(whose, text)
  const goods = productsNamed(store, shop, text)
  const part = (kind: string) => ({ called, at }: { called: string; at: number }): Part => ({ kind, called, at })
  // Who is told with the phone number is called by name.
  return [...people.filter(({ called }) => !/^\d/.test(called)).map(part('person')), ...goods ? [part('thing')({ called: goods.called, at: text.indexOf(goods.called) })] : [], ...couponTitles(whose, text).filter(({ called }) => called !== goods?.called).map(part('coupon')), ...Array.from(text.matchAll(/微信|支付宝|现金/g), ({ 0: called, index: at }) => part('way')({ called, at }))]
}

/** "还有货吗", "多少钱" */
const OF_ANYTHING = /^(?:还|现在)?(?:有(?:没有)?货|剩(?:多少|几[个份杯张])|多少钱一?[个份杯张]?|什么价|在卖|几折|.{0,6}够卖几天)[吗么不没了]?$/

/** "只要微信的", "除了他呢" */
const CONDITION = /^(?:那)?(?:(?:只|就|光|单)[要算看](?!怎么)|除了?|刨[开去]|不[算含要](?!怎么)).{1,30}[的呢外]$/
/** "谁买的" */
const BOUGHT_BY = /^(?:都|是|都是)?(?:谁|哪些人|哪些客人)[买点付花订](?:了|的|过)*$/

const WHO = /是谁|是哪[个位]|电话/
const ANYTHING = /钱|客人?|老?顾客|会员|人|单子?|名字|时候/g
/** It sorts what was told by itself. */
const SORTS = /哪[一几]?天|几点|星期几/

function bareIn(text: string, last: string, names: Names) {
  if (CONDITION.test(text)) return 'condition'
  if (BOUGHT_BY.test(text)) return /[卡券]/.test(last) ? 'way' : 'fact'
  if (OF_ANYTHING.test(text)) return 'fact'
  const { days, hours } = read(text)
  const named = names(text)
  // "橘子是谁" is asked of him, and "建错的商品怎么删" of goods, whatever was told last.
  const isOwn = named.some(({ kind }) => kind === 'person') ? WHO.test(text) : thingsIn(text).replace(ANYTHING, '') !== ''
  return !SORTS.test(text) && !isOwn && asksOn(text, !named.length && !days.length && !hours) ? 'way' : undefined
}

export function earsOf(whose: Whose): Ears {
  const names = namesIn(whose)
  return { names, told: toldIn, bareIn: (text, last) => bareIn(text, last, names), subject: ({ question: asked, answer }) => (names(asked.replace(/，除了.*/, '')).at(0) ?? names(toldIn(answer).at(0) ?? '').at(0) ?? names(answer).at(0))?.called }
}
