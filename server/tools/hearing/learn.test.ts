import { expect, test } from 'vitest'
import { guess, learnFrom } from './learn'

test('it learns from any number of examples, also where those of one name stand together', () => {
  for (const [teas, cakes] of [[10, 10], [1000, 6919]]) {
    const examples = Array.from({ length: teas + cakes }, (_, at) => ({ name: at < teas ? 'tea' : 'cake', features: [at < teas ? 'tea' : 'cake', `${at % 7}`] }))
    expect(guess(learnFrom(examples), ['cake', '3'])).toMatchObject([{ name: 'cake' }, { name: 'tea' }])
  }
})
