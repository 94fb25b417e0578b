/** Hears what somebody wants: a wish is known by what people say who have it. */
import { type Example, guess, known, type Learned, learnFrom, nearness } from './learn'
import { learnOnce, readLearned } from './learned'
import { type Lesson, lessonsOf, type Listeners } from './lessons'
import { plainly, remembering, wordsIn } from './words'

export interface Heard<Wish extends string> {
  /** The likeliest first. */
  wishes: { name: Wish; /** From 0 to 1. */ sure: number }[]
  words: string[]
}

/** All that is known of how somebody asks for something. */
interface Known<Wish> {
  learned: Learned
  /** Questions that need no guessing. */
  asked: Map<string, Wish>
  /** For which wishes a word speaks. */
  words: Map<string, Wish[]>
  /** How a wish is called where somebody has to choose. */
  offers: Map<Wish, string>
}

export class Listener<Wish extends string> {
  #read?: Known<Wish>
  #taught = new Map<Wish, number[][]>()

  /** `standIns` puts what a name stands for in its place; what is learned is kept under `name`; `alsoIn` tells by what else than its words a sentence is known. */
  constructor(private whose: Listeners, private standIns = (text: string) => text, private name: string = whose, private lessons = lessonsOf, private alsoIn: (text: string) => string[] = () => []) {}

  /** Whoever answers asks several times what the same sentence is like. */
  hear = remembering((text): Heard<Wish> => {
    const { learned, asked } = this.#known()
    const words = this.#wordsOf(text)
    const same = asked.get(plainly(text))
    if (same) return { words, wishes: [{ name: same, sure: 1 }] }
    const share = shareKnown(learned, words)
    const wishes = guess(learned, [...featuresOf(words), ...this.alsoIn(text)]) as Heard<Wish>['wishes']
    return { words, wishes: share < HALF ? wishes.map(({ name, sure }) => ({ name, sure: sure * share })) : wishes }
  }, 200)

  /** How near a text is to the closest question that was taught for a wish, from 0 to 1. */
  near(text: string, wish: Wish): number {
    const { learned, asked } = this.#known()
    const featuresIn = (words: string) => featuresOf(this.#wordsOf(words))
    const taught = this.#taught.get(wish) ?? Array.from(asked).flatMap(([question, meant]) => meant === wish ? [known(learned, featuresIn(question))] : [])
    this.#taught.set(wish, taught)
    return nearness(learned, featuresIn(text), taught)
  }

  /** How a wish is called where somebody has to choose: its first question. */
  offer(wish: Wish): string {
    return this.#known().offers.get(wish)!
  }

  /** For which wishes a word speaks. */
  wishesOf(word: string): Wish[] {
    return this.#known().words.get(word) ?? []
  }

  /** It takes seconds and much memory: a build does it, never the running town. */
  learn(lessons = this.lessons(this.whose)) {
    learnOnce(this.name, lessons.map(lesson => this.standIns(JSON.stringify(lesson))), () => this.#knownFrom(lessons))
  }

  #known(): Known<Wish> {
    return this.#read ??= readLearned<Known<Wish>>(this.name)
  }

  #knownFrom(lessons: Lesson[]): Known<Wish> {
    const [asked, words] = [new Map<string, Wish>(), new Map<string, Wish[]>()]
    for (const { wish, questions, words: own } of lessons) {
      for (const question of questions) asked.set(plainly(question), wish as Wish)
      for (const word of [...own, ...questions].map(plainly)) words.set(word, [...words.get(word) ?? [], wish as Wish])
    }
    return { learned: learnFrom(this.#examplesOf(lessons)), asked, words, offers: new Map(lessons.map(({ wish, questions }) => [wish as Wish, questions[0]])) }
  }

  * #examplesOf(lessons: Lesson[]): Iterable<Example> {
    for (const { wish, questions, words, frames, least = 0 } of lessons) {
      if (!questions.length) throw new Error(`Nobody asks for "${wish}" in hearing/questions/${this.whose}: write a question below it.`)
      const asked = words.map((word, at) => frames.length ? frames[at % frames.length].replace('…', word) : word)
      const all = [...asked, ...questions].map(text => ({ name: wish, features: [...featuresOf(this.#wordsOf(text)), ...this.alsoIn(text)] }))
      for (let taught = 0; taught === 0 || taught < least; taught += all.length) yield* all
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
