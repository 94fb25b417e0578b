import { expect, test } from 'vitest'
import { abilities as advised } from '../../assistants/adviser/hearing'
import { isAbility, isOfTown, type Wish } from '../../assistants/assistant/hear/wishes'
import { lessonsOf } from './lessons'

const others = ['fact', 'none']

test('every wish that is taught can be answered, and what is said for one isn’t said for another', () => {
  const unanswered = [
    ...lessonsOf('residents').filter(({ wish }) => !isAbility(wish as Wish) && !isOfTown(wish as Wish) && !others.includes(wish)),
    ...lessonsOf('merchants').filter(({ wish }) => !(wish in advised)),
  ]
  expect(unanswered.map(({ wish }) => wish)).toEqual([])

  for (const lessons of [lessonsOf('residents'), lessonsOf('merchants')]) {
    expect(lessons.filter(({ questions }) => !questions.length).map(({ wish }) => wish)).toEqual([])
    const said = new Set<string>()
    expect(lessons.flatMap(({ questions, words }) => [...questions, ...words]).filter(text => said.has(text) || !said.add(text))).toEqual([])
  }
})
