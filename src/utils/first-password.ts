/** Without those that are easily taken for others. */
const LETTERS = 'abcdefghjkmnpqrstuvwxyz23456789'

/** For somebody who will read it off another's phone. */
export function firstPassword(): string {
  return Array.from(crypto.getRandomValues(new Uint32Array(8)), number => LETTERS[number % LETTERS.length]).join('')
}
