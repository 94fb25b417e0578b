/** Mends what a phone's keyboard got wrong: 伙锅 sounds like 火锅, and 要店 like 药店. */
import { createRequire } from 'node:module'

const load = createRequire(import.meta.url)

const LONGEST = 4

/** With its tones: without them 要点 would be 药店. */
const soundOf = (word: string) => (load('pinyin-pro') as typeof import('pinyin-pro')).pinyin(word)

/** These stand alone in any sentence. */
const PARTICLES = /[的了是事时完]/

export class Slips {
  readonly #bySound = new Map<string, string>()

  constructor(known: Iterable<string>) {
    for (const word of known) if (/^\p{Script=Han}{2,4}$/u.test(word) && !this.#bySound.has(soundOf(word))) this.#bySound.set(soundOf(word), word)
  }

  /** Only characters that stand alone may be a slip: what makes a word was meant. */
  mend(words: string[]): string[] {
    for (let at = 0; at < words.length - 1; at++) {
      for (let length = Math.min(LONGEST, words.length - at); length > 1; length--) {
        const run = words.slice(at, at + length)
        const meant = run.every(word => /^\p{Script=Han}$/u.test(word) && !PARTICLES.test(word)) && this.#bySound.get(soundOf(run.join('')))
        if (meant) return [...words.slice(0, at), meant, ...this.mend(words.slice(at + length))]
      }
    }
    return words
  }
}
