/** What the adviser hears: which of his abilities a merchant wants. */
import { urgent } from '../../tools/hearing/danger'
import { type Heard, Listener } from '../../tools/hearing/listener'
import { type Asked, says } from './ability'
import { advice } from './advice'
import { memberCards } from './cards'
import { goods } from './goods'
import { members } from './members'
import { memberNamed, productsNamed, STRANGER, workerNamed } from './named'
import { offers } from './offers'
import { bookings } from './orders'
import { outside } from './outside'
import { standing } from './standing'
import { sums } from './sums'
import { takings } from './takings'
import { talk } from './talk'
import { ways } from './ways'

/** What the shop's records answer. */
export const records = { ...takings, ...members, ...memberCards, ...goods, ...offers, ...bookings, ...standing }
export const abilities = { ...records, ...sums, ...advice, ...ways, ...talk, ...outside, urgent: says(urgent.advice) }
export type Name = keyof typeof abilities

/** More than small talk. */
export const isHelp = (name: Name) => !(name in talk || name in outside || name === 'urgent')

/** Whatever a customer is called, he is heard as 客人名. */
export const listener = new Listener<Name>('merchants', text => text.replace(STRANGER, '客人名'))

export const hear = (asked: Asked, question: string): Heard<Name> => listener.hear(withPlaces(asked, question))

/** With 客人名, 员工名 and 商品名 where names stand, as the examples have them. */
function withPlaces({ store, shop }: Asked, question: string): string {
  const worker = workerNamed(store, shop, question)
  if (worker) return question.replace(worker, '员工名')
  const product = productsNamed(store, shop, question)
  if (product) return question.replace(product.called, '商品名').replace('小商品名', '商品名')
  const member = memberNamed(store, shop, question)
  return question.replace(member?.called ?? STRANGER, '客人名')
}
