/**
 * Names as a speech model spells them. Some models write characters; others write the bytes of each, shown as letters:
 * 茶 is ▁ƏĭŜ there. What a model can't spell is left out, and so is every name of other than Chinese characters: a colon
 * in one would keep the recogniser from starting.
 */
interface SpeltNames {
  unit: 'cjkchar' | 'bpe'
  names: string
  /** For a model that spells by bytes: which pieces it joins first. */
  pieces?: string
}

const WORD = '▁'

/** A byte that has no letter of its own is shown as one of the letters that follow the Latin ones, but for those that are two in one. */
const byteLetters = (() => {
  const isPlain = (byte: number) => byte >= 32 && byte < 127
  const further = Array.from({ length: 200 }, (_, i) => String.fromCharCode(256 + i)).filter(letter => letter.normalize('NFKC') === letter)
  return Array.from({ length: 256 }, (_, byte) => isPlain(byte) ? String.fromCharCode(byte) : further.shift()!)
})()

export const asBytes = (character: string) => Array.from(Buffer.from(character), byte => byteLetters[byte]).join('')

/** Takes and gives a name in each line; `tokens` is the model's own list, with a piece and its number in each. */
export function spellNames(names: string, tokens: string): SpeltNames | undefined {
  const pieces = tokens.trim().split('\n').map(line => line.split(' ')[0])
  const known = new Set(pieces)
  const chinese = [...new Set(names.split('\n'))].filter(name => /^\p{Script=Han}{2,}$/u.test(name))

  const written = chinese.filter(name => [...name].every(character => known.has(character)))
  if (written.length) return { unit: 'cjkchar', names: written.join('\n') }

  // One that can't be spelt would keep the others from being heard.
  const canSpell = (word: string) => known.has(WORD + word) || [WORD, ...word].every(letter => known.has(letter))
  const spelt = chinese.map(name => Array.from(name, asBytes)).filter(words => words.every(canSpell))
  if (!spelt.length) return undefined
  // The list has those first that were put together first.
  return { unit: 'bpe', names: spelt.map(words => words.join(' ')).join('\n'), pieces: pieces.map((piece, i) => `${piece}\t${-i}\n`).join('') }
}
