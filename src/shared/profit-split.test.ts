import { expect, test } from 'vitest'
import { yuanText } from '@/shared/format'
import { splitProfit } from './profit-split'

test.each([
  // amount, employee's rate, deducted, net, half, employee, partner, of the amount
  [599, 0.3, '12.70', '586.30', '293.15', '87.95', '205.21', '34.26'],
  [599, 0, '12.70', '586.30', '293.15', '0.00', '293.15', '48.94'],
  [100, 0, '2.12', '97.88', '48.94', '0.00', '48.94', '48.94'],
  [1000, 0.3, '21.20', '978.80', '489.40', '146.82', '342.58', '34.26'],
  [100, 1, '2.12', '97.88', '48.94', '48.94', '0.00', '0.00'],
])('%d yuan at %d', (amount, rate, ...shown) => {
  const { totalDeduct, netIncome, partnerShare, employee, finalPartnerShare, rate: part } = splitProfit(amount, rate)
  expect([...[totalDeduct, netIncome, partnerShare, employee?.amount, finalPartnerShare].map(yuanText), part]).toEqual(shown)
  expect(employee === null).toBe(rate === 0)
})

test('a half goes up', () => {
  expect(yuanText(splitProfit(12.5).breakdown.vat)).toBe('0.13')
})
