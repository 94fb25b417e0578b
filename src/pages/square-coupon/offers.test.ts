import { expect, test } from 'vitest'
import { expiryText, readPickedOffer } from './offers'

test.each([
  [{ couponId: 4, couponName: '券', discountType: '5', discountValue: 8 }, { id: 4, title: '券', is_redpacket: true, discount_value: 8, match_reason: '' }],
  [{ id: 4, totalScore: 0.873, primaryReason: 'distance' }, { match_score: 87, match_reason: 'AI发现这家离您很近' }],
  [{ id: 4, matchScore: 60, totalScore: 0.9, match_reason: 'sunshine' }, { match_score: 60, match_reason: 'AI帮你推荐 · sunshine' }],
])('an offer %o is read as %o', (raw, offer) => expect(readPickedOffer(raw)).toMatchObject(offer))

test.each([['', '长期有效'], ['2026-12-22T23:00:00', '已过期'], ['2026-12-26T12:00:00', '3天后过期'], ['2026-12-31T12:00:00', '12月31日过期']])('an end at "%s" reads %s', (end, text) =>
  expect(expiryText(end, Date.parse('2026-12-23T12:00:00'))).toBe(text))
