/** One sentence of a merchant, with what several of those who might answer want to know of it. */
import type { Shop } from '../../catalog/shops/tables'
import type { Store } from '../../core/store'
import { tellFigures } from './figures'
import { SURE, tellFixed } from './fixed'
import { abilities, hear, type Name } from './hearing'
import type { Meaning } from './merchant-means'
import { Question } from './question'
import { records } from './records'

/** What is hardly meant decides nothing. */
const LEAST = 0.1
/** So sure a wish must be for the others to mean nothing. */
const SURELY = 0.9

/** Who asks for figures wants none of what else it is like; "你们平台收了我多少钱" is surely no question of takings. */
function recorded(wishes: Meaning['wishes']): Pick<Meaning, 'wishes'> {
  const own = wishes[0].name in records || wishes[0].sure < SURELY ? wishes.filter(({ name, sure }) => name in records && sure >= LEAST) : []
  const sum = own.reduce((sum, { sure }) => sum + sure, 0)
  return { wishes: own.map(({ name, sure }) => ({ name, sure: sure / sum })) }
}

/** Looked up once, and only if somebody wants it. */
function lazily<Found>(find: () => Found): () => Found {
  let found: { it: Found } | undefined
  return () => (found ??= { it: find() }).it
}

export class Sentence {
  readonly asked: Question
  /** What it is like as a whole. */
  readonly heard?: Name

  constructor(readonly store: Store, readonly shop: Shop, readonly meaning: Meaning) {
    this.asked = new Question(store, shop, meaning.question)
    this.heard = meaning.name
  }

  /** The answers that are told as they stand, the likeliest first. Nobody is written a text that they may not want. */
  readonly fixed = lazily(() => tellFixed(this.asked).filter(({ by, sure }) => sure >= SURE || by !== abilities.copy.answer))

  /** What the tables tell. */
  readonly figures = lazily(() => {
    const { said, earlier, when, wishes } = this.meaning
    return tellFigures({ store: this.store, shop: this.shop, words: said, earlier, when }, question => recorded(question === said ? wishes : hear(this, question).wishes))
  })
}
