/*
 * Checks for each listener that no two wishes share an example once plainly has evened out the
 * wording.
 */
import { expect, test } from 'vitest'
import { listener as adviser } from '../adviser/answer'
import { residents } from '../assistant/hearing'
import { plainly } from './words'

test.each([['residents', residents], ['merchants', adviser]])('no example teaches two wishes of %s at once', (_, listener) => {
  const taught = new Map<string, string>()
  const torn = listener.examples().filter(({ name, text }) => {
    const before = taught.get(plainly(text))
    taught.set(plainly(text), name)
    return before && before !== name
  })
  // Comparing the texts makes a failure print the sentences in conflict.
  expect(torn.map(({ text }) => text)).toEqual([])
})
