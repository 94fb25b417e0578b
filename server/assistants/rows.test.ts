/** Each fixed answer names a question that must get it: one that hides another, or is hidden, shows here. */
import { expect, test } from 'vitest'
import { type Row, rowFor } from '../tools/hearing/rows'
import { plainly } from '../tools/hearing/words'
import { answers, topics } from './adviser/fixed'
import { abilities, residents } from './assistant/hear/wishes'
import './adviser/hearing'

interface Ability { answer: unknown; rows?: readonly Row[] }
const asked = (abilities: Record<string, Ability>, hear: (question: string) => string, wordsOf = (question: string) => question) =>
  Object.entries(abilities).flatMap(([wish, { rows = [] }]) => rows.map(row => {
    const got = rowFor(rows, wordsOf(row[1]))
    return { question: row[1], wish, heard: hear(row[1]), got: got === row ? 'its own' : got?.[1] }
  })).filter(({ wish, heard, got }) => heard !== wish || got !== 'its own')

test('residents get the answer that was written for their question', () => expect(asked(abilities, question => residents.hear(question).wishes[0].name, plainly)).toEqual([]))
test('merchants, too', () => expect([...topics.keys()].filter(question => answers.hear(question).wishes[0].name !== question)).toEqual([]))
