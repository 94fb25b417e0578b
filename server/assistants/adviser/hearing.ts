/** What the adviser hears: which of their abilities a merchant wants. */
import { urgent } from '../../tools/hearing/danger'
import { type Heard, Listener } from '../../tools/hearing/listener'
import { STRANGER } from '../../tools/hearing/words'
import { advice } from './advice'
import { once } from './once'
import { outside } from './outside'
import { withPlaces } from './people-and-goods'
import { Question } from './question'
import { records } from './records'
import { talk } from './talk'
import { ways } from './ways'

export const abilities = { ...records, ...advice, ...ways, ...talk, ...outside, urgent: { answer: () => urgent.advice } }
export type Name = keyof typeof abilities

/** More than small talk. */
export const isHelp = (name: Name) => !(name in talk || name in outside || name === 'urgent')

/** Whatever a customer is called, they are heard as 客人名. */
export const listener = new Listener<Name>('merchants', text => text.replace(STRANGER, '客人名'))

const heard = once((store, shop, question: string) => listener.hear(withPlaces(store, shop, question)))
export const hear = ({ store, shop }: Whose, question: string): Heard<Name> => heard(store, shop, question)

type Whose = Pick<Question, 'store' | 'shop'>
