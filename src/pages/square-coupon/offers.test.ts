/*
 * Checks how raw offers become picked ones, above all the score and the reason.
 */
import { expect, test } from 'vitest'
import { readPickedOffer } from './offers'

// A `totalScore` of 0.873 is rounded to 87 percent, while a given `matchScore` of 60 wins over
// 0.9.
test.each([
  [{ couponId: 4, couponName: '券', discountType: '5', discountValue: 8 }, { id: 4, title: '券', is_redpacket: true, discount_value: 8, match_reason: '' }],
  [{ id: 4, totalScore: 0.873, primaryReason: 'distance' }, { match_score: 87, match_reason: 'AI发现这家离您很近' }],
  [{ id: 4, matchScore: 60, totalScore: 0.9, match_reason: 'sunshine' }, { match_score: 60, match_reason: 'AI帮你推荐 · sunshine' }],
])('an offer %o is read as %o', (raw, offer) => expect(readPickedOffer(raw)).toMatchObject(offer))
