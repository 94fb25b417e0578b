/** Each fixed answer names a question that must get it: one that hides another, or is hidden, shows here. */
import { expect, test } from 'vitest'
import { fixed as merchants } from './adviser/fixed'
import { fixed as residents } from './assistant/abilities/ability'
import './adviser/hearing'
import './assistant/hear/wishes'

test.each([['residents', residents], ['merchants', merchants]] as const)('%s get the answer that was written for their question', (_, { listener, topics }) =>
  expect([...topics.keys()].filter(question => listener.hear(question).wishes[0].name !== question)).toEqual([]))
