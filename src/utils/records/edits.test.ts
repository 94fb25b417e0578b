/*
 * Checks the merge of a user's edits into a newly loaded record.
 */
import { expect, test } from 'vitest'
import { withEdits } from './edits'

test('what was typed outlives a reload, within parts of the record too; everything else is the server’s', () => {
  const before = { name: '唤醒', price: '15', tags: ['a'], when: { days: 30, hour: 9 }, gone: 1 }
  const edited = { ...before, price: '18', tags: ['a', 'b'], when: { days: 45, hour: 9 } }
  const fresh = { name: '召回', price: '21', tags: ['c'], when: { days: 30, hour: 20 }, added: 2 }
  // `when` is merged inside: 45 days were typed, hour 20 is fresh. `gone` becomes undefined, which
  // `toEqual` ignores.
  expect(withEdits<object>(fresh, edited, before)).toEqual({ name: '召回', price: '18', tags: ['a', 'b'], when: { days: 45, hour: 20 }, added: 2 })
})
