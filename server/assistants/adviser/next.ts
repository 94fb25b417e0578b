/** What merchants say next, as they are heard. */
import { Listener } from '../../tools/hearing/listener'

/** They ask on ("几时过期"), ask the same of another ("那昨天呢"), want the text changed or sent, or something else. */
type Next = 'of' | 'otherwise' | 'text' | 'send' | 'anew'

/** Learned from what merchants say next. */
export const nexts = new Listener<Next>('merchants-next')

/** So sure it must be: whoever names something may ask anew. */
const [SURE, SURELY] = [0.6, 0.9]

export const asksOn = (text: string, namesNothing: boolean): boolean => nexts.hear(text).wishes.some(({ name, sure }) => name === 'of' && sure >= (namesNothing ? SURE : SURELY))
