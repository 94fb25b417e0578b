/** Without those that are easily taken for others, alone or side by side: vv is no w, and rn no m. */
const LETTERS = 'abcdefghjknpqrstuvxyz23456789'

/** For somebody who will read it off another's phone, hear it or type it off. */
export function firstPassword(): string {
  return Array.from(crypto.getRandomValues(new Uint32Array(8)), number => LETTERS[number % LETTERS.length]).join('')
}
