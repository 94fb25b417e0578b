import { expect, test } from 'vitest'
import { bodyOf, type CampaignForm, emptyForm, frozenFen, missingIn, randomAmountError } from './campaign'

const form = (fields: Partial<CampaignForm>): CampaignForm => ({ ...emptyForm(), title: '进店有礼', ...fields })
const random = (total_amount: string, total_count = '10') => form({ amount_mode: 'random', total_amount, total_count })

test.each([
  ['12 packets of 0.1 against exactly 1.20', form({ fixed_amount: '0.1', total_count: '12' }), '1.20', true],
  ['the same against one fen less', form({ fixed_amount: '0.1', total_count: '12' }), '1.19', false],
  ['full-width digits', form({ fixed_amount: '１', total_count: '１０' }), '10', true],
  ['a wallet that wasn’t read', form({ fixed_amount: '1' }), undefined, false],
  ['too few packets', form({ fixed_amount: '1', total_count: '9' }), '100', false],
  ['a packet above the shop’s limit', form({ fixed_amount: '20.01' }), '9999', false],
  ['a random total at the lower bound', random('1.2', '12'), '100', true],
  ['a random total at the upper bound', random('200'), '200', true],
  ['blanks for a title', form({ fixed_amount: '1', title: '  ' }), '100', false],
])('%s', (_, filled, balance, may) => {
  expect(!missingIn(filled, 20, balance)).toBe(may)
})

test('a random total says what is missing or too much', () => {
  expect(randomAmountError(random('0.8'), 20)).toBe('总金额不足，每人至少需 ¥0.1，最少需 ¥1.00')
  expect(randomAmountError(random('250'), 20)).toBe('总金额超出上限，每人最多 ¥20，最多 ¥200.00')
  expect(randomAmountError(random('1'), 20)).toBe('')
})

test('only the amount of its mode is sent', () => {
  const filled = form({ fixed_amount: '0.5', total_amount: '99', total_count: '30', radius: 1 })
  expect(frozenFen(filled)).toBe(1500)
  expect(bodyOf(filled)).toMatchObject({ discount_value: 0.5, total_count: 30, radius: 1000, activity_start: expect.stringMatching(/ 08:00:00$/) })
  expect(bodyOf(filled)).not.toHaveProperty('total_amount')
})
