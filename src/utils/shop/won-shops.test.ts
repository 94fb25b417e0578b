import { expect, test } from 'vitest'
import { entryState, onboardingState, waysOf } from './won-shops'

test.each([
  ['nobody has applied yet', {}, '未进件', ['代进件', '查看']],
  ['the application is being looked at', { onboarding_status: 'AUDITING' }, '审核中', ['查看']],
  ['it was refused', { onboarding_status: 'REJECTED' }, '未进件', ['代进件', '查看']],
  ['the shop has closed', { is_closed: true }, '未进件', ['查看']],
  ['payments are open', { onboarding_status: 'AUDITING', wx_sub_mchid: '1900000001' }, '已进件', ['查看']],
])('an application for payments is offered where none is under way: %s', (_, standing, text, ways) => {
  const shop = { id: 1, ...standing }
  expect(onboardingState(shop).text).toBe(text)
  expect(waysOf(shop, { ids: {} } as never).onboarding.map(({ name }) => name)).toEqual(ways)
})

test('a shop that closed for good isn’t called one of the town', () => {
  expect([false, true].map(is_closed => entryState({ apply_status: 'approved', is_closed }).text)).toEqual(['已入驻', '已停业'])
})
