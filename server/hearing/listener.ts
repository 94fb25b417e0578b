/** Hears what somebody wants: an ability is known by its example questions, and by all that means the same. */
import { learnFrom, type Score } from './learn'
import { lexicon } from './lexicon'
import { Slips } from './slips'
import { Glossary, isStrange, isTelling, plainly, wordsIn } from './words'

export interface Hearable {
  /** What people say who want this, parted by "/". The first is also how it is offered to whoever wasn't understood. */
  asked: string
}

export interface Sentence {
  words: string[]
  /** The same words, parted where he paused. */
  clauses: string[][]
  /** What the words mean, each once. */
  concepts: string[]
  /** Words that nobody knows. */
  strange: string[]
  /** Names or does something, and is no word of any talk. */
  telling: string[]
  /** What no table explains though it tells something, everyday words too. */
  unexplained: string[]
  /** What may be a name: words side by side, of which one at least tells something; the longest first. */
  names: string[]
  /** Which part of the telling words means something to us, from 0 to 1. */
  understood: number
}

export interface Heard<Name extends string> extends Sentence {
  /** The likeliest first. */
  wishes: { name: Name; sure: number }[]
}

export const examplesOf = ({ asked }: Hearable): string[] => asked.split(/[/\n]/).map(text => text.trim()).filter(Boolean)

export class Listener<Name extends string> {
  readonly #lexicon
  #learned?: (features: string[]) => Score[]
  #examples = new Map<string, string>()
  /** What the examples of a wish tell: their concepts, and words that no table knows. */
  #told = new Map<string, Set<string>>()
  #slips?: Slips

  /** `more` are words that mean something to these abilities alone, `signs` what shows in how a whole sentence is put. */
  constructor(private abilities: Record<Name, Hearable>, more: [string, string[]][] = [], private signs: [string, RegExp][] = []) {
    this.#lexicon = new Glossary<string>([...lexicon, ...more])
  }

  /** `before` is what he said last, when this only goes on with it. */
  hear(text: string, before = ''): Heard<Name> {
    this.#learned ??= learnFrom(this.examples())
    const sentence = before ? goneOn(this.read(before), this.read(text)) : this.read(text)
    const wishes = this.#learned(featuresOf(sentence)) as Heard<Name>['wishes']
    // An example itself needs no guessing.
    const same = this.#examples.get(plainly(text))
    return { ...sentence, wishes: same ? wishes.map(({ name }) => ({ name, sure: Number(name === same) })).sort((a, b) => b.sure - a.sure) : wishes }
  }

  /** What a sentence tells beyond all that the examples of a wish speak of. */
  beyond(name: Name, sentence: Sentence): string[] {
    return toldIn(sentence).filter(one => !this.#told.get(name)!.has(one))
  }

  examples() {
    return Object.entries<Hearable>(this.abilities).flatMap(([name, ability]) => examplesOf(ability).map(text => {
      this.#examples.set(plainly(text), name)
      const sentence = this.read(text)
      this.#told.set(name, new Set([...this.#told.get(name) ?? [], ...toldIn(sentence)]))
      return { name, text, features: featuresOf(sentence) }
    }))
  }

  read(text: string): Sentence {
    this.#slips ??= new Slips(this.#lexicon.words)
    const plain = plainly(text)
    const clauses = this.#slips.spell(plain).split(' ').map(clause => this.#slips!.mend(wordsIn(clause))).filter(({ length }) => length)
    const words = clauses.flat()
    const told = words.map(word => ({ word, concept: this.#lexicon.of(word)?.means }))
    const known = told.flatMap(({ concept }) => concept && concept !== 'nothing' ? concept : [])
    const strange = told.filter(({ word, concept }) => !concept && isStrange(word)).map(({ word }) => word)
    const signs = this.signs.flatMap(([concept, form]) => form.test(plain) ? concept : [])
    return { words, clauses, concepts: [...new Set([...known, ...signs])].sort(), strange, telling: told.filter(({ word, concept }) => concept !== 'nothing' && isTelling(word)).map(({ word }) => word), unexplained: told.filter(({ word, concept }) => !concept && isTelling(word)).map(({ word }) => word), names: namesIn(told, strange), understood: strange.length ? known.length / (known.length + strange.length) : 1 }
  }
}

const toldIn = ({ concepts, unexplained }: Sentence): string[] => [...concepts, ...unexplained]

function namesIn(told: { word: string; concept?: string }[], strange: string[]): string[] {
  const tells = ({ word, concept }: typeof told[number]) => concept === 'thing' || strange.includes(word)
  const pieces = told.flatMap((_, start) => {
    const end = told.findIndex(({ concept }, index) => index >= start && concept && concept !== 'thing')
    return told.slice(start, end < 0 ? undefined : end).map((_, more, run) => run.slice(0, more + 1))
  })
  return pieces.filter(piece => piece.some(tells)).map(piece => piece.map(({ word }) => word).join('')).sort((a, b) => b.length - a.length)
}

const opposites: Record<string, string> = { good: 'bad', bad: 'good' }

/** "最差的呢" takes the place of "最好". */
const goneOn = (before: Sentence, now: Sentence): Sentence =>
  ({ ...now, words: [...before.words, ...now.words], concepts: [...new Set([...before.concepts.filter(concept => !now.concepts.includes(opposites[concept])), ...now.concepts])].sort() })

/** The concepts, also two by two, and the characters, also as they follow each other. What nobody knows is some thing. */
function featuresOf({ concepts, strange, words }: Sentence): string[] {
  const named = [...new Set([...concepts, ...strange.length ? ['thing'] : []])].sort()
  const pairs = named.flatMap((one, index) => named.slice(index + 1).map(other => `${one}+${other}`))
  const characters = Array.from(words.join(''))
  return [...named, ...pairs, ...new Set([...characters, ...characters.slice(1).map((next, index) => characters[index] + next)])]
}
