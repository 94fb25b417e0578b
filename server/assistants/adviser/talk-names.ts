/** What of the shop a text names, for whoever makes whole what is half said. */
import { type Names, type Part, SPENDS } from '../talk/parts'
import { toldIn } from '../talk/told'
import type { Ears } from '../talk/turn'
import { nextLike } from './next'
import { productsNamed, workerNamed } from './people-and-goods'
import { tablesOf } from './tables'
import { couponTitles } from './tables/coupons'
import { peopleIn, servedBy, type Whose } from './tables/whose'

export const namesIn = (whose: Whose): Names => said => {
  const text = said.replace(SPENDS, '＊')
  const { store, shop } = whose
  const worker = workerNamed(store, shop, text)
  const people = worker ? [{ called: worker, at: text.indexOf(worker) }] : peopleIn(whose, text)
  const goods = productsNamed(store, shop, text)
  const part = (kind: string) => ({ called, at }: { called: string; at: number }): Part => ({ kind, called, at })
  // Who is told with the phone number is called by name.
  const masters = servedBy(whose, text).map(({ name }) => part('worker')({ called: name, at: text.indexOf(name) }))
  return [...masters, ...people.filter(({ called }) => !/^\d/.test(called) && !masters.some(one => one.called.includes(called))).map(part('person')), ...goods ? [{ ...part('thing')({ called: goods.called, at: text.indexOf(goods.called) }), whole: goods.rows.length === 1 ? goods.rows[0].name : undefined }] : [], ...couponTitles(whose, text).filter(({ called }) => called !== goods?.called).map(part('coupon'))]
}

/** Of what the tables know one of several kinds: 储值卡 or 次卡, 微信 or 支付宝. */
const kindsIn = ({ store, shop }: Whose): Names => text => [
  ...tablesOf(store, shop, text).flatMap(({ name, table: { traits = [] } }) => traits.flatMap(({ kind, said }): Part[] => {
    const match = kind && said.exec(text)
    return match ? [{ kind: `${name}.${kind}`, called: match[0], at: match.index }] : []
  })),
  ...Array.from(text.matchAll(/\d{2,}(?![点号月日年])|最[^近后]/g), ({ 0: called, index: at }): Part => ({ kind: called.startsWith('最') ? 'first' : 'number', called, at })),
]

/** Ends what the records told. */
export const SOURCE = '\n（按本店记录统计）'

export function earsOf(whose: Whose): Ears {
  const names = namesIn(whose)
  return {
    names, kinds: kindsIn(whose),
    subject: ({ question: asked, answer }) => (names(asked.replace(/，除了.*/, '')).at(0) ?? names(toldIn(answer).at(0) ?? '').at(0) ?? names(answer).at(0))?.called,
    next: nextLike,
  }
}
