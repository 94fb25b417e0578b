/*
 * Holds down how action items are read from a list, from JSON, from lines and from anything else,
 * and in which order suggestions come.
 */
import { expect, test } from 'vitest'
import { parseActionItems, suggestionsOf } from './suggestions'

// Of plain lines the blank ones go, while the others keep their indent. JSON that holds a number
// or an object gives nothing.
test.each([
  [['回访', '回访'], ['回访', '回访']], ['["上新","回访"]', ['上新', '回访']], ['上新\n\n  回访\n   ', ['上新', '  回访']], ['3', []], ['{"a":1}', []], [undefined, []], [7, []],
])('action items %j', (items, read) => expect(parseActionItems(items)).toEqual(read))

test('members who wait stand first, nothing stands twice, and without advice there is nothing', () => {
  const members = { totalMembers: 30, sleepingMembers: 5, birthdayMembers: 2 }
  expect(suggestionsOf({ action_items: ['上新', '上新'] }, members).map(({ title }) => title)).toEqual(['2位会员今日生日', '5名沉睡会员待召回', '上新'])
  expect(suggestionsOf(undefined, members)).toEqual([])
})
