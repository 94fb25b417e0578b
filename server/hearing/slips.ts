/** Mends what a phone's keyboard got wrong: 伙锅 sounds like 火锅, and 要店 like 药店. */
import { createRequire } from 'node:module'

const load = createRequire(import.meta.url)

const LONGEST = 4

const sounds = () => load('pinyin-pro') as typeof import('pinyin-pro')

/** With its tones: without them 要点 would be 药店. */
const soundOf = (word: string) => sounds().pinyin(word)
/** As it is typed: huoguo. */
const spellingOf = (text: string) => sounds().pinyin(text, { toneType: 'none', nonZh: 'consecutive' }).replaceAll(' ', '')

/** These stand alone in any sentence. */
const PARTICLES = /[的了是事时完]/

export class Slips {
  readonly #known: string[]
  /** Single characters that mean something alone. */
  readonly #alone
  readonly #bySound
  #bySpelling?: Map<string, string>

  constructor(known: string[]) {
    this.#alone = new Set(known.filter(word => word.length === 1))
    this.#known = known.filter(word => /^\p{Script=Han}{2,4}$/u.test(word))
    this.#bySound = this.#by(soundOf)
  }

  /** Of words that sound alike the first counts. */
  #by(keyOf: (word: string) => string) {
    return new Map(this.#known.toReversed().map(word => [keyOf(word), word]))
  }

  /** "nai cha" and "热干mian" were left as they were typed. */
  spell(text: string): string {
    return text.replace(/\p{Script=Han}{0,3}[a-z]{2,}(?: [a-z]{2,})*/gu, typed => {
      this.#bySpelling ??= this.#by(spellingOf)
      const starts = Array.from(typed.replace(/[a-z ]+$/, ''), (_, start) => start)
      for (const start of [...starts, starts.length]) {
        const meant = this.#bySpelling.get(spellingOf(typed.slice(start)))
        if (meant) return typed.slice(0, start) + meant
      }
      return typed
    })
  }

  /** Only characters that stand alone and mean nothing there may be a slip: "我妈不在" speaks of no 抹布. */
  mend(words: string[]): string[] {
    for (let at = 0; at < words.length - 1; at++) {
      for (let length = Math.min(LONGEST, words.length - at); length > 1; length--) {
        const run = words.slice(at, at + length)
        const meant = run.every(word => /^\p{Script=Han}$/u.test(word) && !PARTICLES.test(word)) && run.some(word => !this.#alone.has(word)) && this.#bySound.get(soundOf(run.join('')))
        if (meant) return [...words.slice(0, at), meant, ...this.mend(words.slice(at + length))]
      }
    }
    return words
  }
}
