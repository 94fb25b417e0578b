/** Hears what somebody wants: a wish is known by what people say who have it. */
import { createHash } from 'node:crypto'
import { mkdirSync, readdirSync, readFileSync, renameSync, rmSync, writeFileSync } from 'node:fs'
import { deserialize, serialize } from 'node:v8'
import { type Example, guess, type Learned, learnFrom } from './learn'
import { type Lesson, lessonsOf, type Listeners, textsOf } from './lessons'
import { plainly, wordsIn } from './words'

export interface Heard<Wish extends string> {
  /** The likeliest first. */
  wishes: { name: Wish; /** From 0 to 1. */ sure: number }[]
  words: string[]
}

export class Listener<Wish extends string> {
  #learned?: Learned
  #lessons?: Lesson[]
  /** Questions that need no guessing. */
  readonly #asked = new Map<string, Wish>()
  readonly #words = new Map<string, Wish[]>()

  /** `standIns` puts what a name stands for in its place. */
  constructor(private whose: Listeners, private standIns = (text: string) => text) {}

  hear(text: string): Heard<Wish> {
    this.lessons()
    const plain = plainly(text)
    const words = this.#wordsOf(text)
    const same = this.#asked.get(plain)
    this.#learned ??= remembered(this.whose, textsOf(this.whose).map(this.standIns), () => learnFrom(this.#examples()))
    if (same) return { words, wishes: [{ name: same, sure: 1 }] }
    const known = shareKnown(this.#learned, words)
    const wishes = guess(this.#learned, featuresOf(words)) as Heard<Wish>['wishes']
    return { words, wishes: known < HALF ? wishes.map(({ name, sure }) => ({ name, sure: sure * known })) : wishes }
  }

  /** How a wish is called where somebody has to choose: its first question. */
  offer(wish: Wish): string {
    return this.lessons().find(lesson => lesson.wish === wish)!.questions[0]
  }

  /** For which wishes a word speaks. */
  wishesOf(word: string): Wish[] {
    this.lessons()
    return this.#words.get(word) ?? []
  }

  lessons(): Lesson[] {
    if (!this.#lessons) {
      this.#lessons = lessonsOf(this.whose)
      for (const { wish, questions, words } of this.#lessons) {
        for (const question of questions) this.#asked.set(plainly(question), wish as Wish)
        for (const word of [...words, ...questions].map(plainly)) this.#words.set(word, [...this.#words.get(word) ?? [], wish as Wish])
      }
    }
    return this.#lessons
  }

  * #examples(): Iterable<Example> {
    for (const { wish, questions, words, frames } of this.lessons()) {
      const asked = words.map((word, at) => frames.length ? frames[at % frames.length].replace('…', word) : word)
      for (const text of [...asked, ...questions]) yield { name: wish, features: featuresOf(this.#wordsOf(text)) }
    }
  }

  #wordsOf(text: string): string[] {
    return plainly(this.standIns(text)).split(' ').flatMap(wordsIn)
  }
}

/** Characters as they follow each other. */
const pairsOf = (characters: string[]) => characters.slice(1).map((next, index) => characters[index] + next)

/** The words, and the characters, also as they follow each other: so a word that nobody knows is known by its parts. */
function featuresOf(words: string[]): string[] {
  const characters = Array.from(words.join(''))
  return [...new Set([...words.map(word => `${word}.`), ...characters, ...pairsOf(characters)])]
}

/** Who is understood by less than half is asked, and not guessed at. */
const HALF = 0.5

/** How much of a sentence stands as people say it, by its characters and their neighbours: 阿布拉卡 asks for no 卡. */
function shareKnown({ features }: Learned, words: string[]): number {
  const characters = Array.from(words.join(''))
  const pairs = pairsOf(characters).map(pair => features.has(pair))
  return pairs.length ? characters.filter((_, index) => pairs[index - 1] || pairs[index]).length / characters.length : 1
}

const CACHE = new URL('../../../node_modules/.cache/vorlane/', import.meta.url)

/** Learning takes some seconds, so what was learned is kept until the questions change, or the way to learn. */
function remembered(whose: Listeners, texts: string[], learn: () => Learned): Learned {
  const code = ['learn.ts', 'lessons.ts', 'listener.ts', 'words.ts'].map(name => readFileSync(new URL(name, import.meta.url), 'utf8'))
  const from = createHash('sha256').update(JSON.stringify([code, texts])).digest('hex')
  const file = new URL(whose, CACHE)
  try {
    const known = deserialize(readFileSync(file)) as { from: string; learned: Learned }
    if (known.from === from) return known.learned
  } catch {
    // Nothing was kept yet.
  }
  const learned = learn()
  try {
    mkdirSync(CACHE, { recursive: true })
    // Whoever was stopped while he wrote has left a part.
    for (const name of readdirSync(CACHE)) if (name.startsWith(`${whose}.`)) rmSync(new URL(name, CACHE), { force: true })
    const own = new URL(`${whose}.${process.pid}`, CACHE)
    writeFileSync(own, serialize({ from, learned }))
    renameSync(own, file)
  } catch {
    // Where nothing may be written, it learns at each start.
  }
  return learned
}
