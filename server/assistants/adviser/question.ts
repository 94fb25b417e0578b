/** A merchant's question: what it says, and whom and what of their shop it names. */
import type { Shop } from '../../catalog/shops/tables'
import type { Store } from '../../core/store'
import { clockOf, dayAfter, dayOf } from '../../core/town-time'
import { isWithin } from '../../tools/hearing/hours'
import type { Days } from '../../tools/hearing/period'
import { read, type Said } from '../../tools/hearing/said'
import { customerNamed, memberNamed, namesOfTimes, productsNamed, workerNamed } from './named'

export class Question {
  /** `words` are as the merchant put them, `said` is what was read in them. */
  constructor(readonly store: Store, readonly shop: Shop, readonly words: string, readonly said: Said = read(words, dayOf(), namesOfTimes(store, shop, words))) {}

  get member() { return memberNamed(this.store, this.shop, this.words) }
  get customer() { return customerNamed(this.store, this.shop, this.words) }
  get goods() { return productsNamed(this.store, this.shop, this.words) }
  get worker() { return workerNamed(this.store, this.shop, this.words) }

  /** Another question of the same merchant. */
  instead(words: string): Question {
    return new Question(this.store, this.shop, words)
  }

  /** The same question, but for this. */
  but(said: Partial<Said>): Question {
    return new Question(this.store, this.shop, this.words, { ...this.said, ...said })
  }
}

type Usual = '今天' | '近30天' | '开店以来'

export const lately = (days: number): Days => ({ name: `近${days}天`, from: dayAfter(dayOf(), 1 - days), to: dayOf() })
const today = (): Days => ({ name: '今天', from: dayOf(), to: dayOf() })

/** The days that are asked about; the usual ones where they name none. */
export function daysMeant({ said, shop }: Pick<Question, 'said' | 'shop'>, usual: Usual): Days {
  if (said.days.length) return said.days[0]
  if (said.weekdays) return lately(30)
  // "早上一共多少" asks of today.
  if (usual === '开店以来' || said.isEver && !said.hours) return { name: '开店以来', from: dayOf(shop.createdAt), to: dayOf() }
  return usual === '今天' || said.isNow ? today() : lately(30)
}

/** "上周晚上", "11月周末" */
export const whenText = ({ said: { hours, weekdays } }: Pick<Question, 'said'>, { name }: Days): string => `${name}${weekdays?.name ?? ''}${hours && !name.includes(hours.name) ? hours.name : ''}`

/** Whether a moment lies in the hours and on the days of the week that they name. */
export function isMeant({ said: { hours, weekdays } }: Pick<Question, 'said'>, time: string): boolean {
  const [hour, minute] = clockOf(time).split(':').map(Number)
  return (!hours || isWithin(hour * 60 + minute, hours)) && (!weekdays || weekdays.days.includes(new Date(time).getDay()))
}
