/** Each fixed answer names a question that must get it: one that hides another, or is hidden, shows here. */
import { expect, test } from 'vitest'
import * as merchants from './adviser/fixed'
import * as residents from './assistant/abilities/ability'
import './adviser/hearing'
import './assistant/hear/wishes'

test.each([['residents', residents], ['merchants', merchants]] as const)('%s get the answer that was written for their question', (_, { answers, topics }) =>
  expect([...topics.keys()].filter(question => answers.hear(question).wishes[0].name !== question)).toEqual([]))
