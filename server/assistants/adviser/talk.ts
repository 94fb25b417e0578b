/** What merchants say besides. */
import { plainly } from '../../tools/hearing/words'
import { tellTime } from '../assistant/abilities/clock'
import { whenText } from '../records/when'
import { type Abilities, money } from './ability'
import { asWritten } from './fixed'
import { daysMeant, type Question } from './question'
import { paidOn, tellCounter, unnotedOf } from './tables/takings'

export const CANT = '这个我答不上来。店里的收款、会员、商品、券、预订和评价可以问我，App里什么在哪里、怎么弄也可以。'

/** What came in is known, what it cost isn't. */
function tellTakings(asked: Question): string {
  const [product] = asked.goods?.rows ?? []
  if (product) return `${product.name}一份卖${money(product.price)}，减去进价就是赚的。进价App里没有记，告诉我，我帮你算：“进价10块，卖15，赚多少”。`
  const days = daysMeant(asked)
  const { takings } = paidOn(asked, days)
  const counter = tellCounter(asked, { ...days, ...asked.said }, takings > 0)
  return `${whenText({ ...days, hours: asked.said.hours, weekdays: asked.said.weekdays })}收款${money(takings)}${counter}。${unnotedOf(asked)}成本、房租、工资和税本店的记录里没有，所以算不出赚还是亏：从收到的钱里减掉它们，剩下的就是赚的。`
}

export const talk = {
  ...asWritten('hello', 'thanks', 'who', 'mood', 'sure'),
  clock: { answer: ({ words }) => tellTime({ words: plainly(words) }, new Date()) },
  profit: { answer: tellTakings },
} satisfies Abilities
