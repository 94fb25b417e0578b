/** What a part of the day, or some days of the week, bring of the whole. */
import { shareOf } from '../../../loyalty/customers/standing'
import { money } from '../ability'
import { type Asked, daysMeant, isAhead, notYet, whenText } from '../question'
import { paidOn } from './receipts'

/** "早上的生意占全天几成", "周末占一个月的多少" */
export function tellPart(asked: Asked): string {
  const days = daysMeant(asked, '近30天')
  if (isAhead(days)) return notYet(days)
  const { hours } = asked.said
  const whole = asked.but(hours ? { hours: undefined } : { weekdays: undefined })
  const [own, all] = [asked, whole].map(one => paidOn(one, days).takings)
  return `占${shareOf(own, all)}%：${whenText(asked, days)}收款${money(own)}，${hours ? '全天' : '一共'}${money(all)}。`
}
