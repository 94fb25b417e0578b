import { expect, test } from 'vitest'
import { onboardingState, waysOf } from './won-shops'

test.each([
  ['nobody has applied yet', {}, '未进件', ['代进件', '查看']],
  ['the application is being looked at', { onboarding_status: 'AUDITING' }, '审核中', ['查看']],
  ['it was refused', { onboarding_status: 'REJECTED' }, '未进件', ['代进件', '查看']],
  ['payments are open', { onboarding_status: 'AUDITING', wx_sub_mchid: '1900000001' }, '已进件', ['查看']],
])('an application for payments is offered where none is under way: %s', (_, standing, text, ways) => {
  const shop = { id: 1, ...standing }
  expect(onboardingState(shop).text).toBe(text)
  expect(waysOf(shop, { ids: {} } as never).onboarding.map(({ name }) => name)).toEqual(ways)
})
