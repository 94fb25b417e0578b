import { expect, test } from 'vitest'
import { abilities as advised, listener as merchants } from '../../assistants/adviser/hearing'
import { isAbility, isOfTown, residents, type Wish } from '../../assistants/assistant/hearing'

const others = ['fact', 'none']

test('every wish that is taught can be answered, and what is said for one isn’t said for another', () => {
  const unanswered = [
    ...residents.lessons().filter(({ wish }) => !isAbility(wish as Wish) && !isOfTown(wish as Wish) && !others.includes(wish)),
    ...merchants.lessons().filter(({ wish }) => !(wish in advised)),
  ]
  expect(unanswered.map(({ wish }) => wish)).toEqual([])

  for (const lessons of [residents.lessons(), merchants.lessons()]) {
    expect(lessons.filter(({ questions }) => !questions.length).map(({ wish }) => wish)).toEqual([])
    const said = new Set<string>()
    expect(lessons.flatMap(({ questions, words }) => [...questions, ...words]).filter(text => said.has(text) || !said.add(text))).toEqual([])
  }
})
