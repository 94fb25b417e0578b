/** A merchant's question: what it says, and whom and what of their shop it names. */
import type { Shop } from '../../catalog/shops/tables'
import type { Store } from '../../core/store'
import { dayOf } from '../../core/town-time'
import type { Days } from '../../tools/hearing/period'
import { read, type Said } from '../../tools/hearing/said'
import { lately } from '../records/when'
import { memberNamed, namesOfTimes, productsNamed, workerNamed } from './people-and-goods'

export class Question {
  /** What was read in their words. */
  readonly said: Said
  constructor(readonly store: Store, readonly shop: Shop, readonly words: string) { this.said = read(words, dayOf(), namesOfTimes(store, shop, words)) }

  get member() { return memberNamed(this.store, this.shop, this.words) }
  get goods() { return productsNamed(this.store, this.shop, this.words) }
  get worker() { return workerNamed(this.store, this.shop, this.words) }

  /** Another question of the same merchant. */
  instead(words: string): Question {
    return new Question(this.store, this.shop, words)
  }
}

/** The days that are asked about, else the last thirty. */
export const daysMeant = ({ said, shop }: Pick<Question, 'said' | 'shop'>): Days =>
  said.days.at(0) ?? (said.isEver ? { name: '开店以来', from: dayOf(shop.createdAt), to: dayOf() } : lately(30))
